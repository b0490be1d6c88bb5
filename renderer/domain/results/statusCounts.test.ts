/*
 * Checks how status counts are parsed, completed from participant rows, chosen between two sources
 * and normalised from loose spellings.
 */
import { describe, expect, it } from 'vitest';
import {
  buildRaceProgressSummary,
  normalizeProgressStatus,
  parseStatusCounts,
  selectStatusCounts,
} from './statusCounts';

describe('status counts', () => {
  it('calculates missing counts from the rows', () => {
    expect(parseStatusCounts({ FINISH: '12' })).toMatchObject({ FINISH: 12, DNS: 0, total: 12 });
    // A total alone, an array and null hold no count for any status, so each gives null.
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
    // The count of 7 that was passed in beats the one finished row. The empty row counts as not
    // started, so the total is 1 + 1 + 7 = 9.
    expect(buildRaceProgressSummary(rows, { FINISH: 7 })).toEqual({
      stageCounts: { NOT_STARTED: 1, IN_RACE: 1, FINISH: 7 },
      totalEligible: 9,
      excludedCounts: { DNS: 0, DNF: 1, DSQ: 0, DNQ: 0 },
      excludedTotal: 1,
      completedCount: 7,
    });
    // Parsing fills the missing statuses with 0, which makes the counts complete, so the rows are
    // ignored.
    expect(buildRaceProgressSummary(rows, parseStatusCounts({ IN_RACE: 2 })).totalEligible).toBe(2);
  });

  it('uses the counts of the results page unless the live counts are newer', () => {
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
  ])('counts participants with the status %s as %s', (status, expected) => {
    expect(normalizeProgressStatus(status)).toBe(expected);
  });
});
