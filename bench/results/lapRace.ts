/*
 * Builds a time trial on laps for the comparison of the results builder with SQLite. The readings
 * are simulated once, and the builder and the three queries then derive times from the same data.
 * Readings have to be created in order, because each one continues from the participant's previous
 * instant. The first query also supplies the expected ranks, so it must stay in first place, with
 * the participant's token as its first column and the ranks as its last.
 */
import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import { TimeTrialResultsBuilder } from '../../renderer/domain/results/timeTrialResults';
import {
  createParticipants,
  newestFirst,
  createRandom,
  passingAt,
  ranksBy,
  START,
  VALID,
  type BuilderComparison,
} from './records';

const LAPS = 20;
const SECTORS = 3;

/** Each sector ends with a reading. The last sector closes the lap. */
export function createLapRace(participantCount: number): BuilderComparison {
  const random = createRandom(5);
  const participants = createParticipants(participantCount, random);
  // The current time of each participant, which every reading moves forward.
  const instants = participants.map(() => START);
  const readNext = (index: number, virtual_lap: number, sector_seq: number) => {
    // A sector takes between 30 and 40 seconds.
    instants[index]! += 30_000 + random() * 10_000;
    const closes_lap = sector_seq === SECTORS;
    const checkpoint_token = `sector-${sector_seq}`;
    return passingAt(participants[index]!, instants[index]!, {
      virtual_lap,
      sector_seq,
      closes_lap,
      checkpoint_token,
    });
  };

  // Creates 60 rounds in which each participant completes one sector. Round 7, counted from 0, is
  // lap 3, sector 2.
  const passings = Array.from({ length: LAPS * SECTORS }).flatMap((_, reading) =>
    participants.map((_, index) =>
      readNext(index, Math.floor(reading / SECTORS) + 1, (reading % SECTORS) + 1),
    ),
  );
  // Must follow the main readings, because it continues from their last instants. These
  // participants begin lap 21 without closing it, so after the first sector they have 20 completed
  // laps and an open sector of 1.
  const morePassings = participants.slice(0, 250).map((_, index) => readNext(index, LAPS + 1, 1));

  const races = [
    { race_token: 'race', start_timestamp: formatWallClock(START), timing_format: 'TIME_TRIAL' },
  ];
  return {
    name: `Time trial of ${participantCount.toLocaleString('en')} participants with ${LAPS} laps of ${SECTORS} sectors`,
    race: { event: { races, groups: [] }, race_token: 'race', participants, passings: newestFirst(passings) },
    morePassings: newestFirst(morePassings),
    // Each call creates a new builder, but the returned function keeps using the same one. A
    // second build can therefore benefit from the first, while separate rounds share nothing.
    createBuilder: () => {
      const builder = new TimeTrialResultsBuilder();
      return (inputs) => builder.build(inputs).time_visualization ?? [];
    },
    queries: [RESULTS, LAP_TIMES, SECTOR_TIMES],
  };
}

/**
 * SQLite returns seconds with a fraction. Rounding comes before the cast, because the cast cuts
 * off decimals and an inexact product could lose a millisecond.
 */
const MOMENT = `CAST(round(unixepoch(timestamp, 'subsec') * 1000) AS INTEGER)`;
const READINGS = `readings AS (SELECT *, ${MOMENT} - ${START} AS elapsed FROM passings WHERE ${VALID})`;

/** Ranks by distance, including the sectors of an unfinished lap, and then by time. */
const RESULTS = `
  WITH ${READINGS},
  progress AS (
    SELECT participant_token, max(virtual_lap) AS progress_lap, sum(closes_lap) AS completed_laps,
      max(elapsed) AS elapsed
    FROM readings GROUP BY participant_token
  ),
  results AS (
    SELECT participants.*, progress_lap, completed_laps, elapsed + penalty_or_reward_time_seconds * 1000 AS total,
      coalesce((SELECT max(sector_seq) FROM passings
        WHERE progress_lap > completed_laps AND passings.participant_token = participants.participant_token
          AND virtual_lap = progress_lap), 0) AS open_sector
    FROM participants JOIN progress USING (participant_token)
    WHERE status = 'FINISH'
  )
  SELECT participant_token, progress_lap, completed_laps, total,
    ${ranksBy('progress_lap DESC, completed_laps DESC, open_sector DESC, total')}
  FROM results`;

/**
 * Readings inside a lap are removed before the window functions run, so lag finds the end of the
 * previous lap. Lap ends at 100,000 and 205,000 ms give lap times of 100,000 and 105,000, as the
 * default of 0 measures the first lap from the start. The penalty affects the accumulated time but
 * not the lap time. The leader of a lap has a gap of 0 and no interval.
 */
const LAP_TIMES = `
  WITH ${READINGS},
  laps AS (
    SELECT participant_token, virtual_lap, elapsed + penalty_or_reward_time_seconds * 1000 AS accumulated,
      elapsed - lag(elapsed, 1, 0) OVER (PARTITION BY participant_token ORDER BY elapsed) AS lap_time
    FROM readings JOIN participants USING (participant_token)
    WHERE closes_lap
  )
  SELECT participant_token, virtual_lap, lap_time, accumulated,
    rank() OVER lap AS lap_rank,
    accumulated - lag(accumulated) OVER lap AS interval,
    accumulated - first_value(accumulated) OVER lap AS gap
  FROM laps WINDOW lap AS (PARTITION BY virtual_lap ORDER BY accumulated)`;

/**
 * Without a filter on closed laps, lag finds the previous reading even across laps, so the first
 * sector of lap 2 is measured from the last sector of lap 1.
 */
const SECTOR_TIMES = `
  WITH ${READINGS}
  SELECT participant_token, virtual_lap, sector_seq,
    elapsed - lag(elapsed, 1, 0) OVER (PARTITION BY participant_token ORDER BY elapsed) AS sector_time
  FROM readings`;
