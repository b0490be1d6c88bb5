/*
 * Checks how race leaders are worked out from loosely typed progress rows. The cases go from
 * parsing a single position change, through picking a change from the laps and the latest
 * checkpoint crossing, to resolving the male and female leaders from sent leaders and visible
 * rows.
 */
import { describe, expect, it } from 'vitest';
import {
  buildGenderLeader,
  findLatestCheckpointCrossing,
  normalizeLeader,
  parsePositionChange,
  positionChangeOfRow,
  resolveGenderLeaders,
} from './raceLeaders';

it.each([
  ['=', '='],
  ['0', '='],
  ['+3', 3],
  ['-2', -2],
  ['4th', 4],
  ['-', null],
  ['', null],
  [NaN, null],
])('parses the position change %s as %s', (value, expected) => {
  expect(parsePositionChange(value)).toBe(expected);
});

it('uses the position change of the last completed lap that has one', () => {
  // Searching from the end, the unfinished lap is skipped, "-" is unknown and the null entry is
  // ignored, which leaves "+1" from the first lap.
  const laps = [
    { position_change: '+1' },
    null,
    { position_change: '-' },
    { lap_completed: false, position_change: '+5' },
  ];
  expect(positionChangeOfRow({ laps })).toBe(1);
  // The row's own change takes precedence over its laps.
  expect(positionChangeOfRow({ laps, position_change: -1 })).toBe(-1);
});

describe('leaders', () => {
  const crossing = (checkpoint_name: string, checkpoint_time_millis: unknown, more: object = {}) => ({
    checkpoint_name,
    checkpoint_time_millis,
    ...more,
  });
  const row = (
    participant_token: string,
    gender: string,
    checkpoints: object[] = [crossing('Km 5', 60_000)],
  ) => ({
    participant_token,
    gender,
    checkpoints,
    status: 'IN_RACE',
    name: ' Ada ',
  });

  it('finds the latest crossing by race time', () => {
    const latest = (...checkpoints: object[]) =>
      findLatestCheckpointCrossing({ checkpoints })?.checkpoint_name;
    // The time "10" is text but is compared as a number, so it beats 9. As text it would sort
    // before "9".
    expect(
      latest(crossing('b', 9), crossing('a', '10'), crossing('none', null), crossing('negative', -1)),
    ).toBe('a');
    // The later crossing is listed first, so only the timestamp can make it win the tie.
    const [early, late] = [{ timestamp: '2024-05-01T10:00:00' }, { timestamp: '2024-05-01T10:00:01' }];
    expect(latest(crossing('late', 9, late), crossing('early', 9, early))).toBe('late');
    // The rank of 5 beats the second crossing, whose missing rank is replaced by its index, 1.
    expect(latest(crossing('ranked', 9, { checkpoint_rank: 5 }), crossing('b', 9))).toBe('ranked');
    expect(latest(crossing('untimed', undefined))).toBeUndefined();
  });

  it('finds a leader in the visible rows if the backend sends none', () => {
    // Only "f" can become the female leader: "both" is mapped to both genders and is therefore
    // ambiguous, and "untimed" has no crossing.
    const rows = [row('m', 'M'), row('x', 'both'), row('untimed', 'F', []), row('f', 'female')];
    const genderMapping = { value_for_male: 'both', value_for_female: 'both' };
    const known = { participantToken: 'm', raceTimeMillis: '' };
    const resolve = (leaders: object) => resolveGenderLeaders({ rows, genderMapping, ...leaders });
    // The same participant is sent for both genders. The male leader keeps the place, and the
    // female leader is searched for in the rows.
    const { male, female } = resolve({ stateLeaders: { maleLeader: known, femaleLeader: known } });
    expect(male).toEqual(normalizeLeader(known));
    expect(male).toMatchObject({ bib: '—', raceTimeMillis: null });
    expect(female).toMatchObject({
      participantToken: 'f',
      name: 'Ada',
      checkpointLabel: 'Km 5',
      raceTimeMillis: 60_000,
    });
    expect(resolve({}).male?.participantToken).toBe('m');
    // Excluded tokens are trimmed before they are compared, so " f " removes the only female
    // candidate.
    expect(
      buildGenderLeader(rows, genderMapping, 'female', { excludeParticipantTokens: [' f '] }),
    ).toBeNull();
  });
});
