/*
 * Checks the grouping with interleaved passes: A passes three times around B's single pass, keeps
 * its first place in the result and still takes lap 9999 from its last pass.
 */
import { expect, it } from 'vitest';
import { racesOfCheckpoint } from './checkpointRaces';

it('lists each race once, with the checkpoint type of every pass and the lap of the last pass', () => {
  const pass = (race_token: string, lap_id: number, checkpoint_type: string) => ({
    race_token,
    lap_id,
    checkpoint_type,
  });
  const races = racesOfCheckpoint([
    pass('A', 0, 'START'),
    pass('B', 1, 'INTERMEDIATE'),
    pass('A', 2, 'INTERMEDIATE'),
    pass('A', 9999, 'FINISH'),
  ]);
  expect(races).toMatchObject([
    { race_token: 'A', lap_id: 9999, passTypes: ['START', 'INTERMEDIATE', 'FINISH'] },
    { race_token: 'B', lap_id: 1, passTypes: ['INTERMEDIATE'] },
  ]);
});
