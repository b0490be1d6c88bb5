import { expect, it } from 'vitest';
import type { RaceProgressRow } from '../../domain/results/raceProgress';
import { excludedText, statusTilesOf } from './raceProgressCardModel';

const row = (timingFormat: string, laps: (number | string | null)[], stageCounts = [5, 3, 2]) => {
  const [NOT_STARTED = 0, IN_RACE = 0, FINISH = 0] = stageCounts;
  return {
    timingFormat,
    race: { checkpoints: laps.map((lap_id) => ({ lap_id })) },
    stageCounts: { NOT_STARTED, IN_RACE, FINISH },
    totalEligible: NOT_STARTED + IN_RACE + FINISH,
  } as RaceProgressRow;
};
const tiles = (race: RaceProgressRow) => statusTilesOf(race).map(({ count, percent }) => [count, percent]);

it('combines "not started" and "in race" if a classical race has only a finish checkpoint', () => {
  const three = [
    [5, 50],
    [3, 30],
    [2, 20],
  ];
  const two = [
    [8, 80],
    [2, 20],
  ];
  expect(tiles(row('CLASSICAL', [9999]))).toEqual(two);
  expect(tiles(row('CLASSICAL', [null, '']))).toEqual(two);
  expect(tiles(row(' classical ', ['0', 9999]))).toEqual(three);
  expect(tiles(row('CLASSICAL', [4, 9999]))).toEqual(three);
  expect(tiles(row('CLASSICAL', []))).toEqual(three);
  expect(tiles(row('TIME_TRIAL', [9999]))).toEqual(three);
  expect(tiles(row('CLASSICAL', [9999], [0, 0, 0]))).toEqual([
    [0, 0],
    [0, 0],
  ]);
});

it('counts participants who are out of the race, by reason', () => {
  const text = (DNS: number, DNF: number, DSQ: number, DNQ: number) =>
    excludedText((key) => key.split('.').at(-1)!.toUpperCase(), {
      excludedCounts: { DNS, DNF, DSQ, DNQ },
      excludedTotal: DNS + DNF + DSQ + DNQ,
    });
  expect(text(0, 2, 0, 1)).toBe('EXCLUDEDFROMRACE: 3 - DNF: 2 • DNQ: 1');
  expect(text(0, 0, 0, 0)).toBeNull();
});
