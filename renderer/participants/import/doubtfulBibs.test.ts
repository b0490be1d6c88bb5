import { expect, it } from 'vitest';
import { doubtfulBibs } from './doubtfulBibs';

/** "721 Ann Lee C721 1985": bib, first and last name, chip, year of birth. */
const people = (texts: readonly string[], race_token: string | null) =>
  texts.map((text) => {
    const [bib, name, lastname, chip, yob] = text.split(' ');
    return { bib: bib!, name, lastname, chip, yob: yob ? Number(yob) : null, race_token };
  });

const NONE = {
  reassignedBibs: [],
  duplicatePersons: [],
  withOtherChips: [],
  raceChanges: [],
  keptStarts: [],
  differentZeros: [],
};

it.each([
  {
    what: 'swapped bibs, even if the names are similar',
    stored: ['1 Bo Ray C1', '2 Ann Lee C2', '3 Marta Day', '4 Maria Day'],
    listed: ['1 Ann Lee C1', '2 Bo Ray C2', '3 Maria Day', '4 Marta Day'],
    conflicts: {
      reassignedBibs: [
        '1 Bo Ray → Ann Lee',
        '2 Ann Lee → Bo Ray',
        '3 Marta Day → Maria Day',
        '4 Maria Day → Marta Day',
      ],
    },
  },
  {
    what: 'a bib that a relative has taken over',
    stored: ['1 Al Ray'],
    listed: ['1 Bo Ray'],
    conflicts: { reassignedBibs: ['1 Al Ray → Bo Ray'] },
  },
  {
    what: 'nothing for corrected, completed or differently spelled names',
    stored: ['1 Jon Smith', '2 Jose Muñoz', '3 J. Berg', '4 Ann ', '5 Müller Eva', '6 Brain May', '7  '],
    listed: [
      '1 John Smyth',
      '2 JOSÉ Munoz',
      '3 Jan Berg',
      '4 Ann Lee',
      '5 Eva Mueller',
      '6 Brian May',
      '7 Cy Day',
    ],
    conflicts: {},
  },
  {
    what: 'replaced chips, but no empty ones',
    stored: ['1 Bo Ray SPARE9', '2 Cy Day', '3 Ann Lee c3', '4 Di Fox C4'],
    listed: ['1 Bo Ray C1', '2 Cy Day C2', '3 Ann Lee C3', '4 Di Fox '],
    conflicts: { withOtherChips: ['1 Bo Ray (SPARE9 → C1)'] },
  },
  {
    what: 'people with another bib, but no namesakes',
    stored: ['959 Cy Day', '2 Ann Lee', '4 Bo Ray C4 1985'],
    listed: ['951 Cy Day', '2 Ann Lee', '3 Ann Lee', '5 Bo Ray C5 2001'],
    conflicts: { duplicatePersons: ['Cy Day (959, 951)'] },
  },
  {
    what: 'nothing for a list without names',
    stored: ['1 Bo Ray', '2 -', '3 '],
    listed: ['1 ', '2 ', '4 '],
    conflicts: {},
  },
  {
    what: 'bibs that lost their leading zeros',
    stored: ['0010 Di Fox'],
    listed: ['10 Di Fox', '0 Ed Orr'],
    conflicts: { differentZeros: ['10 Di Fox'] },
  },
])('reports $what', ({ stored, listed, conflicts }) => {
  expect(doubtfulBibs(people(listed, null), 'A', people(stored, 'A'), [])).toEqual({ ...NONE, ...conflicts });
});

it('reports bibs that belong to another person in another race', () => {
  const stored = people(['1 Bo Ray', '2 Ann Lee'], 'A');
  const listed = people(['1 Cy Day', '12 Ann Lee'], 'B');
  expect(doubtfulBibs(listed, null, stored, [])).toEqual({ ...NONE, raceChanges: ['1 Bo Ray'] });
});

it('reports participants whom the import would move to another race', () => {
  const start = { individual_start_time: '10:12:00', group_id: 'Wave 2' };
  const stored = [
    ...people(['30 Ann Lee', '4 Bo Ray', '5 Cy Day', '6 Di Fox'], 'A'),
    // This list contains two races, so it is treated as a list of the whole event.
    ...people(['7 Flo Kay'], 'C'),
  ];
  const listed = [
    ...people(['316 Ann Lee', '4 Bo Ray', '5 Ed Orr', '317 Flo Kay', '8 Gil Poe'], 'B'),
    ...people(['6 Di Fox'], 'A'),
  ];
  const walkers = people(['8 Gil Poe'], 'A').map((person) => ({ ...person, group_id: 'Walkers' }));
  const participants = [...stored.map((person) => ({ ...person, ...start })), ...walkers];
  const groups = [{ label: 'Wave 2', time_difference: -600 }, { label: 'Walkers' }];
  expect(doubtfulBibs(listed, null, participants, groups)).toEqual({
    ...NONE,
    duplicatePersons: ['Ann Lee (30, 316)', 'Flo Kay (7, 317)'],
    raceChanges: ['4 Bo Ray', '5 Cy Day', '8 Gil Poe'],
    keptStarts: ['4 Bo Ray (10:12:00, Wave 2)'],
  });
});
