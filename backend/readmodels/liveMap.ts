import type { ProgressRow } from '../../renderer/domain/results/classicalProgress';
import { groupRowsByKey, isOutOfRaceStatus } from '../../renderer/domain/results/resultRows';
import type { RaceModel } from './raceModel';

/** A field up to this size is sent whole; of a larger one the page would hardly be able to read the answer. */
const WHOLE_FIELD = 1000;

interface MapOptions {
  display_mode?: string | null;
  bibs?: readonly (string | null)[] | null;
}

/** The progress of those whom a live map may draw: it chooses among them by itself. */
export function liveMapRows(race: RaceModel, { display_mode, bibs }: MapOptions): readonly ProgressRow[] {
  const field = race.progress;
  if (field.length <= WHOLE_FIELD) return field;

  const wanted = new Set((bibs ?? []).map((bib) => bib?.trim().toUpperCase()));
  const asked = field.filter(({ bib }) => bib && wanted.has(bib.trim().toUpperCase()));
  const placed = field.filter((row) => !isOutOfRaceStatus(row.participant_status) && hasCrossing(row));
  const drawn = new Set(
    display_mode === 'distribution' ? firstMiddleAndLast(placed, asked) : leaders(placed),
  );
  return field.filter((row) => drawn.has(row) || asked.includes(row));
}

const hasCrossing = (row: ProgressRow) =>
  row.checkpoints.some((split) => split.checkpoint_time_millis !== null);

function leaders(rows: readonly ProgressRow[]): ProgressRow[] {
  const firstOf = (field: 'gender' | 'age_group', count: number) =>
    [...groupRowsByKey(rows, field).values()].flatMap((group) => group.slice(0, count));
  return [...rows.slice(0, 10), ...firstOf('gender', 5), ...firstOf('age_group', 1)];
}

/** The page looks for the middle among the rows it gets: others fill up the side on which there are fewer. */
function firstMiddleAndLast(rows: readonly ProgressRow[], asked: readonly ProgressRow[]): ProgressRow[] {
  const middle = Math.floor((rows.length - 1) / 2);
  const chosen = new Set([0, middle, rows.length - 1, ...asked.map((row) => rows.indexOf(row))]);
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
