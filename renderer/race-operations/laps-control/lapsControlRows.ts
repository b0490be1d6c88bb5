/*
 * Turns time trial results into table rows and derives the sector columns from those rows. Each
 * result keeps its own fields and gains values taken from its laps; rows without a participant
 * token are dropped before the sectors are collected. Sector definitions and best times come from
 * the latest lap of each row, so a sector seen only in an earlier lap gets no column. Cells,
 * definitions and best times meet through one shared key, such as sector_2.
 */
import type { TimeTrialLap } from '../../domain/results/timeTrialLaps';
import type { TimeTrialResultRow } from '../../domain/results/timeTrialResults';
import type { SectorDefinition } from '../../grids/columns/columnModel';

export type LapsControlRow = ReturnType<typeof controlRowOf>;

interface LapsControlInput {
  results: readonly TimeTrialResultRow[];
  winnerToken: string | null;
}

export function buildLapsControlRows({ results, winnerToken }: LapsControlInput) {
  const rows = results
    .map((result) => controlRowOf(result, winnerToken))
    .filter((row) => row.participant_token);
  return { rows, ...sectorsOf(rows) };
}

/**
 * Gives null for a missing value and for one below the limit, so that callers can fall back with
 * ??. Zero passes a limit of 0 but not a limit of 1.
 */
const atLeast = (least: number, value: number | null | undefined) =>
  value != null && value >= least ? value : null;
const sectorField = (seq: number) => `sector_${seq}`;
const numberedSectors = (lap: TimeTrialLap | null) =>
  (lap?.sectors ?? []).filter(({ sector_seq }) => atLeast(1, sector_seq));

/** If several laps have the highest number, prefers an open lap, then the last lap in the list. */
function latestOf(laps: readonly TimeTrialLap[]): TimeTrialLap | null {
  // The half only decides between laps with the same number: open lap 5 ranks 5.5, above completed
  // lap 5 but below lap 6.
  const rank = (lap: TimeTrialLap) => lap.lap_no + (lap.lap_completed ? 0 : 0.5);
  return laps.reduce<TimeTrialLap | null>(
    (latest, lap) => (latest && rank(latest) > rank(lap) ? latest : lap),
    null,
  );
}

/** If the race has no gaps, uses the gaps of the latest lap. */
function gapsOf(row: TimeTrialResultRow, latestLap: TimeTrialLap | null) {
  // A lap gap, even of 0, stops the fallback to the latest lap's time gap. An interval needs at
  // least 1 lap to do the same.
  const lapGapLaps = atLeast(0, row.tt_gap_laps);
  const lapIntervalLaps = atLeast(1, row.tt_interval_laps);
  return {
    lapGapLaps,
    lapGapMillis: atLeast(0, row.tt_gap_millis) ?? (lapGapLaps === null ? latestLap?.gap_millis : null),
    lapIntervalLaps,
    lapIntervalMillis:
      atLeast(0, row.tt_interval_millis) ?? (lapIntervalLaps === null ? latestLap?.interval_millis : null),
  };
}

function controlRowOf(row: TimeTrialResultRow, winnerToken: string | null) {
  const latestLap = latestOf(row.laps);
  // The open lap stands in only while no lap is completed.
  const displayLap = latestOf(row.laps.filter((lap) => lap.lap_completed)) ?? latestLap;
  const sectorTimes = numberedSectors(latestLap).map(
    ({ sector_seq, sector_time_millis }) =>
      [sectorField(sector_seq!), { timeMillis: sector_time_millis, lapNo: latestLap?.lap_no }] as const,
  );
  return {
    ...row,
    ...gapsOf(row, latestLap),
    checkered_by: winnerToken,
    latestLap,
    displayLapTimeMillis: row.last_lap_time_millis ?? latestLap?.lap_time_millis,
    isFastestDisplayLap: row.fastest_lap_no === displayLap?.lap_no,
    position_change: latestLap?.position_change,
    pace: latestLap?.lap_pace ?? row.laps.at(-1)?.lap_pace,
    sectorTimes: Object.fromEntries(sectorTimes),
    current_lap: row.progress_lap ?? row.current_lap ?? latestLap?.lap_no,
  };
}

function sectorsOf(rows: readonly LapsControlRow[]) {
  const definitions = new Map<number, SectorDefinition>();
  const bestSectorTimes: Record<string, number> = {};
  for (const sector of rows.flatMap((row) => numberedSectors(row.latestLap))) {
    const { checkpoint_name: name, sector_time_millis: millis } = sector;
    // Cannot be missing, because numberedSectors keeps only numbers from 1 up.
    const seq = sector.sector_seq!;
    const [field, label] = [sectorField(seq), `S${seq}`];
    // The first row that has the sector decides its tooltip. A name that equals the label, such as
    // S2, is left out.
    if (!definitions.has(seq))
      definitions.set(seq, { field, label, tooltip: name && name !== label ? name : undefined });
    // Times of 0 and sectors with a pause do not count: from 0, 31000 and 30500 the best is 30500.
    // A sector without a usable time gets no entry.
    if (millis !== null && millis > 0 && !sector.had_pause)
      bestSectorTimes[field] = Math.min(millis, bestSectorTimes[field] ?? Infinity);
  }
  // The map keeps the order in which sectors first appeared, so 3, 1, 2 must be sorted to 1, 2, 3.
  const sectorDefinitions = [...definitions].sort(([a], [b]) => a - b).map(([, definition]) => definition);
  return { sectorDefinitions, bestSectorTimes };
}
