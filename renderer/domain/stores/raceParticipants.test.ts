/*
 * Checks how a race's passings and the listed participants are merged into one list with status
 * counts, and which records are reused between merges. The last tests cover the helpers that bring
 * the latest details of a race into its event.
 */
import { describe, expect, it } from 'vitest';
import type { Participant, Passing } from '../generated/records';
import { mergeRaceDetails, prepareEventForRace } from './eventForRace';
import { RaceParticipants } from './raceParticipants';

/**
 * The token also becomes the last digit of the seconds, so passing 2 is later than passing 1. This
 * works for single digits; a token such as 10 needs its own timestamp.
 */
const passing = (token: number, participant_token: string, fields: Partial<Passing> = {}): Passing => ({
  passing_token: String(token),
  participant_token,
  timestamp: `2024-05-01T10:00:0${token}.000`,
  status: 'VALID',
  ...fields,
});
const listed = (
  participant_token: string,
  status: string | null,
  fields: Partial<Participant> = {},
): Participant => ({
  participant_token,
  status,
  ...fields,
});

describe('RaceParticipants', () => {
  // A status from a passing wins if it means racing or finished and the list does not show the
  // participant as out of the race. That is why DNF from a passing does not replace FINISH.
  it.each([
    ['DSQ', 'FINISH', 'DSQ'],
    ['DISQUALIFIED', 'IN_RACE', 'DISQUALIFIED'],
    ['NOT_STARTED', 'IN_RACE', 'IN_RACE'],
    ['IN_RACE', 'FINISH', 'FINISH'],
    ['FINISH', null, 'FINISH'],
    ['FINISH', 'DNF', 'FINISH'],
    [null, 'FINISH', 'FINISH'],
  ])(
    'merges the status %s from the list with %s from the newest passing to %s',
    (listStatus, participant_status, expected) => {
      const passings = [passing(1, 'P', { participant_status })];
      const { participants } = new RaceParticipants().merge(passings, [listed('P', listStatus)]);
      expect(participants).toMatchObject([{ status: expected, participant_status: expected }]);
    },
  );

  it('uses the status of the newest passing, even if it is not the first in the list', () => {
    const start = passing(1, 'P', { participant_status: 'IN_RACE' });
    const finish = passing(2, 'P', { participant_status: 'FINISH' });
    // The two passings of Q have the same timestamp, so their tokens decide. 10 beats 9 because it
    // is longer, whereas a plain string comparison would choose 9.
    const sameTime = passing(10, 'Q', { participant_status: 'FINISH', timestamp: start.timestamp });
    const otherOfQ = passing(9, 'Q', { participant_status: 'IN_RACE', timestamp: start.timestamp });
    const { participants } = new RaceParticipants().merge([start, finish, sameTime, otherOfQ], []);
    expect(participants.map(({ status }) => status)).toEqual(['FINISH', 'FINISH']);
  });

  it('counts participants who have not started, but does not list them', () => {
    const list = ['P', 'Q', 'R', 'S'].map((token) => listed(token, 'NOT_STARTED', { name: token }));
    // R's passing moves it from NOT_STARTED to IN_RACE. Its name comes from the list, which takes
    // precedence, and its bib from the passing, because the list has none.
    const passings = [passing(1, 'R', { participant_status: 'IN_RACE', name: 'old name', bib: '7' })];
    const { participants, statusCounts } = new RaceParticipants().merge(passings, list);
    expect(participants).toMatchObject([{ participant_token: 'R', name: 'R', bib: '7', status: 'IN_RACE' }]);
    // The total includes the three participants who are not listed, and statuses without
    // participants are present with 0.
    expect(statusCounts).toEqual({
      total: 4,
      NOT_STARTED: 3,
      IN_RACE: 1,
      FINISH: 0,
      DNS: 0,
      DNF: 0,
      DSQ: 0,
      DNQ: 0,
      OTHER: 0,
    });
  });

  it('keeps the records of participants who have not changed', () => {
    // One instance is used for every merge, because it holds the records that can be reused.
    const merged = new RaceParticipants();
    const list = [listed('P', 'IN_RACE'), listed('Q', 'IN_RACE')];
    const passings = [passing(1, 'P'), passing(2, 'Q')];
    const before = merged.merge(passings, list).participants;
    expect(merged.merge(passings, list).participants).toBe(before);

    // The copied list rules out the shortcut for unchanged inputs. P still has the same newest
    // passing and listed record, so its result is reused, while passing 3 makes Q's record a new
    // one.
    const after = merged.merge([passing(3, 'Q'), ...passings], [...list]).participants;
    expect(after.find(({ participant_token }) => participant_token === 'P')).toBe(before[0]);
    expect(after.find(({ participant_token }) => participant_token === 'Q')).not.toBe(before[1]);
  });
});

describe('prepareEventForRace', () => {
  const event = { event_token: 'E', races: [{ race_token: 'A', name: 'old', checkpoints: [{ lap_id: 1 }] }] };
  const segments = [{ name: 'Run' }];

  it('adds the latest details of the race to the event', () => {
    expect(prepareEventForRace(event, 'A', { race_token: 'A', name: 'new' }, segments)).toEqual({
      event_token: 'E',
      segments,
      races: [{ race_token: 'A', name: 'new', checkpoints: [{ lap_id: 1 }] }],
    });
    // Race B is not part of the event, so it is appended with an empty list of checkpoints.
    expect(prepareEventForRace(event, 'B', { race_token: 'B' }, [])?.races).toEqual([
      ...event.races,
      { race_token: 'B', checkpoints: [] },
    ]);
    expect(prepareEventForRace(null, 'A', null, segments)).toBeNull();
  });
});

it('takes the state of the race from the stored record', () => {
  const stored = { checkered_by: null, target_laps: 5, timing_format: 'TIME_TRIAL', name: 'stored' };
  // The null `checkered_by` of the stored record is expected to win over 'P', while `target_laps`
  // and the name come from the given record. The stored `timing_format` fills in for a null one.
  const given = { checkered_by: 'P', target_laps: 7, timing_format: null, pauses: [], name: 'given' };
  expect(mergeRaceDetails(stored, given)).toMatchObject({
    checkered_by: null,
    target_laps: 7,
    timing_format: 'TIME_TRIAL',
    pauses: [],
    start_timestamp: null,
    name: 'given',
  });
  expect(mergeRaceDetails(null, null)).toBeNull();
});
