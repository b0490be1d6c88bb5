import { expect, it } from 'vitest';
import { doubtfulBibs } from './doubtfulBibs';

/** "721 Ann Lee C721": bib, first and last name, chip. */
const people = (texts: readonly string[], race_token: string | null) =>
  texts.map((text) => {
    const [bib, name, lastname, chip] = text.split(' ');
    return { bib: bib!, name, lastname, chip, race_token };
  });

const NONE = {
  ofOtherPersons: [],
  ofKnownPersons: [],
  withOtherChips: [],
  ofOtherRaces: [],
  withOldStarts: [],
  withOtherZeros: [],
};

it.each([
  {
    what: 'two who were swapped, also when their names are much alike',
    stored: ['1 Bo Ray C1', '2 Ann Lee C2', '3 Marta Day', '4 Maria Day'],
    listed: ['1 Ann Lee C1', '2 Bo Ray C2', '3 Maria Day', '4 Marta Day'],
    doubts: {
      ofOtherPersons: [
        '1 Bo Ray → Ann Lee',
        '2 Ann Lee → Bo Ray',
        '3 Marta Day → Maria Day',
        '4 Maria Day → Marta Day',
      ],
    },
  },
  {
    what: 'one who runs in place of his brother',
    stored: ['1 Al Ray'],
    listed: ['1 Bo Ray'],
    doubts: { ofOtherPersons: ['1 Al Ray → Bo Ray'] },
  },
  {
    what: 'no names that are corrected, completed or written otherwise',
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
    doubts: {},
  },
  {
    what: 'chips that were replaced, but no empty ones',
    stored: ['1 Bo Ray SPARE9', '2 Cy Day', '3 Ann Lee c3', '4 Di Fox C4'],
    listed: ['1 Bo Ray C1', '2 Cy Day C2', '3 Ann Lee C3', '4 Di Fox '],
    doubts: { withOtherChips: ['1 Bo Ray (SPARE9 → C1)'] },
  },
  {
    what: 'one who got another bib, but no namesakes',
    stored: ['959 Cy Day', '2 Ann Lee'],
    listed: ['951 Cy Day', '2 Ann Lee', '3 Ann Lee'],
    doubts: { ofKnownPersons: ['Cy Day (959, 951)'] },
  },
  {
    what: 'nobody by a list without names',
    stored: ['1 Bo Ray', '2 -', '3 '],
    listed: ['1 ', '2 ', '4 '],
    doubts: {},
  },
  {
    what: 'bibs without their leading zeros',
    stored: ['0010 Di Fox'],
    listed: ['10 Di Fox', '0 Ed Orr'],
    doubts: { withOtherZeros: ['10 Di Fox'] },
  },
])('names $what', ({ stored, listed, doubts }) => {
  expect(doubtfulBibs(people(listed, null), 'A', people(stored, 'A'))).toEqual({ ...NONE, ...doubts });
});

it('names whom the list takes out of another race, and nobody who only runs in both', () => {
  const stored = people(['1 Bo Ray', '2 Ann Lee'], 'A');
  const listed = people(['1 Cy Day', '12 Ann Lee'], 'B');
  expect(doubtfulBibs(listed, null, stored)).toEqual({ ...NONE, ofOtherRaces: ['1 Bo Ray'] });
});

it('names who changes the race with another bib, or with the start time of the old one', () => {
  const individual_start_time = '10:12:00';
  const stored = [
    ...people(['30 Ann Lee', '4 Bo Ray', '5 Cy Day', '6 Di Fox'], 'A'),
    // A list of several races is one of the whole event.
    ...people(['7 Flo Kay'], 'C'),
  ];
  const listed = [
    ...people(['316 Ann Lee', '4 Bo Ray', '5 Ed Orr', '317 Flo Kay'], 'B'),
    ...people(['6 Di Fox'], 'A'),
  ];
  const starters = stored.map((person) => ({ ...person, individual_start_time }));
  expect(doubtfulBibs(listed, null, starters)).toEqual({
    ...NONE,
    ofKnownPersons: ['Ann Lee (30, 316)', 'Flo Kay (7, 317)'],
    ofOtherRaces: ['4 Bo Ray', '5 Cy Day'],
    withOldStarts: ['4 Bo Ray (10:12:00)'],
  });
});
