import { expect, it } from 'vitest';
import { createDefaultTeamCup } from '../../domain/rules/teamCup';
import {
  isTypablePosition,
  nextPointsRow,
  toPointsTable,
  toPointsTableEditorRows,
  validatePointsTablePositions,
} from './pointsTableModel';
import {
  normalizeTeamCup,
  numbersOf,
  teamCupErrors,
  withNumber,
  withRaces,
  type CupNumber,
} from './teamCupEditorModel';

it.each<[string, object]>([
  ['maximumMembers=4 minimumMembers=5', { minimumMembers: 5, maximumMembers: 5, bestOfCount: 5 }],
  ['maximumMembers=0 minimumMembers=9', { maximumMembers: 0 }],
  [
    'minimumMembers=1 maximumMembers=1 bestOfCount=',
    { minimumMembers: 2, maximumMembers: 2, bestOfCount: 2 },
  ],
  [
    'minFemaleMembers=-3 minMaleMembers=2.5 minGenderPercentage=80',
    { minFemaleMembers: 1, minMaleMembers: 2, minGenderPercentage: 50 },
  ],
  ['minAge=40 maxAge=30', { minAge: 40, maxAge: 40 }],
  ['maxAge=30 minAge=40', { minAge: 40, maxAge: 40 }],
  ['minAge=40 maxAge=60 maxAge=', { minAge: 40, maxAge: null }],
])('keeps the numbers of a cup within their limits: %s', (typed, expected) => {
  const edits = typed.split(' ').map((edit) => edit.split('=') as [CupNumber, string]);
  const cup = edits.reduce(
    (edited, [field, text]) => withNumber(edited, field, text),
    createDefaultTeamCup(),
  );
  expect(numbersOf(cup)).toMatchObject(expected);
});

it('replaces only the invalid settings of a stored cup with default values', () => {
  const rule = { raceToken: 'A', weight: 2, mandatory: true };
  const cup = normalizeTeamCup({
    raceRules: [rule],
    rosterRules: { minimumMembers: 1 },
    scoringRules: { mode: 'DICE' },
    tieBreakers: ['COIN', 'TOTAL_TIME'],
  });
  expect(withRaces(cup, ['B', 'A'])).toMatchObject({
    raceRules: [{ raceToken: 'B', weight: 1, mandatory: false }, rule],
    rosterRules: { minimumMembers: 2 },
    scoringRules: { mode: 'POSITION', rankSource: 'GLOBAL' },
    tieBreakers: ['TOTAL_TIME'],
    excludedTeamIds: [],
  });
});

it('reports only the first error if a cup has several errors', () => {
  expect(teamCupErrors(' ', 0)).toEqual({ name: 'Team cup name is required', races: '' });
  expect(teamCupErrors(' ab ', 1)?.name).toContain('at least 3');
  expect(teamCupErrors('x'.repeat(21), 1)?.name).toContain('20 characters');
  expect(teamCupErrors('abc', 0)?.races).toContain('at least one race');
  expect(teamCupErrors('abc', 1)).toBeNull();
});

it.each([
  [
    ['1', '2-5', '5-9'],
    [null, 'OVERLAP', 'OVERLAP'],
  ],
  [
    ['15-0', '99', '14'],
    ['OVERLAP', 'OVERLAP', null],
  ],
  [
    [' ', '0', '01', '3-', '10 - 20'],
    ['REQUIRED', 'FORMAT', 'FORMAT', 'FORMAT', 'FORMAT'],
  ],
  [
    ['2147483647', '2147483648', '20-10'],
    [null, 'OUT_OF_RANGE', 'RANGE_ORDER'],
  ],
])('finds overlapping and invalid positions in a points table: %j', (texts, errors) => {
  expect(validatePointsTablePositions(texts).errors).toEqual(errors);
});

it('converts a points table to editable rows and back', () => {
  const table = [
    { position: 1, points: 9.5 },
    { position: 2, endPosition: 3, points: 5 },
    { position: 4, endPosition: 0, points: 1 },
  ];
  const rows = toPointsTableEditorRows(table);
  expect(toPointsTable(rows)).toEqual(table);
  expect(nextPointsRow(rows)).toBeNull();
  expect(nextPointsRow(rows.slice(0, 2))).toEqual({ position: '4', points: '30' });
  expect(['', '15-', '15-0', '0', '1-05', '1-2-', 'a'].filter(isTypablePosition)).toEqual([
    '',
    '15-',
    '15-0',
  ]);
});
