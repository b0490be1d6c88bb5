/*
 * Works out what a race clock shows at one moment. `buildRaceClockDisplay` hands the race's start
 * time to `computeRaceClockState`, which has `readRaceClock` reduce start, limit and pauses to a
 * mode plus a duration. Digits, prefix, flashing and colour are then derived from that one
 * reading, so they cannot disagree. No state is kept between calls: the caller supplies `now` and
 * has to call again for the clock to advance. Pauses go through `normalizeRacePauses` first,
 * because the arithmetic expects epoch milliseconds in ascending order of start.
 */
import { parseTolerantDate } from '../formats/parseTolerantDate';
import type { Race } from '../generated/records';
import { RACE_TIMING_FORMAT } from './domainConstants';
import { raceStatusColor, type RaceStatusTheme } from './raceStatusColor';

export type RaceTimerMode =
  | 'NO_START'
  | 'PRE_RACE'
  | 'TT_REMAINING'
  | 'TT_PAUSED'
  | 'TT_OVERTIME'
  | 'TT_PAUSED_OVERTIME'
  | 'CLASSIC_UP';

export type RaceClockFlashMode = 'NONE' | 'PRE_START' | 'TT_LIMIT';

/** In epoch milliseconds. A pause without an end is still running. */
export interface NormalizedPause {
  startMs: number;
  endMs: number | null;
}

/** Times are wall-clock strings or epoch milliseconds. */
export interface PauseSource {
  start_ts?: string | number | null;
  end_ts?: string | number | null;
}

/**
 * `AS_LISTED` keeps the order of the source. `racedTime` stops at the first pause that has not
 * begun yet, so such a list must already be sorted by start.
 */
export type PauseOrder = 'BY_START' | 'AS_LISTED';

export interface ClockFace {
  timer: { hours: string; minutes: string; seconds: string };
  timerMode: RaceTimerMode;
  timerPrefix: '' | '+';
}

export interface RaceClockState extends ClockFace {
  flashMode: RaceClockFlashMode;
  /** Null if the race has no valid start time. */
  isRaceStarted: boolean | null;
  timerColor: string;
}

export interface RaceClockPresentation {
  timerState: RaceClockState;
  displayTime: string;
  showOvertimeBadge: boolean;
  isFlashing: boolean;
}

export interface RaceClockTheme extends RaceStatusTheme {
  palette: RaceStatusTheme['palette'] & { error: { main: string; dark?: string } };
}

type ClockedRace = Pick<Race, 'start_timestamp' | 'timing_format' | 'duration_limit_ms'>;

export interface RaceLimit {
  timing_format?: string | null;
  duration_limit_ms?: number | null;
}

interface RaceClockInputs {
  resolvedRace: ClockedRace | null | undefined;
  processingPassings: boolean;
  theme: RaceClockTheme;
  normalizedPauses?: readonly NormalizedPause[] | null;
  now: Date | number;
}

/** The clock flashes for this long before the start and before the time limit. */
const FLASH_MILLIS = 5000;
const OVERTIME_MODES: readonly RaceTimerMode[] = ['TT_OVERTIME', 'TT_PAUSED_OVERTIME'];

/**
 * Any falsy value counts as missing, including the number 0 and an empty string.
 */
export function parseClockTimestamp(value: unknown): Date | null {
  return value ? parseTolerantDate(value) : null;
}

export function normalizeRacePauses(
  pauses: readonly PauseSource[] | null | undefined,
  pauseOrder: PauseOrder = 'BY_START',
): NormalizedPause[] {
  if (!Array.isArray(pauses)) return [];
  // A pause without a readable start is dropped, since there is no moment to count from. A missing
  // or unreadable end becomes null, which `racedTime` takes as a pause that is still running.
  const normalized = (pauses as readonly PauseSource[]).flatMap((pause) => {
    const start = parseClockTimestamp(pause?.start_ts);
    return start
      ? [{ startMs: start.getTime(), endMs: parseClockTimestamp(pause.end_ts)?.getTime() ?? null }]
      : [];
  });
  // `flatMap` has built a new array, so sorting in place leaves the caller's list untouched.
  return pauseOrder === 'BY_START' ? normalized.sort((a, b) => a.startMs - b.startMs) : normalized;
}

export function computeRaceClockState({
  raceStartTimestamp,
  resolvedRace,
  processingPassings,
  theme,
  normalizedPauses,
  now,
}: RaceClockInputs & { raceStartTimestamp: unknown }): RaceClockState {
  const reading = readRaceClock(raceStartTimestamp, resolvedRace, normalizedPauses ?? [], Number(now));
  // Paused and overtime modes count as started. Only `PRE_RACE` gives false.
  const isRaceStarted = reading.timerMode === 'NO_START' ? null : reading.timerMode !== 'PRE_RACE';
  const { error } = theme.palette;
  // While passings are not processed, the reading is still calculated, but flashing is off and the
  // overtime colour gives way to the status colour.
  return {
    ...clockFaceOf(reading),
    flashMode: processingPassings ? flashModeOf(reading) : 'NONE',
    isRaceStarted,
    timerColor:
      processingPassings && OVERTIME_MODES.includes(reading.timerMode)
        ? (error.dark ?? error.main)
        : raceStatusColor(processingPassings, isRaceStarted, theme),
  };
}

interface ClockReading {
  timerMode: RaceTimerMode;
  /**
   * Counts down to the start or limit, or up from the start or limit, depending on `timerMode`.
   * The sign is shown only through `timerPrefix`.
   */
  millis: number;
}

/**
 * With a limit of 3,600,000 ms, a start 4,200,000 ms ago and one finished pause of 300,000 ms, the
 * raced time is 3,900,000 ms. The result is `TT_OVERTIME` with 300,000 ms, shown as "+00:05:00".
 */
export function readRaceClock(
  raceStartTimestamp: unknown,
  race: RaceLimit | null | undefined,
  pauses: readonly NormalizedPause[],
  now: number,
): ClockReading {
  const start = parseClockTimestamp(raceStartTimestamp)?.getTime();
  if (start === undefined) return { timerMode: 'NO_START', millis: 0 };
  // A start equal to `now` is no longer `PRE_RACE`, so the clock switches over at exactly zero.
  if (start > now) return { timerMode: 'PRE_RACE', millis: start - now };
  const limit = durationLimitOf(race);
  // Without a limit the clock shows plain time since the start, and pauses are not subtracted.
  if (limit === null) return { timerMode: 'CLASSIC_UP', millis: now - start };

  const { raced, isPaused } = racedTime(start, now, pauses);
  // Reaching the limit exactly already counts as overtime, with 0 ms.
  if (raced < limit) return { timerMode: isPaused ? 'TT_PAUSED' : 'TT_REMAINING', millis: limit - raced };
  return { timerMode: isPaused ? 'TT_PAUSED_OVERTIME' : 'TT_OVERTIME', millis: raced - limit };
}

export function clockFaceOf({ timerMode, millis }: ClockReading): ClockFace {
  return {
    timer: timerMode === 'NO_START' ? { hours: '--', minutes: '--', seconds: '--' } : clockFields(millis),
    timerMode,
    timerPrefix: OVERTIME_MODES.includes(timerMode) ? '+' : '',
  };
}

export function clockText({
  timerPrefix,
  timer,
}: {
  timerPrefix: string;
  timer: ClockFace['timer'];
}): string {
  return `${timerPrefix}${timer.hours}:${timer.minutes}:${timer.seconds}`;
}

/** Returns the time limit from which the clock of a time trial counts down. Returns null for all other races. */
export function durationLimitOf(race: RaceLimit | null | undefined): number | null {
  // Typed as unknown so that the `typeof` check below decides at run time, whatever the record
  // holds.
  const limit: unknown = race?.duration_limit_ms;
  const isLimited =
    race?.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL && typeof limit === 'number' && limit > 0;
  return isLimited ? limit : null;
}

/**
 * Expects `start` to be no later than `now`. For a start at 0, `now` at 600,000 and a pause from
 * 120,000 to 180,000, `raced` is 540,000.
 */
export function racedTime(start: number, now: number, pauses: readonly NormalizedPause[]) {
  let pausedMillis = 0;
  for (const { startMs, endMs } of pauses) {
    if (!Number.isFinite(startMs)) continue;
    // The part of a pause before the start must not reduce the raced time.
    const pauseStart = Math.max(startMs, start);
    if (pauseStart >= now) break;
    // A running pause freezes the raced time at the moment it began, so later entries no longer
    // matter.
    if (endMs === null) return { raced: Math.max(0, pauseStart - start - pausedMillis), isPaused: true };
    // The difference is negative for a pause that ended before the start, and the outer `Math.max`
    // turns that into 0.
    pausedMillis += Math.max(0, Math.min(endMs, now) - pauseStart);
  }
  return { raced: Math.max(0, now - start - pausedMillis), isPaused: false };
}

function flashModeOf({ timerMode, millis }: ClockReading): RaceClockFlashMode {
  // Exactly 5000 ms still flashes, 0 does not. A paused countdown never flashes, because only
  // `PRE_RACE` and `TT_REMAINING` are matched below.
  if (millis <= 0 || millis > FLASH_MILLIS) return 'NONE';
  if (timerMode === 'PRE_RACE') return 'PRE_START';
  return timerMode === 'TT_REMAINING' ? 'TT_LIMIT' : 'NONE';
}

export function clockFields(millis: number): ClockFace['timer'] {
  // Rounds down, so 3,725,900 ms becomes 3725 seconds and then 01:02:05. Negative or non-finite
  // input shows as zero. Hours do not wrap into days and may take more than two digits.
  const seconds = Number.isFinite(millis) ? Math.max(0, Math.floor(millis / 1000)) : 0;
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return {
    hours: twoDigits(Math.floor(seconds / 3600)),
    minutes: twoDigits(Math.floor((seconds % 3600) / 60)),
    seconds: twoDigits(seconds % 60),
  };
}

export function buildRaceClockDisplay({
  showSimulationClock,
  raceClockOverride,
  formattedSimulationClock,
  ...inputs
}: RaceClockInputs & {
  showSimulationClock: boolean;
  /** The simulated time of this race. `formattedSimulationClock` is the simulated time for all races. */
  raceClockOverride: { formatted: string } | null;
  formattedSimulationClock: string;
}): RaceClockPresentation {
  const { resolvedRace, processingPassings } = inputs;
  const timerState = computeRaceClockState({
    ...inputs,
    raceStartTimestamp: resolvedRace?.start_timestamp || null,
  });
  const { timerMode, flashMode } = timerState;
  const runningTime = clockText(timerState);
  const simulatedTime = raceClockOverride?.formatted ?? formattedSimulationClock;
  // The simulated time replaces only the text and hides the badge. `timerState` and `isFlashing`
  // still follow the real clock.
  return {
    timerState,
    displayTime: showSimulationClock ? simulatedTime : processingPassings ? runningTime : '--:--:--',
    showOvertimeBadge: !showSimulationClock && processingPassings && OVERTIME_MODES.includes(timerMode),
    isFlashing: flashMode !== 'NONE',
  };
}

/**
 * The `Record` type makes the compiler demand a label whenever a mode is added.
 */
const MODE_LABELS: Readonly<Record<RaceTimerMode, string>> = {
  NO_START: 'Start time is not set',
  PRE_RACE: 'Starts in',
  TT_REMAINING: 'Time remaining',
  TT_PAUSED: 'Time remaining',
  TT_OVERTIME: 'Time finished',
  TT_PAUSED_OVERTIME: 'Time finished',
  CLASSIC_UP: 'Time elapsed',
};

interface RaceClockLabelInputs {
  showSimulationClock: boolean;
  processingPassings: boolean;
  timerMode: RaceTimerMode;
}

export function raceClockLabel({
  t,
  showSimulationClock,
  processingPassings,
  timerMode,
  raceSimulationEnded,
}: RaceClockLabelInputs & { t: (text: string) => string; raceSimulationEnded: boolean }): string | undefined {
  // Simulation takes precedence over a closed race, the same order as in `buildRaceClockDisplay`.
  if (showSimulationClock) return t(raceSimulationEnded ? 'Simulation ended' : 'Simulation time');
  if (!processingPassings) return t('RACE CLOSED');
  const label = MODE_LABELS[timerMode];
  return label && t(label);
}

export function shouldShowRaceClockLabel(inputs: RaceClockLabelInputs): boolean {
  return (
    inputs.showSimulationClock || !inputs.processingPassings || Object.hasOwn(MODE_LABELS, inputs.timerMode)
  );
}
