import type { Checkpoint, EventScreen, EventScreenInput, Race } from '../../domain/generated/records';
import {
  DEFAULT_CHECKPOINT_ROWS,
  DEFAULT_SCREEN_COLUMNS,
  hasLowResForm,
  isKioskScreenType,
  SCREEN_COLUMN_OPTIONS,
  SCREEN_PODIUM_SCOPES,
  snapSnapshotRows,
  type ScreenPodiumScope,
  type ScreenType,
} from '../../domain/contracts/screenOptions';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { tokensOf } from '../screenEntry';
import type { Translate } from '../screenNames';

/** Lists are in the order of selection. A podium is stored as "race:podium", and a checkpoint as "race:checkpoint". */
export interface ScreenForm {
  type: ScreenType;
  races: string[];
  podiums: string[];
  checkpoints: string[];
  fields: string[];
  pinWinner: boolean;
  lowRes: boolean;
  topLimit: number;
  excludeWinners: boolean;
  arrivalRows: number;
  checkpointRows: number;
}

export const NEW_SCREEN_FORM: ScreenForm = {
  type: 'last-arrivals',
  races: [],
  podiums: [],
  checkpoints: [],
  fields: [],
  pinWinner: true,
  lowRes: false,
  topLimit: 10,
  excludeWinners: true,
  arrivalRows: 9,
  checkpointRows: DEFAULT_CHECKPOINT_ROWS,
};

/** The labels are translation keys. */
export const PODIUM_SCOPE_LABELS: Readonly<Record<ScreenPodiumScope, string>> = {
  overall: 'Overall',
  gender: 'Gender',
  'age-groups': 'Age Groups',
  groups: 'Groups',
};

export interface EventLists {
  races: readonly Race[];
  checkpoints: readonly Checkpoint[];
}

export const checkpointName = (token: string, { checkpoints }: EventLists) =>
  checkpoints.find(({ checkpoint_token }) => checkpoint_token === token)?.name || token;

type ScreenChoices = Record<'races' | 'podiums' | 'checkpoints' | 'fields', Choice[]>;

/** Also removes selected values that are no longer available. */
export function resolveForm(typed: ScreenForm, event: EventLists, t: Translate) {
  const offered = event.races
    .map((race) => ({ value: race.race_token ?? '', label: race.name || race.race_token || '', race }))
    .filter(({ value }) => value !== '' && value !== 'all');
  const races = isKioskScreenType(typed.type) ? valuesOf(offered) : keepOffered(typed.races, offered);
  const picked = offered.filter(({ value }) => races.includes(value));
  const pair = (race: Choice, value: string, label: string): Choice => ({
    value: `${race.value}:${value}`,
    label: picked.length > 1 ? `${race.label} - ${label}` : label,
  });

  const choices: ScreenChoices = {
    races: offered,
    podiums: picked.flatMap((race) =>
      SCREEN_PODIUM_SCOPES.map((scope) => pair(race, scope, t(PODIUM_SCOPE_LABELS[scope]))),
    ),
    checkpoints: picked.flatMap((race) => {
      const tokens = new Set(tokensOf(race.race.checkpoints?.map((entry) => entry.checkpoint_token)));
      return [...tokens].map((token) => pair(race, token, checkpointName(token, event)));
    }),
    fields: SCREEN_COLUMN_OPTIONS.map(({ value, label }) => ({ value, label: t(label) })),
  };
  const lacksFields = typed.type === 'bib-check' && typed.fields.length === 0;
  const form: ScreenForm = {
    ...typed,
    races,
    podiums: keepOffered(typed.podiums, choices.podiums),
    checkpoints: keepOffered(typed.checkpoints, choices.checkpoints),
    fields: lacksFields ? DEFAULT_FIELDS : typed.fields,
    lowRes: typed.lowRes && hasLowResForm(typed.type),
  };
  return { form, choices };
}

const valuesOf = (choices: readonly Choice[]) => choices.map(({ value }) => value);
const keepOffered = (values: string[], choices: readonly Choice[]) =>
  values.filter((value) => valuesOf(choices).includes(value));
const DEFAULT_FIELDS = valuesOf(
  SCREEN_COLUMN_OPTIONS.filter(({ value }) => DEFAULT_SCREEN_COLUMNS.includes(value)),
);

/** Adds or removes the row for the pinned winner. The other arrivals are in two columns, so their number is even. */
export function withPinWinner({ arrivalRows }: ScreenForm, pinWinner: boolean): Partial<ScreenForm> {
  return { pinWinner, arrivalRows: snapSnapshotRows(arrivalRows + (pinWinner ? 1 : -1), pinWinner) };
}

export function isComplete({ type, races, podiums, checkpoints }: ScreenForm): boolean {
  if (isKioskScreenType(type)) return true;
  const needed = type === 'podiums' ? podiums : type === 'checkpoint-info' ? checkpoints : races;
  return needed.length > 0;
}

export function newScreenInput(form: ScreenForm, now: Date): EventScreenInput {
  const suffix = Array.from({ length: 6 }, () => randomBelow(36).toString(36)).join('');
  return toEventScreenInput({
    screen_token: `scr-${now.getTime()}-${suffix}`,
    screen_type: form.type,
    race_tokens: isKioskScreenType(form.type) ? [] : form.races,
    ...optionsOfType(form),
    low_res: form.lowRes,
    cloud_enabled: false,
    access_code: String(1000 + randomBelow(9000)),
    created_at: now.toISOString(),
  });
}

function optionsOfType(form: ScreenForm): EventScreen {
  const split = (pairs: string[]) => pairs.map((pair) => pair.split(':'));
  switch (form.type) {
    case 'last-arrivals':
      return { pin_winner: form.pinWinner, visible_rows: form.arrivalRows };
    case 'podiums':
      return {
        podium_types: split(form.podiums).map(([race_token, podium_type]) => ({ race_token, podium_type })),
        top_limit: form.topLimit,
        exclude_winners: form.excludeWinners,
      };
    case 'checkpoint-info':
      return {
        checkpoint_tokens: split(form.checkpoints).map(([race_token, checkpoint_token]) => ({
          race_token,
          checkpoint_token,
        })),
        visible_rows: form.checkpointRows,
      };
    case 'bib-check':
      return { kiosk_fields: form.fields };
    default:
      return {};
  }
}

/**
 * Returns a random integer from 0 to `limit` - 1. The highest draws are repeated, because they would make some results
 * more likely.
 */
function randomBelow(limit: number): number {
  const [drawn = 0] = crypto.getRandomValues(new Uint32Array(1));
  return drawn < 2 ** 32 - (2 ** 32 % limit) ? drawn % limit : randomBelow(limit);
}

/** Includes every field, because the backend replaces the whole record. */
export function toEventScreenInput(screen: EventScreen, overrides: EventScreenInput = {}): EventScreenInput {
  return {
    screen_token: screen.screen_token ?? null,
    screen_type: screen.screen_type ?? null,
    race_tokens: screen.race_tokens ?? [],
    segment_tokens: screen.segment_tokens ?? [],
    kiosk_fields: screen.kiosk_fields ?? [],
    checkpoint_tokens: (screen.checkpoint_tokens ?? []).map(
      ({ race_token = null, checkpoint_token = null }) => ({
        race_token,
        checkpoint_token,
      }),
    ),
    podium_types: (screen.podium_types ?? []).map(({ race_token = null, podium_type = null }) => ({
      race_token,
      podium_type,
    })),
    top_limit: screen.top_limit ?? null,
    pin_winner: screen.pin_winner ?? null,
    exclude_winners: screen.exclude_winners ?? null,
    visible_rows: screen.visible_rows ?? null,
    low_res: screen.low_res ?? null,
    cloud_enabled: screen.cloud_enabled ?? null,
    access_code: screen.access_code ?? null,
    created_at: screen.created_at ?? null,
    ...overrides,
  };
}
