import { expect, test } from 'vitest';
import { at } from '../testing/raceDay';
import { checkpointsAt, withMove } from './stays';

const toFinish = { from: ['M'], to: ['F'], heard_at: at('10:00:00'), until: at('10:10:00') };
const back = { from: ['F'], to: ['M'], heard_at: at('11:00:00'), until: at('11:10:00') };

test.each([
  ['at the old mat until it was last heard there', [toFinish], '10:00:00', ['M']],
  ['at either while it was carried', [toFinish], '10:05:00', ['M', 'F']],
  ['at the new one since', [toFinish], '10:10:01', ['present']],
  ['at each in its turn', [toFinish, back], '10:30:00', ['F']],
  ['at the new one, though a clock that was ahead had noted more', [back, toFinish], '10:30:00', ['present']],
  [
    'at either of all that time if it was never heard',
    [{ ...toFinish, heard_at: undefined }],
    '09:00:00',
    ['M', 'F'],
  ],
])('a reader stood %s', (_, moves, time, checkpoints) => {
  const stood = moves.reduce<ReturnType<typeof withMove>>(withMove, []);
  expect(checkpointsAt({ device_token: 'R', checkpoints: ['present'], stood }, at(time))).toEqual(
    checkpoints,
  );
});
