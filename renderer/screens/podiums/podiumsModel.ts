import type { EventScreen } from '../../domain/generated/records';
import type { PodiumScreenGroup, PodiumsView, ScreenRanking } from '../../domain/results/screenViews';
import { podiumPairsOf } from '../../domain/contracts/screenOptions';
import { listOf, tokensOf } from '../screenEntry';

export const PODIUM_ROTATION_MIN_MS = 12_000;

export interface PodiumDisplayGroup {
  id: string;
  /** The race in the screen's settings. `raceToken` comes from the data. */
  pairRace: string;
  raceToken: string;
  label: string;
  code: string;
  rankingSegment: string | null | undefined;
  rankings: (ScreenRanking & { id: string; place: number })[];
}

export function podiumGroups(
  screen: EventScreen,
  view: PodiumsView | null | undefined,
  size: number,
): PodiumDisplayGroup[] {
  const selections = new Map(
    listOf(view?.selections).map((each) => [each.key || `${each.race_token}:${each.podium_type}`, each]),
  );
  return podiumPairsOf(screen).flatMap(({ key, race_token: pairRace }) => {
    const selection = selections.get(key);
    return listOf(selection?.groups)
      .map((group, index) => ({
        ...displayGroup(group, `${key}-${group.code || group.label || index}`, size),
        pairRace,
        raceToken: selection?.race_token ?? '',
      }))
      .filter(({ rankings }) => rankings.length > 0);
  });
}

function displayGroup(group: PodiumScreenGroup, fallbackId: string, size: number) {
  const rankings = listOf(group.rankings)
    .map((row, index) => ({
      ...row,
      id: row.id || `${fallbackId}-${index}`,
      place: Number(row.place) || index + 1,
      bib: row.bib || '—',
      time: row.time || '--:--',
      gap: row.gap || '—',
    }))
    .filter(({ place }) => place <= size);
  return {
    id: group.id || fallbackId,
    label: group.label || group.code || 'Podium',
    code: group.code || group.label || 'Podium',
    rankingSegment: group.ranking_segment || rankings[0]?.ranking_segment,
    rankings,
  };
}

export const racesOfPairs = (screen: EventScreen) => [
  ...new Set(podiumPairsOf(screen).map((pair) => pair.race_token)),
];

export function rotatedRaces(screen: EventScreen): string[] {
  const paired = racesOfPairs(screen);
  const ordered = tokensOf(screen.race_tokens).filter((token) => paired.includes(token));
  return ordered.length > 0 ? ordered : paired;
}

export interface PodiumPage {
  race: number;
  page: number;
}

/** The last page of a race is followed by the first page of the next race. */
export function turnPage(
  { race, page }: PodiumPage,
  step: 1 | -1,
  pageCount: number,
  raceCount: number,
): PodiumPage {
  const next = page + step;
  if (next >= 0 && next < pageCount) return { race, page: next };
  if (raceCount > 1) return { race: (race + step + raceCount) % raceCount, page: 0 };
  return { race, page: (next + pageCount) % pageCount };
}
