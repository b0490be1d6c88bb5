import { pageLocale } from '../../../domain/formats/pageLocale';
import { parseTolerantDate } from '../../../domain/formats/parseTolerantDate';
import { findPacked } from '../../../domain/results/packedRecords';
import { compareNumbers } from '../../../domain/results/resultRows';
import type { RaceCheckEntry, RaceCheckView } from '../../../domain/results/screenViews';
import { kioskBibCloseness, withKioskBib } from '../../../domain/rules/kioskBib';
import { toFiniteNumberOrNull } from '../../../domain/rules/recordValues';
import { listOf, tokensOf, type ScreenEntryProps } from '../../screenEntry';

export const entryOfficialTime = (entry: RaceCheckEntry) =>
  toFiniteNumberOrNull(entry.official_time_millis) ?? toFiniteNumberOrNull(entry.race_time_millis);

type View = RaceCheckView | null | undefined;

export const isEmptyView = (view: View) =>
  listOf(view?.entries).length === 0 && listOf(view?.packed_entries).every(({ count }) => count === 0);

/** Sorted by how closely the bib matches, then by time. */
export function findEntries(view: View, typed: string): RaceCheckEntry[] {
  const isMatch = (bib: RaceCheckEntry['bib']) => kioskBibCloseness(bib, typed) > 0;
  const timeOf = (entry: RaceCheckEntry) => entryOfficialTime(entry) ?? Infinity;
  const found = [
    ...listOf(view?.entries).filter(({ bib }) => isMatch(bib)),
    ...listOf(view?.packed_entries).flatMap((race) =>
      findPacked<RaceCheckEntry, 'bib'>(race, 'bib', isMatch),
    ),
  ];
  const byTime = (a: RaceCheckEntry, b: RaceCheckEntry) =>
    compareNumbers(timeOf(a), timeOf(b)) ||
    (timeOf(a) === Infinity ? (a.race_label ?? '').localeCompare(b.race_label ?? '') : 0);
  return withKioskBib(found.sort(byTime), typed);
}

export function isAnyRaceLive({
  screenConfig,
  snapshotView,
  snapshotEvent,
}: ScreenEntryProps<RaceCheckView>): boolean {
  const tokens = tokensOf(screenConfig.race_tokens);
  const isShown = (token: string) => (tokens.length > 0 ? tokens.includes(token) : token !== 'all');
  return listOf(snapshotView?.races ?? snapshotEvent?.races).some(
    ({ race_token, process_passings }) => race_token && isShown(race_token) && process_passings,
  );
}

/** If the date has no time, noon is used, so that it is the same day in every time zone. */
export function formatLongDate(text: string | null | undefined): string {
  const date = parseTolerantDate(/^\d{4}-\d{2}-\d{2}$/.test(text ?? '') ? `${text}T12:00:00` : text);
  return date?.toLocaleDateString(pageLocale(), { day: 'numeric', month: 'long', year: 'numeric' }) ?? '';
}

interface RankTile {
  kind: 'overall' | 'gender' | 'ageGroup' | 'team' | 'city' | 'group';
  /** A translation key, or the name of the group. */
  label: string;
  rank: number;
  isHighlighted: boolean;
}

export function rankTilesOf({ rankings, team, city, group_id }: RaceCheckEntry): RankTile[] {
  if (!rankings) return [];
  const groupRanks = rankings.group_ranks ?? (group_id ? [{ group_id, rank: rankings.group_rank }] : []);
  const tile = (kind: RankTile['kind'], label: string, value: unknown, hasPodium = false): RankTile => {
    const rank = toFiniteNumberOrNull(value) ?? 0;
    return { kind, label, rank, isHighlighted: hasPodium && rank <= 3 };
  };
  return [
    tile('overall', 'kiosk.overall', rankings.global_rank),
    tile('gender', 'kiosk.gender', rankings.gender_rank, true),
    tile('ageGroup', 'kiosk.ageGroup', rankings.age_group_rank, true),
    tile('team', 'Team', team && rankings.team_rank),
    tile('city', 'City', city && rankings.city_rank),
    ...groupRanks.map((group) => tile('group', group.group_id ?? '', group.rank, true)),
  ].filter(({ rank }) => rank > 0);
}
