/*
 * Tests the models behind the laps control view: grid rows with their sectors, the leader's
 * progress and checkered flag, and the list, duration and blocking of pauses. The helpers build
 * partial records and cast them, so a case names just the fields that matter to it. No component
 * is rendered.
 */
import { describe, expect, it } from 'vitest';
import type { Race } from '../../domain/generated/records';
import type { TimeTrialResultRow } from '../../domain/results/timeTrialResults';
import type { RaceClockState } from '../../domain/rules/raceClock';
import { buildLapsControlRows } from './lapsControlRows';
import { lapsRaceState, leaderProgress, type TimeTrialProgress } from './lapsProgressModel';
import { listPauses, pauseDuration, pauseTime, startBlockingReason } from './racePauseModel';

/**
 * `fields` come last and so override the defaults. The token P matches `checkered_by` in the flag
 * below.
 */
const rider = (fields: object = {}) =>
  ({
    participant_token: 'P',
    participant_status: 'IN_RACE',
    laps: [],
    rankings: {},
    ...fields,
  }) as unknown as TimeTrialResultRow;
const build = (results: TimeTrialResultRow[]) => buildLapsControlRows({ results, winnerToken: null });

describe('laps control rows', () => {
  it('show the time of the last completed lap and the sectors of the current lap', () => {
    const sector = (sector_seq: number, checkpoint_name: string, sector_time_millis: number) => ({
      sector_seq,
      checkpoint_name,
      sector_time_millis,
    });
    // This lap is over, so its sectors must be ignored: the 50,000 of Bridge may not become the
    // best time, and sector 3 may not produce a column.
    const closed = {
      lap_no: 2,
      lap_completed: true,
      sectors: [sector(1, 'Bridge', 50_000), sector(3, 'Line', 9)],
    };
    // The sectors are out of order on purpose, as the definitions are expected in sequence order.
    const open = {
      lap_no: 3,
      gap_millis: -500,
      sectors: [sector(2, 'S2', 40_000), sector(1, 'Bridge', 61_200)],
    };
    const other = { lap_no: 1, gap_millis: 5, sectors: [sector(1, 'Bridge', 59_800)] };
    // A sector time that contains a pause is not comparable, so this 600 must not win as the best
    // time.
    const paused = { lap_no: 1, sectors: [{ ...sector(1, 'Bridge', 600), had_pause: true }] };
    const { rows, sectorDefinitions, bestSectorTimes } = build([
      rider({ laps: [open, closed], last_lap_time_millis: 90_000, fastest_lap_no: 2 }),
      rider({ laps: [other], tt_gap_laps: 2 }),
      rider({ laps: [paused] }),
    ]);
    // The first rider shows the time of completed lap 2 while lap 3 supplies the gap. The second
    // is 2 laps behind, which replaces the gap of 5 milliseconds.
    expect(rows).toMatchObject([
      { displayLapTimeMillis: 90_000, isFastestDisplayLap: true, lapGapMillis: -500, current_lap: 3 },
      { isFastestDisplayLap: false, lapGapMillis: null, lapGapLaps: 2 },
      {},
    ]);
    // S2 has no tooltip, because its checkpoint name would just repeat the label.
    expect(sectorDefinitions).toEqual([
      { field: 'sector_1', label: 'S1', tooltip: 'Bridge' },
      { field: 'sector_2', label: 'S2' },
    ]);
    // Bridge compares 61,200 with 59,800 and takes the lower one.
    expect(bestSectorTimes).toEqual({ sector_1: 59_800, sector_2: 40_000 });
  });
});

describe("leader's progress and checkered flag", () => {
  const flag = { checkered_by: 'P', checkered_at_ts: '2025-06-01T11:00:00.000', checkered_virtual_lap: 18 };
  // By default the results hold one rider with 5 completed laps, which is what the model falls
  // back on when the leader's laps are unknown.
  const stateOf = (
    race: Partial<Race>,
    progress: TimeTrialProgress | null,
    results = [rider({ completed_laps_count: 5 })],
  ) => lapsRaceState({ race: { race_token: 'R', ...race }, progress, results, isWinnerCleared: false });

  // 23 laps are capped at the target of 20. Without a target there is no percentage once laps
  // exist, but zero laps still give 0. In the last case, `leader_laps` is null, so the rider's 5
  // laps count: 5 of 20 is 25 percent.
  it.each([
    [{ target_laps: 20 }, 23, { text: '20 / 20', percent: 100 }],
    [{ duration_limit_ms: 1 }, 6, { text: '6', percent: null }],
    [{ duration_limit_ms: 1 }, 0, { text: '', percent: 0 }],
    [{ target_laps: 20 }, null, { text: '5 / 20', percent: 25 }],
  ])("shows the leader's progress (race: %o, laps of the leader: %s)", (race, leader_laps, shown) => {
    expect(leaderProgress(stateOf(race, { show_checkered: false, leader_laps }))).toEqual(shown);
  });

  it("uses the race record's checkered flag until the results page is loaded", () => {
    // Loaded progress overrules the race record, even when it says that there is no flag.
    expect(stateOf(flag, { show_checkered: false }).checkered).toBeNull();
    // Without progress the record's flag counts, and with no result rows the label falls back to
    // the participant token.
    expect(stateOf(flag, null, []).checkered).toMatchObject({ winnerLabel: 'P', lap: 18, canFinish: false });
    const winner = { bib: '7', participant_status: 'DSQ' };
    // A disqualified winner loses both token and label, although a bib is known, but the flag and
    // its lap remain.
    expect(stateOf(flag, { show_checkered: true, ...flag, winner }, []).checkered).toMatchObject({
      winnerToken: null,
      winnerLabel: '',
      lap: 18,
    });
    const timed = { ...flag, duration_limit_ms: 1 };
    expect(stateOf(timed, null).checkered?.canFinish).toBe(true);
    // Differs from the case above just in `cutoff_marks_finish`, which takes away the option to
    // finish the race by hand.
    expect(stateOf({ ...timed, cutoff_marks_finish: true }, null).checkered?.canFinish).toBe(false);
  });
});

describe('pauses of a laps race', () => {
  const at = (time: string) => `2025-06-01T${time}.000Z`;

  it('lists at most twenty pauses, beginning with the open pause', () => {
    // Adding 10 to the index keeps the minutes at two digits, from 10:10 to 10:34, so the
    // timestamps are valid.
    const ended = Array.from({ length: 25 }, (_, index) => ({
      start_ts: at(`10:${index + 10}:00`),
      end_ts: at('11:00:00'),
    }));
    const { shown, hiddenCount } = listPauses({
      pauses: [{ start_ts: at('08:00:00') }, { start_ts: at('09:00:00') }, ...ended],
    });
    // Of the two open pauses, the later one leads the list. After it come the ended pauses, newest
    // first.
    expect(shown.slice(0, 3).map((pause) => pauseTime(pause.start_ts))).toEqual([
      '09:00:00',
      '10:34:00',
      '10:33:00',
    ]);
    // There are 2 open and 25 ended pauses, 27 in all, so 20 are shown and 7 are counted as
    // hidden.
    expect([shown.length, hiddenCount]).toEqual([20, 7]);
  });

  // An ended pause uses its own end and an open one the current time. An end before the start
  // gives zero instead of a negative duration, and an unreadable start gives a dash.
  it.each([
    [at('10:15:00'), at('10:17:30'), '00:02:30'],
    [at('10:15:00'), null, '00:01:05'],
    [at('10:15:00'), at('10:14:00'), '00:00:00'],
    ['soon', null, '—'],
  ])('calculates the duration of a pause (start: %s, end: %s): %s', (start_ts, end_ts, text) => {
    // Month 5 is June. The current time is built in local time, so the timestamps must be read as
    // local clock time despite their Z, or the 65 seconds of the open pause would depend on the
    // machine's time zone.
    expect(pauseDuration({ start_ts, end_ts }, new Date(2025, 5, 1, 10, 16, 5).getTime())).toBe(text);
  });

  // The last case is both started and processing, so overtime alone is enough to block a pause.
  it.each([
    ['NO_START', null, true, 'NotStarted'],
    ['TT_REMAINING', true, false, 'NotProcessing'],
    ['TT_OVERTIME', true, true, 'Finished'],
  ])(
    'explains why no pause can start in the clock state %s',
    (timerMode, isRaceStarted, isProcessing, reason) => {
      const clock = { timerMode, isRaceStarted } as RaceClockState;
      expect(startBlockingReason(clock, isProcessing)).toBe(`racePauseWidget.startDisabled${reason}`);
    },
  );
});
