import { expect, test } from 'vitest';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { StoredPassing, StoredRace } from '../storage/records';
import { findCheckeredFlag, type Rider } from './checkeredFlag';

const GUN = '2025-06-01T10:00:00.000';
const MINUTE = 60_000;
const race: StoredRace = {
  race_token: 'R',
  start_timestamp: GUN,
  duration_limit_ms: 60 * MINUTE,
  cutoff_enforced: true,
};

function rider(participant_token: string, minutes: number[]): Rider {
  const passings = minutes.map((minute, index) => ({
    participant_token,
    timestamp: formatWallClock(wallClockMillis(GUN)! + minute * MINUTE),
    status: 'VALID',
    closes_lap: true,
    virtual_lap: index + 1,
  }));
  return { participant: { participant_token }, passings: passings as StoredPassing[] };
}

test("reads each rider's laps only once to find the winner", () => {
  const late = Array.from({ length: 50 }, (_, index) => rider(`late ${index}`, [40, 70 + index, 130]));
  const field = [...late, rider('leader', [15, 30, 45])];
  let read = 0;
  function* everyone() {
    for (const each of field) {
      read += 1;
      yield each;
    }
  }
  expect(findCheckeredFlag(race, field, new Map(), everyone)).toBeNull();
  expect(read).toBeLessThanOrEqual(field.length);

  field.push(rider('winner', [20, 40, 50, 65]));
  expect(findCheckeredFlag(race, field, new Map(), everyone)).toMatchObject({
    checkered_by: 'winner',
    checkered_virtual_lap: 4,
  });
});
