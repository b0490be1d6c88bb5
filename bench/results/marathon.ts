/*
 * Builds an invented marathon and pairs two ways to compute its results: a RaceResultsBuilder and
 * one SQL query over the same records. The tables of points and legs drive both sides, because the
 * builder's segments and the query's columns are generated from them. Participants are drawn
 * first, then their passings, then a batch of earlier finishes that is kept apart from the race.
 * Fixed seeds make each run work on the same data.
 */
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { Passing, Segment } from '../../renderer/domain/generated/records';
import { RaceResultsBuilder } from '../../renderer/domain/results/classicalResults';
import {
  createParticipants,
  newestFirst,
  createRandom,
  passingAt,
  ranksBy,
  START,
  VALID,
  type BuilderComparison,
  type FilledRace,
} from './records';

const POINTS = [
  { checkpoint_token: 'start-line', lap_id: 0 },
  { checkpoint_token: 'km-10', lap_id: 1 },
  { checkpoint_token: 'km-21', lap_id: 2 },
  { checkpoint_token: 'km-30', lap_id: 3 },
  { checkpoint_token: 'finish-line', lap_id: 9999 },
] as const;
const FINISH = POINTS[4];

/** The chip time, which ranks the race, and the four legs between the checkpoints. */
const LEGS = [
  [0, 4],
  [0, 1],
  [1, 2],
  [2, 3],
  [3, 4],
] as const;
/**
 * Index 0 runs from start to finish and is the only segment that orders the race. Index 2, for
 * example, runs from km-10 on lap 1 to km-21 on lap 2.
 */
const SEGMENTS = LEGS.map(([from, to], index): Segment => ({
  segment_token: `segment-${index}`,
  race_token: 'race',
  name: index === 0 ? 'chip-time' : `leg-${index}`,
  order: index + 1,
  checkpoint_from: POINTS[from].checkpoint_token,
  lap_from: POINTS[from].lap_id,
  checkpoint_to: POINTS[to].checkpoint_token,
  lap_to: POINTS[to].lap_id,
  discipline: 'RUNNING',
  distance: index === 0 ? 42_195 : 10_000,
  units: 'METERS',
  race_order_segment: index === 0,
}));

/** Each participant has five readings, from the start line to the finish. */
export function createMarathon(participantCount: number): BuilderComparison {
  // One generator serves participants and passings in turn, so an extra draw for a participant
  // changes all the times that follow.
  const random = createRandom(7);
  const participants = createParticipants(participantCount, random);
  const passings = participants.flatMap((participant) => {
    let instant = START + random() * 600_000;
    return POINTS.map((point) => {
      const passing = passingAt(participant, instant, point);
      // A leg takes 40 to 70 minutes, so a finish comes 160 to 280 minutes after the participant's
      // own start.
      instant += 2_400_000 + random() * 1_800_000;
      return passing;
    });
  });
  const event = {
    races: [{ race_token: 'race', start_timestamp: formatWallClock(START) }],
    segments: SEGMENTS,
    groups: [],
  };
  const race = { event, race_token: 'race', participants, passings: newestFirst(passings) };
  return {
    name: `Race of ${participantCount.toLocaleString('en')} participants with 5 passings each`,
    race,
    morePassings: earlierFinishes(race, 250),
    createBuilder: () => {
      const builder = new RaceResultsBuilder();
      return (inputs) => builder.build(inputs);
    },
    queries: [RESULTS],
  };
}

/** These second finish readings are earlier than the first ones, and change ranks throughout the race. */
function earlierFinishes({ participants, passings }: FilledRace, count: number): Passing[] {
  const random = createRandom(11);
  const finishes = passings.filter((passing) => passing.lap_id === FINISH.lap_id);
  const byToken = new Map(participants.map((participant) => [participant.participant_token, participant]));
  // The set drops finishes drawn twice. Drawing double the count makes it likely that enough
  // remain, but a race with fewer finishers than `count` yields fewer readings.
  const chosen = new Set(
    Array.from({ length: count * 2 }, () => finishes[Math.floor(random() * finishes.length)]!),
  );
  return [...chosen].slice(0, count).map((finish) => {
    // Between 1 and 60,000 ms earlier, so the new timestamp also gives a passing token other than
    // that of the first finish.
    const earlier = wallClockMillis(finish.timestamp)! - 1 - Math.floor(random() * 60_000);
    return passingAt(byToken.get(finish.participant_token)!, earlier, FINISH);
  });
}

/**
 * The earliest valid reading counts, in seconds with a fraction. A participant without a reading
 * at a point gets NULL there, and so in each segment that touches it.
 */
const CROSSINGS = POINTS.map(({ checkpoint_token, lap_id }, index) => {
  const isRead = `checkpoint_token = '${checkpoint_token}' AND lap_id = ${lap_id}`;
  return `unixepoch(min(timestamp) FILTER (WHERE ${isRead}), 'subsec') AS at_${index}`;
});
/**
 * Differences of fractional seconds are inexact, and the cast alone would cut 1233.9999 down to
 * 1233 instead of 1234.
 */
const LEG_TIMES = LEGS.map(([from, to], index) => {
  return `CAST(round((at_${to} - at_${from}) * 1000) AS INTEGER) AS segment_${index}`;
});

/** Race time, the time and rank of each segment, and the ranks of each participant. */
const RESULTS = `
  WITH crossings AS (
    SELECT participant_token, ${CROSSINGS.join(', ')} FROM passings WHERE ${VALID} GROUP BY participant_token
  ),
  times AS (
    SELECT participants.*, ${LEG_TIMES.join(', ')} FROM participants JOIN crossings USING (participant_token)
    WHERE status IN ('FINISH', 'IN_RACE')
  ),
  results AS (SELECT *, segment_0 + penalty_or_reward_time_seconds * 1000 AS race_time FROM times)
  SELECT participant_token, race_time,
    ${LEGS.map((_, index) => `segment_${index}, rank() OVER (ORDER BY segment_${index})`).join(', ')},
    ${ranksBy('race_time')}
  FROM results ORDER BY race_time`;
