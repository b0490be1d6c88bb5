/*
 * Generates a synthetic race for the live page: one race with one segment, 10,000 participants and
 * a sequence of readings that has no end. Every field of a reading that varies follows from a
 * single running number held in this module. Successive calls to nextReadings therefore continue
 * where the last one stopped, and a newly loaded page starts again with the same sequence.
 */
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { Participant, Passing, Race, Segment } from '../../renderer/domain/generated/records';

export const EVENT = 'event';
export const RACE = 'race';
const PARTICIPANTS = 10_000;
/**
 * The position in this list also serves as the lap of a reading. The finish uses 9999 instead,
 * which matches lap_to of the segment.
 */
const POINTS = ['start', '5K', '10K', '15K', 'finish'];
const START = '2024-05-01T09:00:00.000';

export const race: Race = {
  race_token: RACE,
  name: 'Half marathon',
  timing_format: 'CLASSICAL',
  start_timestamp: START,
};

export const segments: Segment[] = [
  {
    segment_token: 'race',
    race_token: RACE,
    order: 1,
    checkpoint_from: 'GUNSHOT',
    lap_from: 0,
    checkpoint_to: 'finish',
    lap_to: 9999,
    race_order_segment: true,
  },
];

export const participants: Participant[] = Array.from({ length: PARTICIPANTS }, (_, index) => ({
  participant_token: `participant ${index}`,
  race_token: RACE,
  bib: String(index + 1),
  name: `Name ${index % 997}`,
  lastname: `Lastname ${index % 1009}`,
  gender: index % 3 ? 'M' : 'F',
  age_group: `M${20 + (index % 10) * 5}`,
  status: 'NOT_STARTED',
}));

let readingCount = 0;

/** Newest first. All participants pass one point, then all pass the next. */
export function nextReadings(count: number): Passing[] {
  // Array.from creates the readings in ascending order, so the reversal is what puts the newest
  // first.
  return Array.from({ length: count }, nextReading).reverse();
}

function nextReading(): Passing {
  // The number is also the token, so tokens stay unique across calls.
  const number = readingCount++;
  // Reading 25,000 belongs to point 2, '10K', and to participant 5,000. Reading 50,000 wraps
  // around to the start again.
  const point = Math.floor(number / PARTICIPANTS) % POINTS.length;
  const participant = participants[number % PARTICIPANTS]!;
  const isFinish = point === POINTS.length - 1;
  // The timestamps are 20 ms apart, so 50 readings cover one second of race time.
  return {
    passing_token: String(number).padStart(12, '0'),
    event_token: EVENT,
    race_token: RACE,
    checkpoint_token: POINTS[point],
    checkpoint_name: POINTS[point],
    lap_id: isFinish ? 9999 : point,
    participant_token: participant.participant_token,
    participant_status: isFinish ? 'FINISH' : 'IN_RACE',
    bib: participant.bib,
    name: participant.name,
    lastname: participant.lastname,
    timestamp: formatWallClock(wallClockMillis(START)! + number * 20),
    status: 'VALID',
    type: 'LOCAL',
    device_name: `Reader ${point}`,
  };
}
