/*
 * Checks which data the event dashboard session accepts when snapshots arrive late, twice, out of
 * order or from another source. Most checks read the total of passings, which equals the revision
 * of the snapshot in use. Full reads are left pending in a list, and the test answers them when it
 * wants to. Fake timers make the delays between repeated reads exact.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { CheckpointProgressRow } from '../../domain/results/checkpointProgress';
import { buildRaceProgressSummary } from '../../domain/results/statusCounts';
import {
  buildEventRaceProgressRows,
  buildEventSplitCheckpointGroups,
  eventSummaryOf,
} from './eventDashboardModel';
import { EventDashboardSession } from './EventDashboardSession';
import type { ParticipantProgressSnapshot } from './snapshots';

let session: EventDashboardSession;
/** The full reads that the session has requested and that the test has not answered yet. */
let rereads: ((answer: unknown) => void)[];

const reread = () =>
  new Promise<void>((resolve) => {
    // The read begins when it is requested, not when it is answered. The session relies on this
    // moment to tell whether an answer is outdated.
    const ingest = session.beginRead();
    // The promise resolves only after the answer has been ingested, because the session then
    // checks at once whether the read has settled the question.
    rereads.push((answer) => resolve(ingest(answer)));
  });

beforeEach(() => {
  vi.useFakeTimers();
  rereads = [];
  session = new EventDashboardSession('E', true);
  session.attach(0, reread);
});
afterEach(() => vi.useRealTimers());

/** Each snapshot has as many passings as its revision number, so the total shows which snapshot was accepted. */
const from = (source_id: string, revision: number, ready = true) => ({
  event_summary_snapshot: {
    protocol: 1,
    view: 'RAW',
    event_token: 'E',
    source_id,
    revision,
    ready,
    rows: [{ count: revision }],
  },
});
const total = () => eventSummaryOf(session.getSnapshot())?.totalPassings;
/**
 * The comma expression ingests first and then returns the new total.
 */
const totalAfter = (state: ReturnType<typeof from>) => (session.ingestLiveState(state), total());

async function answerReread(answer: unknown): Promise<void> {
  rereads.shift()!(answer);
  // Advancing by 0 ms lets the waiting promise callbacks run, so the session has handled the
  // answer before the test continues.
  await vi.advanceTimersByTimeAsync(0);
}

// Revision 1 is not ready, so there is no total yet. Revision 6 is older than 7. Revision 8 first
// arrives unready and leaves 7 in place, then replaces it once the same revision is ready.
it('shows the newest snapshot that is ready', () => {
  const states = [from('A', 1, false), from('A', 7), from('A', 6), from('A', 8, false), from('A', 8)];
  expect(states.map(totalAfter)).toEqual([undefined, 7, 7, 7, 8]);
});

// B is unknown at first, so its snapshot only triggers a full read. Whichever source that read
// returns wins, and the loser stays rejected even with revision 99. No further read follows within
// a minute.
it.each([
  ['B', 2],
  ['A', 20],
])('uses source %s once a full read has confirmed it', async (winner, expected) => {
  totalAfter(from('A', 10));
  expect(totalAfter(from('B', 1))).toBe(10);
  await answerReread(from(winner, expected));
  expect(totalAfter(from(winner === 'A' ? 'B' : 'A', 99))).toBe(expected);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(rereads).toEqual([]);
});

it('ignores a full read that started before a newer source was known', async () => {
  totalAfter(from('A', 10));
  // Both reads start while A is current. The second one switches to B, so the first cannot tell
  // whether C is newer than B, and its answer leads to another full read.
  const [first, second] = [session.beginRead(), session.beginRead()];
  second(from('B', 2));
  first(from('C', 3));
  expect([total(), rereads.length]).toEqual([2, 1]);
  await answerReread(from('B', 2));

  // This read starts before D is seen. Its answer names B and so cannot rule out D, which is why
  // even the higher revision 5 is not used.
  const overtaken = session.beginRead();
  totalAfter(from('D', 1));
  overtaken(from('B', 5));
  expect(total()).toBe(2);
});

it('repeats the full read with increasing delays until the source is known', async () => {
  totalAfter(from('A', 10));
  totalAfter(from('B', 1));
  // The last delay repeats, so after 15 s the reads continue every 30 s. Checking 1 ms before the
  // end proves that no read comes early.
  for (const seconds of [1, 2, 4, 8, 15, 30, 30]) {
    await answerReread('no JSON');
    await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
    expect(rereads).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
  }
});

// The reset at revision 12 makes 12 the floor. A compact state must be above the floor, so it is
// rejected along with its race state. A full read may equal the floor, and live states count again
// from 13.
it('ignores snapshots that may be from before a reset', () => {
  totalAfter(from('A', 12));
  session.attach(1, reread);
  session.ingestCompactState({ ...from('A', 12), states: [{ race_token: 'R' }] });
  expect([total(), session.getSnapshot().raceStates.size]).toEqual([undefined, 0]);
  session.beginRead()(from('A', 12));
  expect([total(), totalAfter(from('A', 13))]).toEqual([12, 13]);
});

// Without snapshots the session counts for itself: 5 from the read plus one passing, since the
// second has the same token, gives 6. The overtaken read with 5 would lose that passing and is
// ignored. A read with no live passings in between is believed, even if it lowers the total to 3.
it('counts each live passing once if there are no snapshots', () => {
  session = new EventDashboardSession('E', false);
  const answer = (totalPassings: number) => ({ ...from('A', 99), event_summary: { totalPassings } });
  session.beginRead()(answer(5));
  const overtaken = session.beginRead();
  session.ingestLiveDashboardPassings([{ passing_token: '1' }, { passing_token: '1' }]);
  overtaken(answer(5));
  expect(total()).toBe(6);
  session.beginRead()(answer(3));
  expect(total()).toBe(3);
});

it('ignores race progress that is outdated or whose counts do not add up', () => {
  const row = (FINISH: number) => ({ race_token: 'R', ...buildRaceProgressSummary([], { FINISH }) });
  const finishedAfter = (more: Partial<ParticipantProgressSnapshot>) => {
    const snapshot = {
      protocol: 1,
      coverage: 'EVENT_PARTICIPANTS',
      event_token: 'E',
      source_id: 'A',
      ready: true,
    };
    const version = { revision: 6, reset_generation: 2, read_started_at_ms: 0, read_completed_at_ms: 0 };
    session.ingestCompactState({ participant_progress_snapshot: { ...snapshot, ...version, ...more } });
    return buildEventRaceProgressRows([{ race_token: 'R' }], session.getSnapshot())[0]!.completedCount;
  };
  // The first snapshot sets the count to 1. An older reset generation, a duplicate race and a
  // total that does not match the counts are each rejected. An unready snapshot keeps the old rows
  // unless its reset generation is newer, which clears them to 0.
  const snapshots = [
    { revision: 5, rows: [row(1)] },
    { reset_generation: 1, rows: [row(2)] },
    { rows: [row(2), row(2)] },
    { rows: [{ ...row(2), totalEligible: 3 }] },
    { ready: false, rows: null },
    { ready: false, rows: null, reset_generation: 3 },
  ];
  expect(snapshots.map(finishedAfter)).toEqual([1, 1, 1, 1, 1, 0]);
});

// For race R, version 5 wins: version 6 is marked dirty and version 4 is older. Race S has only
// the counts from the full read. The unused checkpoint is still listed, with no rows.
it('lists every checkpoint with the newest complete counts of each race', () => {
  const rows = (crossedCount: number, raceToken?: string) => [
    { checkpointToken: 'C', crossedCount, raceToken } as CheckpointProgressRow,
  ];
  session.beginRead()({ split_checkpoint_groups: [{ rows: [...rows(1, 'R'), ...rows(2, 'S')] }] });
  session.ingestLiveState({ race_token: 'R', read_model_version: 5, checkpoint_progress_rows: rows(5) });
  session.ingestLiveState({
    race_token: 'R',
    read_model_version: 6,
    dirty: true,
    checkpoint_progress_rows: rows(6),
  });
  session.ingestCompactState({
    states: [{ race_token: 'R', read_model_version: 4, checkpoint_progress_rows: rows(4) }],
  });

  const checkpoints = [
    { checkpoint_token: 'U', name: 'Unused' },
    { checkpoint_token: 'C', name: 'Gate', process_passings: true },
  ];
  expect(
    buildEventSplitCheckpointGroups(
      [{ race_token: 'R' }, { race_token: 'S' }],
      checkpoints,
      session.getSnapshot(),
    ),
  ).toMatchObject([
    { checkpointName: 'Unused', processPassings: false, rows: [] },
    { checkpointName: 'Gate', processPassings: true, rows: [{ crossedCount: 5 }, { crossedCount: 2 }] },
  ]);
});
