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

/** A pause of the race in epoch milliseconds; one without end still runs. */
export interface NormalizedPause {
  startMs: number;
  endMs: number | null;
}

export interface RaceClockState {
  timer: { hours: string; minutes: string; seconds: string };
  timerMode: RaceTimerMode;
  timerPrefix: '' | '+';
  flashMode: RaceClockFlashMode;
  /** Null without a readable start. */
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

interface RaceClockInputs {
  resolvedRace: ClockedRace | null | undefined;
  processingPassings: boolean;
  theme: RaceClockTheme;
  normalizedPauses?: readonly NormalizedPause[] | null;
  now: Date | number;
}

/** The clock flashes during the last seconds before the start and before the time limit. */
const FLASH_MILLIS = 5000;
const OVERTIME_MODES: readonly RaceTimerMode[] = ['TT_OVERTIME', 'TT_PAUSED_OVERTIME'];

export function parseClockTimestamp(value: unknown): Date | null {
  return value ? parseTolerantDate(value) : null;
}

export function normalizeRacePauses(pauses: Race['pauses']): NormalizedPause[] {
  if (!Array.isArray(pauses)) return [];
  const normalized = pauses.flatMap((pause) => {
    const start = parseClockTimestamp(pause?.start_ts);
    return start
      ? [{ startMs: start.getTime(), endMs: parseClockTimestamp(pause.end_ts)?.getTime() ?? null }]
      : [];
  });
  return normalized.sort((a, b) => a.startMs - b.startMs);
}

export function computeRaceClockState({
  raceStartTimestamp,
  resolvedRace,
  processingPassings,
  theme,
  normalizedPauses,
  now,
}: RaceClockInputs & { raceStartTimestamp: unknown }): RaceClockState {
  const start = parseClockTimestamp(raceStartTimestamp)?.getTime();
  if (start === undefined) {
    return {
      timer: { hours: '--', minutes: '--', seconds: '--' },
      timerMode: 'NO_START',
      timerPrefix: '',
      flashMode: 'NONE',
      isRaceStarted: null,
      timerColor: raceStatusColor(processingPassings, null, theme),
    };
  }

  const limit = durationLimitOf(resolvedRace);
  const clock =
    limit === null
      ? readClassicalClock(start, Number(now))
      : readTimeTrialClock(start, Number(now), limit, normalizedPauses ?? []);
  const isRaceStarted = clock.timerMode !== 'PRE_RACE';
  const isOvertime = OVERTIME_MODES.includes(clock.timerMode);
  const { error } = theme.palette;
  return {
    timer: clockFields(clock.millis),
    timerMode: clock.timerMode,
    timerPrefix: isOvertime ? '+' : '',
    flashMode: processingPassings ? flashModeOf(clock) : 'NONE',
    isRaceStarted,
    timerColor:
      processingPassings && isOvertime
        ? (error.dark ?? error.main)
        : raceStatusColor(processingPassings, isRaceStarted, theme),
  };
}

interface ClockReading {
  timerMode: RaceTimerMode;
  millis: number;
}

/** Only a time trial with a limit counts down. */
function durationLimitOf(race: ClockedRace | null | undefined): number | null {
  const limit: unknown = race?.duration_limit_ms;
  const isLimited =
    race?.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL && typeof limit === 'number' && limit > 0;
  return isLimited ? limit : null;
}

function readClassicalClock(start: number, now: number): ClockReading {
  return { timerMode: now >= start ? 'CLASSIC_UP' : 'PRE_RACE', millis: Math.abs(now - start) };
}

function readTimeTrialClock(
  start: number,
  now: number,
  limit: number,
  pauses: readonly NormalizedPause[],
): ClockReading {
  if (start > now) return { timerMode: 'PRE_RACE', millis: start - now };

  let pausedMillis = 0;
  let frozenAt: number | null = null;
  for (const { startMs, endMs } of pauses) {
    const pauseStart = Math.max(startMs, start);
    if (!Number.isFinite(startMs) || pauseStart >= now) continue;
    if (endMs === null) {
      frozenAt = pauseStart;
      break;
    }
    pausedMillis += Math.max(0, Math.min(endMs, now) - pauseStart);
  }

  const isPaused = frozenAt !== null;
  const raced = Math.max(0, (frozenAt ?? now) - start - pausedMillis);
  if (raced < limit) return { timerMode: isPaused ? 'TT_PAUSED' : 'TT_REMAINING', millis: limit - raced };
  return { timerMode: isPaused ? 'TT_PAUSED_OVERTIME' : 'TT_OVERTIME', millis: raced - limit };
}

function flashModeOf({ timerMode, millis }: ClockReading): RaceClockFlashMode {
  if (millis <= 0 || millis > FLASH_MILLIS) return 'NONE';
  if (timerMode === 'PRE_RACE') return 'PRE_START';
  return timerMode === 'TT_REMAINING' ? 'TT_LIMIT' : 'NONE';
}

function clockFields(millis: number): RaceClockState['timer'] {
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
  /** The simulator's clock of this race, and its clock over all races. */
  raceClockOverride: { formatted: string } | null;
  formattedSimulationClock: string;
}): RaceClockPresentation {
  const { resolvedRace, processingPassings } = inputs;
  const timerState = computeRaceClockState({
    ...inputs,
    raceStartTimestamp: resolvedRace?.start_timestamp || null,
  });
  const { timer, timerPrefix, timerMode, flashMode } = timerState;
  const runningTime = `${timerPrefix}${timer.hours}:${timer.minutes}:${timer.seconds}`;
  const simulatedTime = raceClockOverride?.formatted ?? formattedSimulationClock;
  return {
    timerState,
    displayTime: showSimulationClock ? simulatedTime : processingPassings ? runningTime : '--:--:--',
    showOvertimeBadge: !showSimulationClock && processingPassings && OVERTIME_MODES.includes(timerMode),
    isFlashing: flashMode !== 'NONE',
  };
}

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
