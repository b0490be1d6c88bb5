import { describe, expect, it } from 'vitest';
import type { Race } from '../generated/records';
import { buildRaceClockDisplay, normalizeRacePauses, raceClockLabel, type RaceClockTheme } from './raceClock';

const theme: RaceClockTheme = {
  palette: {
    raceStatusColors: {
      started: 'green',
      notStarted: 'orange',
      notProcessingPassings: 'red',
      default: 'grey',
    },
    error: { main: 'error', dark: 'dark error' },
  },
};

/** Returns the time at the given number of seconds after a start at 9:00. */
function at(seconds: number): Date {
  return new Date(2024, 4, 1, 9, 0, 0, seconds * 1000);
}

function text(seconds: number): string {
  const date = at(seconds);
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map((part) =>
    String(part).padStart(2, '0'),
  );
  return `2024-05-01T${time.join(':')}.000`;
}

function display(
  seconds: number,
  race: Race,
  more: { processingPassings?: boolean; simulated?: string } = {},
) {
  const { processingPassings = true, simulated } = more;
  return buildRaceClockDisplay({
    resolvedRace: { start_timestamp: text(0), ...race },
    processingPassings,
    theme,
    normalizedPauses: normalizeRacePauses(race.pauses),
    now: at(seconds),
    showSimulationClock: simulated !== undefined,
    raceClockOverride: null,
    formattedSimulationClock: simulated ?? '',
  });
}

const LIMITED: Race = { timing_format: 'TIME_TRIAL', duration_limit_ms: 600_000 };
const pause = (start: number, end?: number) => ({
  start_ts: text(start),
  end_ts: end === undefined ? null : text(end),
});

describe('race clock', () => {
  it.each<[string, number, Race, string, string, string]>([
    ['counts down to the start', -65, {}, 'PRE_RACE', '00:01:05', 'NONE'],
    ['flashes before the start', -4.999, {}, 'PRE_RACE', '00:00:04', 'PRE_START'],
    ['counts up from the start', 0, {}, 'CLASSIC_UP', '00:00:00', 'NONE'],
    ['shows more than a day', 360_000, {}, 'CLASSIC_UP', '100:00:00', 'NONE'],
    [
      'keeps running during the pauses of a classical race',
      100,
      { pauses: [pause(10, 50)] },
      'CLASSIC_UP',
      '00:01:40',
      'NONE',
    ],
    ['shows no time without a start time', 10, { start_timestamp: 'soon' }, 'NO_START', '--:--:--', 'NONE'],
    ['shows the whole limit at the start', 0, LIMITED, 'TT_REMAINING', '00:10:00', 'NONE'],
    ['flashes before the limit', 596, LIMITED, 'TT_REMAINING', '00:00:04', 'TT_LIMIT'],
    ['counts up after the limit', 600, LIMITED, 'TT_OVERTIME', '+00:00:00', 'NONE'],
    [
      'subtracts pauses',
      100,
      { ...LIMITED, pauses: [pause(-20, 10), pause(50, 70)] },
      'TT_REMAINING',
      '00:08:50',
      'NONE',
    ],
    ['stops during a pause', 100, { ...LIMITED, pauses: [pause(60)] }, 'TT_PAUSED', '00:09:00', 'NONE'],
    [
      'stops at the earlier of two open pauses',
      100,
      { ...LIMITED, pauses: [pause(80), pause(60)] },
      'TT_PAUSED',
      '00:09:00',
      'NONE',
    ],
    [
      'stops during a pause after the limit',
      900,
      { ...LIMITED, pauses: [pause(660)] },
      'TT_PAUSED_OVERTIME',
      '+00:01:00',
      'NONE',
    ],
    ['ignores future pauses', 100, { ...LIMITED, pauses: [pause(200)] }, 'TT_REMAINING', '00:08:20', 'NONE'],
  ])('%s', (_, seconds, race, mode, time, flash) => {
    const { displayTime, timerState } = display(seconds, race);
    expect([timerState.timerMode, displayTime, timerState.flashMode]).toEqual([mode, time, flash]);
  });

  it('uses a different colour for each state of the race', () => {
    const color = (seconds: number, race: Race, processingPassings = true) =>
      display(seconds, race, { processingPassings }).timerState.timerColor;
    expect([color(-1, {}), color(1, {}), color(1, { start_timestamp: null }), color(700, LIMITED)]).toEqual([
      'orange',
      'green',
      'grey',
      'dark error',
    ]);
    expect(color(700, LIMITED, false)).toBe('red');
  });

  it('shows no time for a closed race', () => {
    const closed = display(700, LIMITED, { processingPassings: false });
    expect(closed).toMatchObject({ displayTime: '--:--:--', showOvertimeBadge: false, isFlashing: false });
    expect(display(700, LIMITED, { simulated: '00:01:00' })).toMatchObject({
      displayTime: '00:01:00',
      showOvertimeBadge: false,
    });
  });
});

it.each([
  ['Simulation ended', true, true, true],
  ['Simulation time', true, false, false],
  ['RACE CLOSED', false, false, false],
  ['Time remaining', false, true, false],
])('labels the clock "%s"', (label, showSimulationClock, processingPassings, raceSimulationEnded) => {
  const state = {
    showSimulationClock,
    processingPassings,
    raceSimulationEnded,
    timerMode: 'TT_PAUSED' as const,
  };
  expect(raceClockLabel({ t: (key) => key, ...state })).toBe(label);
});
