/*
 * Assembles the overview of a race and the pages of its classical progress from parts that the
 * race model caches. The page first orders the rows, then searches them, and cuts the window last,
 * so offsets refer to the ordered matches.
 */
import type { ProgressRow } from '../../renderer/domain/results/classicalProgress';
import { isOutOfRaceStatus } from '../../renderer/domain/results/resultRows';
import type { EventModel } from './eventModel';
import { pageOf, type PageWindow } from './lists';
import type { RaceModel } from './raceModel';
import { searchRows } from './search';

export function raceState(event: EventModel, race: RaceModel) {
  return {
    event_token: event.data.token,
    race_token: race.token,
    dirty: false,
    baseline_ready: true,
    read_model_version: race.version,
    updated_at_ms: race.updatedAtMs,
    status_counts: race.statusCounts,
    maleLeader: race.leaders.male,
    femaleLeader: race.leaders.female,
    checkpoint_progress_rows: race.checkpointRows,
  };
}

interface ProgressPageOptions extends PageWindow {
  order?: string | null;
  search?: string | null;
}

export function classicalProgressPage(race: RaceModel, { order, search, ...window }: ProgressPageOptions) {
  // Any other order, including null, keeps the model's own order.
  const rows = order === 'LAST_ARRIVALS' ? lastArrivalsFirst(race.progress) : race.progress;
  return {
    ...pageOf(searchRows(rows, search), window),
    status_counts: { ...race.statusCounts, OTHER: 0 },
    checkpoint_progress_rows: race.checkpointRows,
    leaders: race.isTimeTrial ? null : race.leaders,
    read_model_version: race.version,
    read_model_active_version: race.version,
  };
}

function lastArrivalsFirst(rows: readonly ProgressRow[]): ProgressRow[] {
  const isOut = (row: ProgressRow) => isOutOfRaceStatus(row.participant_status);
  // `filter` makes a copy, so `reverse` doesn't change the cached rows. With C out of the race, A,
  // B, C, D becomes D, B, A, C: those who are out stay last, in their old order.
  return [...rows.filter((row) => !isOut(row)).reverse(), ...rows.filter(isOut)];
}
