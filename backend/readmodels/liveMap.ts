import type { ProgressRow } from '../../renderer/domain/results/classicalProgress';
import { groupRowsByKey, isOutOfRaceStatus } from '../../renderer/domain/results/resultRows';
import type { RaceModel } from './raceModel';

/** A larger response would overload the page. */
const MAX_UNFILTERED_ROWS = 1000;

interface MapOptions {
  display_mode?: string | null;
  bibs?: readonly (string | null)[] | null;
}

export function liveMapRows(race: RaceModel, { display_mode, bibs }: MapOptions): readonly ProgressRow[] {
  const field = race.progress;
  if (field.length <= MAX_UNFILTERED_ROWS) return field;

  const requestedBibs = new Set((bibs ?? []).map((bib) => bib?.trim().toUpperCase()));
  const requested = field.filter(({ bib }) => bib && requestedBibs.has(bib.trim().toUpperCase()));
  const ranked = field.filter((row) => !isOutOfRaceStatus(row.participant_status) && hasCrossing(row));
  const drawn = new Set(
    display_mode === 'distribution' ? firstMiddleAndLast(ranked, requested) : leaders(ranked),
  );
  return field.filter((row) => drawn.has(row) || requested.includes(row));
}

const hasCrossing = (row: ProgressRow) =>
  row.checkpoints.some((split) => split.checkpoint_time_millis !== null);

function leaders(rows: readonly ProgressRow[]): ProgressRow[] {
  const firstOf = (field: 'gender' | 'age_group', count: number) =>
    [...groupRowsByKey(rows, field).values()].flatMap((group) => group.slice(0, count));
  return [...rows.slice(0, 10), ...firstOf('gender', 5), ...firstOf('age_group', 1)];
}

/**
 * Returns the first, the middle and the last participant, and the requested ones. The page draws the participant in the
 * middle of this list, so the list is filled up until the middle participant is also in its middle.
 */
function firstMiddleAndLast(rows: readonly ProgressRow[], requested: readonly ProgressRow[]): ProgressRow[] {
  const middle = Math.floor((rows.length - 1) / 2);
  const chosen = new Set([0, middle, rows.length - 1, ...requested.map((row) => rows.indexOf(row))]);
  chosen.delete(-1);
  const countBefore = [...chosen].filter((place) => place < middle).length;
  const missing = countBefore - (chosen.size - 1 - countBefore);
  const step = missing > 0 ? 1 : -1;
  for (let place = middle + step, left = Math.abs(missing); left > 0; place += step) {
    if (chosen.has(place)) continue;
    chosen.add(place);
    left -= 1;
  }
  return [...chosen].map((place) => rows[place]!);
}
