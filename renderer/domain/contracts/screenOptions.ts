import type { RankingScope } from '../results/rankingScopes';

export const SCREEN_TYPES = [
  'last-arrivals',
  'podiums',
  'checkpoint-info',
  'event-showcase',
  'bib-check',
  'race-check',
] as const;
export type ScreenType = (typeof SCREEN_TYPES)[number];

const KIOSK_SCREEN_TYPES: readonly unknown[] = ['bib-check', 'race-check'];
const LOW_RES_SCREEN_TYPES = ['last-arrivals', 'podiums', 'checkpoint-info'] as const;
export type LowResScreenType = (typeof LOW_RES_SCREEN_TYPES)[number];
/**
 * The backend prepares no data for these screens, because they request their own. Race-progress screens only exist in
 * older events.
 */
const TYPES_WITHOUT_VIEW = ['bib-check', 'race-progress'] as const;
export type ViewedScreenType = Exclude<ScreenType, (typeof TYPES_WITHOUT_VIEW)[number]>;

export const isKioskScreenType = (type: string | null | undefined) => KIOSK_SCREEN_TYPES.includes(type);
export const hasLowResForm = (type: string | null | undefined) =>
  LOW_RES_SCREEN_TYPES.some((known) => known === type);
export const hasScreenView = (type: string | null | undefined) =>
  !TYPES_WITHOUT_VIEW.some((known) => known === type);

export const SCREEN_PODIUM_SCOPES = ['overall', 'gender', 'age-groups', 'groups'] as const;
export type ScreenPodiumScope = (typeof SCREEN_PODIUM_SCOPES)[number];

export const PODIUM_TYPE_TO_SCOPE: Readonly<Record<ScreenPodiumScope, RankingScope>> = {
  overall: 'OVERALL',
  gender: 'GENDER',
  'age-groups': 'AGE_GROUP',
  groups: 'GROUP',
};

export const SCREEN_PODIUM_TOP_N_OPTIONS = [3, 5, 10];
/** The row counts that a last-arrivals screen offers. They are odd if the winner is pinned, and otherwise even. */
export const ODD_VISIBLE_ROW_OPTIONS = [7, 9, 11, 13, 15];
export const EVEN_VISIBLE_ROW_OPTIONS = [8, 10, 12, 14, 16];
export const ROW_COUNT_OPTIONS = [20, 30, 50];
export const DEFAULT_CHECKPOINT_ROWS = 30;

/** Labels are translation keys. */
export const SCREEN_COLUMN_OPTIONS = [
  { value: 'bib', label: 'kiosk.bib' },
  { value: 'name', label: 'First name' },
  { value: 'lastname', label: 'kiosk.lastName' },
  { value: 'race', label: 'Race' },
  { value: 'gender', label: 'kiosk.gender' },
  { value: 'age_group', label: 'kiosk.ageGroup' },
  { value: 'team', label: 'Team' },
  { value: 'club', label: 'Club' },
  { value: 'city', label: 'City' },
  { value: 'country', label: 'Country' },
  { value: 'chip', label: 'Chip' },
  { value: 'status', label: 'Status' },
] as const;
export type ScreenColumn = (typeof SCREEN_COLUMN_OPTIONS)[number]['value'];

export const DEFAULT_SCREEN_COLUMNS: readonly ScreenColumn[] = [
  'bib',
  'name',
  'lastname',
  'race',
  'team',
  'age_group',
];

/** If two row counts are equally near, returns the smaller one. */
export function snapSnapshotRows(
  rows: unknown,
  isPinned: boolean,
  whenPinned = 9,
  whenNotPinned = 8,
): number {
  const wanted = Math.round(Number(rows));
  if (!Number.isFinite(wanted)) return isPinned ? whenPinned : whenNotPinned;
  const options = isPinned ? ODD_VISIBLE_ROW_OPTIONS : EVEN_VISIBLE_ROW_OPTIONS;
  return options.reduce((best, option) =>
    Math.abs(option - wanted) < Math.abs(best - wanted) ? option : best,
  );
}

/** Returns the value as a positive whole number, or the fallback if this is not possible. */
export function countOr(value: unknown, fallback: number): number {
  const count = Number(value);
  return Number.isFinite(count) && count > 0 ? Math.round(count) : fallback;
}

interface PodiumChoices {
  podium_types?: readonly { race_token?: string | null; podium_type?: string | null }[] | null;
  top_limit?: number | null;
  low_res?: boolean | null;
}

export const podiumSizeOf = ({ top_limit, low_res }: PodiumChoices) => countOr(top_limit, low_res ? 10 : 5);

export interface PodiumPair {
  key: string;
  race_token: string;
  podium_type: ScreenPodiumScope;
}

/** Omits duplicates and incomplete podiums. */
export function podiumPairsOf({ podium_types }: PodiumChoices): PodiumPair[] {
  const pairs = new Map<string, PodiumPair>();
  for (const { race_token, podium_type: written } of podium_types ?? []) {
    const podium_type = SCREEN_PODIUM_SCOPES.find((scope) => scope === written?.toLowerCase());
    if (!race_token || !podium_type) continue;
    const key = `${race_token}:${podium_type}`;
    pairs.set(key, { key, race_token, podium_type });
  }
  return [...pairs.values()];
}

export function kioskFieldsOf(configured: readonly string[] | null | undefined) {
  const optionsOf = (values: readonly string[]) =>
    [...new Set(values)].flatMap(
      (value) => SCREEN_COLUMN_OPTIONS.find((option) => option.value === value) ?? [],
    );
  const fields = optionsOf(configured ?? []);
  return fields.length > 0 ? fields : optionsOf(DEFAULT_SCREEN_COLUMNS);
}

/** Kiosks can show the data of any participant, so they are only shown in the cloud if the operator enables it. */
export function isShownInCloud(screen: {
  screen_type?: string | null;
  cloud_enabled?: boolean | null;
}): boolean {
  return !isKioskScreenType(screen.screen_type) || screen.cloud_enabled === true;
}
