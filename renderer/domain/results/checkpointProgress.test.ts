/*
 * Checks checkpoint progress in two ways. The first suites build rows from small races, with
 * shared runners and passings made by helpers, and compare counts, entries and crossing times. The
 * later tables call the matching and formatting functions directly. Texts are expected in English,
 * because the translation function used here only fills in placeholders.
 */
import { describe, expect, it } from 'vitest';
import type { Participant, Passing, Race } from '../generated/records';
import {
  formatCrossingCount,
  formatCrossingTimeAgo,
  formatCrossingWindow,
  formatRaceSplitLabel,
  formatSplitLabel,
  passingMatchesCheckpointLap,
} from './checkpointProgress';
import { buildCheckpointProgressRows } from './checkpointProgressRows';

const t = (text: string, parameters: Record<string, string | number> = {}) =>
  text.replace(/{{(\w+)}}/g, (_, name: string) => String(parameters[name]));

/**
 * `minute` is a minute after 09:00. Fields in `more` are spread last, so they can replace the
 * defaults, such as the valid status.
 */
function passing(
  participant_token: string,
  checkpoint_token: string,
  minute: number,
  more: Partial<Passing> = {},
) {
  const timestamp = `2024-05-01T09:${String(minute).padStart(2, '0')}:00.000`;
  return { participant_token, checkpoint_token, timestamp, status: 'VALID', ...more };
}

/**
 * The race is spread last, so a test can replace the classical format. The name "Gate" exists only
 * in the event's checkpoints, so rows that show it must have looked it up there by token.
 */
function rowsOf(race: Race, participants: Participant[], passings: Passing[]) {
  const eventCheckpoints = [{ checkpoint_token: 'gate', name: 'Gate', process_passings: true }];
  const entry = { race_token: 'r', name: '10K', timing_format: 'CLASSICAL', ...race };
  return buildCheckpointProgressRows({
    race: entry,
    participants,
    passings,
    eventCheckpoints,
  });
}

/**
 * Only the first two count. The third is out of the race, which is why the tests below expect
 * totals for two participants. That status is written as plain words in `participant_status`, not
 * as a code in `status`.
 */
const RUNNERS: Participant[] = [
  { participant_token: 'a', name: 'Ada', lastname: 'Byron', bib: '7' },
  { participant_token: 'b', status: 'IN_RACE', bib: ' 8 ' },
  { participant_token: 'out', participant_status: 'did not finish' },
];

describe('checkpoint progress of a classical race', () => {
  it('expects one crossing per participant at each checkpoint', () => {
    // None of these checkpoints has a type, so the expected START, INTERMEDIATE and FINISH follow
    // from their positions.
    const checkpoints = [
      { checkpoint_token: 'start' },
      { checkpoint_token: 'gate', lap_id: 1 },
      { checkpoint_token: 'gate', lap_id: 2 },
    ];
    // Lap 1 at the gate gets two passings of Ada: her own at 09:30 and the one credited from
    // elsewhere at 09:20. The invalidated passing at 09:40 and the one at 09:10 by the runner who
    // is out must change neither the counts nor the first and last crossing.
    const passings = [
      passing('a', 'gate', 50, { lap_id: 2 }),
      passing('a', 'gate', 30, { lap_id: 1 }),
      passing('a', 'elsewhere', 20, { credited_checkpoint_token: 'gate', credited_lap_id: 1 }),
      passing('b', 'gate', 40, { status: 'INVALIDATED_BY_USER', lap_id: 1 }),
      passing('out', 'gate', 10, { lap_id: 1 }),
    ];
    const rows = rowsOf({ checkpoints }, RUNNERS, passings);
    expect(rows.map((row) => [row.splitType, row.crossedCount, row.notCrossedCount])).toEqual([
      ['START', 0, 2],
      ['INTERMEDIATE', 1, 1],
      ['FINISH', 1, 1],
    ]);
    expect(rows[1]).toMatchObject({
      id: 'r:gate:1:1',
      checkpointName: 'Gate',
      processPassings: true,
      firstCrossingTimestamp: '2024-05-01T09:20:00.000',
      lastCrossingTimestamp: '2024-05-01T09:30:00.000',
    });
    // Ada's two passings still count as one crossing of this lap. The second runner has no name,
    // so the trimmed bib takes its place.
    expect(
      rows[1]!.entries!.map((entry) => [entry.participantName, entry.crossingCount, entry.status]),
    ).toEqual([
      ['Ada Byron', 1, 'CROSSED'],
      ['8', 0, 'NOT_CROSSED'],
    ]);
  });

  it('counts no crossings for participants whose status was reset to not started', () => {
    // The passing below is valid, but the status must outweigh it.
    const runner = { participant_token: 'a', status: 'NOT_STARTED' };
    const [row] = rowsOf(
      { checkpoints: [{ checkpoint_token: 'gate' }] },
      [runner],
      [passing('a', 'gate', 1)],
    );
    expect([row!.crossedCount, row!.notCrossedCount, row!.entries![0]!.status]).toEqual([
      0,
      1,
      'NOT_CROSSED',
    ]);
  });
});

describe('checkpoint progress of a time trial', () => {
  // Each checkpoint tests one rule: the text "yes" counts as a set flag, sector 0 is a real sector
  // although 0 is falsy, and a lower-case type is recognised.
  const checkpoints = [
    { checkpoint_token: 'gate', closes_lap: 'yes' as unknown as boolean },
    { checkpoint_token: 'sector', sector_seq: 0 },
    { checkpoint_token: 'finish', checkpoint_type: 'finish' },
  ];
  // Creates passings of one runner at the gate, one minute apart and without a lap.
  const laps = (count: number) => Array.from({ length: count }, (_, lap) => passing('a', 'gate', lap));

  it('expects one crossing per lap, and one more if the race has an initial section', () => {
    // With two runners and three laps, the gate expects 2 × (3 + 1) = 8 crossings, because the
    // initial section adds one per runner. The other checkpoints expect 2 × 3 = 6. Two crossings
    // at the gate leave 8 - 2 = 6 open.
    const race = { timing_format: 'TIME_TRIAL', checkpoints, target_laps: 3, initial_finish_crossing: true };
    const rows = rowsOf(race, RUNNERS, laps(2));
    expect(rows.map((row) => [row.splitType, row.expectedCount, row.notCrossedCount])).toEqual([
      ['LAP_GATE', 8, 6],
      ['SECTOR', 6, 6],
      ['FINISH', 6, 6],
    ]);
    expect(rows[0]!.entries![0]).toMatchObject({
      crossingCount: 2,
      expectedCrossingCount: 4,
      status: 'PARTIAL',
    });
    // Nine crossings exceed the expected eight, and the open count stops at 0 instead of becoming
    // -1. The empty object only requires that a second entry exists.
    expect(rowsOf(race, RUNNERS, laps(9))[0]).toMatchObject({
      notCrossedCount: 0,
      entries: [{ status: 'COMPLETE' }, {}],
    });
  });

  it('leaves the expected number of crossings empty if the number of laps is unknown', () => {
    // Neither the race nor a runner has `target_laps`, so there is no total to compare with and
    // two crossings give CROSSED, not PARTIAL.
    const [row] = rowsOf({ timing_format: 'TIME_TRIAL', checkpoints }, RUNNERS, laps(2));
    expect([row!.expectedCount, row!.notCrossedCount, row!.entries![0]!.status]).toEqual([
      null,
      null,
      'CROSSED',
    ]);
  });
});

// The second case matches through `lap_no` although `lap_id` differs, and the lap is given as
// text. The fifth matches through the credited checkpoint alone.
it.each([
  [{ checkpoint_token: 'x' }, 3, true],
  [{ checkpoint_token: 'x', lap_no: 3, lap_id: 1 }, '3', true],
  [{ checkpoint_token: 'x', lap_id: 1 }, 3, false],
  [{ checkpoint_token: 'x', lap_id: 1 }, null, true],
  [{ checkpoint_token: 'y', credited_checkpoint_token: 'x' }, null, true],
  [{ checkpoint_token: 'y' }, null, false],
])(
  'checks whether a passing belongs to a checkpoint on a given lap: passing %o, lap %s: %s',
  (fields, lapId, expected) => {
    expect(passingMatchesCheckpointLap(fields, { checkpointToken: ' x ', lapId })).toBe(expected);
  },
);

// Lap 0 is labelled as the start even if the split type says otherwise, and sector 0 keeps its
// number.
it.each([
  ['CLASSICAL', 'INTERMEDIATE', 0, null, 'Start'],
  ['CLASSICAL', 'INTERMEDIATE', 2, null, 'Intermediate 2'],
  ['CLASSICAL', 'INTERMEDIATE', null, null, 'Intermediate'],
  ['TIME_TRIAL', 'SECTOR', null, 0, 'Sector 0'],
  ['TIME_TRIAL', 'FINISH', null, null, 'Checkpoint'],
])(
  'labels a split by its type, lap and sector: %s, %s, lap %s, sector %s: "%s"',
  (timingFormat, splitType, lapId, sectorSeq, label) => {
    const row = { timingFormat, splitType, lapId, sectorSeq, raceName: '10K' };
    expect(formatSplitLabel(t, row)).toBe(label);
    expect(formatRaceSplitLabel(t, row)).toBe(`10K • ${label}`);
  },
);

// Remainders are dropped, not rounded: 3599 seconds are 59 minutes, and 3725 seconds are 1 hour, 2
// minutes and 5 seconds. A crossing in the future counts as 0 seconds ago.
it.each([
  [-5, '0s ago'],
  [59, '59s ago'],
  [3599, '59m ago'],
  [3725, '1h 2m ago'],
  [7200, '2h ago'],
])('describes how long ago a crossing was: %s seconds: "%s"', (seconds, text) => {
  const now = new Date(2024, 4, 1, 12);
  expect(formatCrossingTimeAgo(t, now.getTime() - seconds * 1000, now)).toBe(text);
});

it('formats crossing times and the number of crossings as short strings', () => {
  expect(formatCrossingTimeAgo(t, 'never', 0)).toBe('Not crossed yet');
  // Seconds are cut off, so 10:42:59 stays 10:42. A missing end leaves a single time without a
  // dash.
  expect(formatCrossingWindow('2024-05-01T09:05:00.000', '2024-05-01T10:42:59.000')).toBe('9:05-10:42');
  expect(formatCrossingWindow(null, '2024-05-01T00:07:00.000')).toBe('0:07');
  const counts = [
    [2, 4],
    [1, 1],
    [0, null],
  ] as const;
  const texts = counts.map(([crossingCount, expectedCrossingCount]) =>
    formatCrossingCount(t, { crossingCount, expectedCrossingCount }),
  );
  expect(texts).toEqual(['2/4', 'Crossed', 'Pending']);
});
