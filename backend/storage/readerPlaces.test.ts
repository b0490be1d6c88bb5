import { expect, test } from 'vitest';
import { at } from '../testing/raceDay';
import { checkpointsAt, withMove } from './readerPlaces';

const toFinish = { from: ['M'], to: ['F'], heard_at: at('10:00:00'), until: at('10:10:00') };
const back = { from: ['F'], to: ['M'], heard_at: at('11:00:00'), until: at('11:10:00') };

test.each([
  ['until its last contact at the old mat', [toFinish], '10:00:00', ['M']],
  ['while it is carried between two mats', [toFinish], '10:05:00', ['M', 'F']],
  ['at its new mat', [toFinish], '10:10:01', ['present']],
  ['after it was moved twice', [toFinish, back], '10:30:00', ['F']],
  ['after a move that was recorded with a clock that was ahead', [back, toFinish], '10:30:00', ['present']],
  ['that had no contact before it was moved', [{ ...toFinish, heard_at: undefined }], '09:00:00', ['M', 'F']],
])('finds the checkpoints where a reader may have been: %s', (_, moves, time, checkpoints) => {
  const stood = moves.reduce<ReturnType<typeof withMove>>(withMove, []);
  expect(checkpointsAt({ device_token: 'R', checkpoints: ['present'], stood }, at(time))).toEqual(
    checkpoints,
  );
});
