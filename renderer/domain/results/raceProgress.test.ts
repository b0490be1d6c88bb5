import { describe, expect, it } from 'vitest';
import {
  buildGenderLeader,
  findLatestCheckpointCrossing,
  normalizeLeader,
  parsePositionChange,
  positionChangeOfRow,
  resolveGenderLeaders,
} from './raceLeaders';
import { refreshCheckpointGroupsFromEvent, refreshCheckpointRowsFromEvent } from './raceProgress';
import {
  buildRaceProgressSummary,
  normalizeProgressStatus,
  parseStatusCounts,
  selectStatusCounts,
} from './statusCounts';

describe('status counts', () => {
  it('are those of the read model, as far as it has any', () => {
    expect(parseStatusCounts({ FINISH: '12' })).toMatchObject({ FINISH: 12, DNS: 0, total: 12 });
    expect([parseStatusCounts({ total: 3 }), parseStatusCounts([1]), parseStatusCounts(null)]).toEqual([
      null,
      null,
      null,
    ]);
    const rows = [
      { participant_status: 'Finished' },
      { status: 'in progress' },
      { participantStatus: 'Did-Not-Finish' },
      {},
    ];
    expect(buildRaceProgressSummary(rows, { FINISH: 7 })).toEqual({
      stageCounts: { NOT_STARTED: 1, IN_RACE: 1, FINISH: 7 },
      totalEligible: 9,
      excludedCounts: { DNS: 0, DNF: 1, DSQ: 0, DNQ: 0 },
      excludedTotal: 1,
      completedCount: 7,
    });
    expect(buildRaceProgressSummary(rows, parseStatusCounts({ IN_RACE: 2 })).totalEligible).toBe(2);
  });

  it('prefer the page once it is current', () => {
    const [page, state] = [parseStatusCounts({ FINISH: 1 }), parseStatusCounts({ FINISH: 2 })];
    const select = (pageIsCurrent: boolean, pageCounts = page) =>
      selectStatusCounts({ pageIsCurrent, pageCounts, stateCounts: state });
    expect([select(true), select(false), select(true, null)]).toEqual([page, state, state]);
  });

  it.each([
    [' on course ', 'IN_RACE'],
    ['disqualified', 'DSQ'],
    ['asleep', 'NOT_STARTED'],
    [7, 'NOT_STARTED'],
  ])('read %s as %s', (status, expected) => {
    expect(normalizeProgressStatus(status)).toBe(expected);
  });
});

it.each([
  ['=', '='],
  ['0', '='],
  ['+3', 3],
  ['-2', -2],
  ['4th', 4],
  ['-', null],
  ['', null],
  [NaN, null],
])('reads the position change %s as %s', (value, expected) => {
  expect(parsePositionChange(value)).toBe(expected);
});

it('takes the position change of the last completed lap that has one', () => {
  const laps = [
    { position_change: '+1' },
    null,
    { position_change: '-' },
    { lap_completed: false, position_change: '+5' },
  ];
  expect(positionChangeOfRow({ laps })).toBe(1);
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

  it('are told by the latest crossing', () => {
    const latest = (...checkpoints: object[]) =>
      findLatestCheckpointCrossing({ checkpoints })?.checkpoint_name;
    expect(
      latest(crossing('b', 9), crossing('a', '10'), crossing('none', null), crossing('negative', -1)),
    ).toBe('a');
    const [early, late] = [{ timestamp: '2024-05-01T10:00:00' }, { timestamp: '2024-05-01T10:00:01' }];
    expect(latest(crossing('late', 9, late), crossing('early', 9, early))).toBe('late');
    expect(latest(crossing('ranked', 9, { checkpoint_rank: 5 }), crossing('b', 9))).toBe('ranked');
    expect(latest(crossing('untimed', undefined))).toBeUndefined();
  });

  it('come from the backend, else from the rows on screen, never the same person twice', () => {
    const rows = [row('m', 'M'), row('x', 'both'), row('untimed', 'F', []), row('f', 'female')];
    const genderMapping = { value_for_male: 'both', value_for_female: 'both' };
    const known = { participantToken: 'm', raceTimeMillis: '' };
    const resolve = (leaders: object) => resolveGenderLeaders({ rows, genderMapping, ...leaders });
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
    expect(
      buildGenderLeader(rows, genderMapping, 'female', { excludeParticipantTokens: [' f '] }),
    ).toBeNull();
  });
});

it('refreshes the names and flags of checkpoints and keeps what did not change', () => {
  const rows = [
    { checkpointToken: 'a', checkpointName: 'Old', processPassings: true },
    { checkpointToken: 'b', checkpointName: 'B', processPassings: false },
  ];
  const checkpoints = [{ checkpoint_token: ' a ', name: 'New', process_passings: false }];
  const refreshed = refreshCheckpointRowsFromEvent(rows, checkpoints);
  expect(refreshed[0]).toEqual({ checkpointToken: 'a', checkpointName: 'New', processPassings: false });
  expect(refreshed[1]).toBe(rows[1]);
  expect(refreshCheckpointRowsFromEvent(refreshed, checkpoints)).toBe(refreshed);
  expect(refreshCheckpointRowsFromEvent(rows, [])).toBe(rows);

  const groups = [{ checkpointToken: 'a', checkpointName: 'New', processPassings: false, rows: refreshed }];
  expect(refreshCheckpointGroupsFromEvent(groups, checkpoints)).toBe(groups);
  expect(refreshCheckpointGroupsFromEvent([{ checkpointToken: 'a', rows: null }], checkpoints)).toEqual([
    { checkpointToken: 'a', checkpointName: 'New', processPassings: false, rows: [] },
  ]);
});
