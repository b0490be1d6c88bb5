import type { TFunction } from 'i18next';
import type { RaceSimulationConfig, RaceSimulationState } from '../../data/simulation/RaceSimulation';
import { pageLocale } from '../../domain/formats/pageLocale';
import type { Race } from '../../domain/generated/records';
import { clamp } from '../../domain/rules/clamp';
import { RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';

export const SIMULATION_PARTICIPANT_LIMITS = [10, 25, 50, 100];
export const SIMULATION_SPEED_MULTIPLIERS = [5, 10, 20, 50];
export const MAX_MISSED_READS_PCT = 25;

/** The stored races are left out if races are already selected, for example by the welcome guide. */
export function restorableConfig(
  stored: Partial<RaceSimulationConfig>,
  current: RaceSimulationConfig,
): Partial<RaceSimulationConfig> {
  const {
    targetRaceTokens,
    participantLimit = NaN,
    speedMultiplier = NaN,
    missingReadingsPct = NaN,
  } = stored;
  return {
    ...(targetRaceTokens && current.targetRaceTokens.length === 0 && { targetRaceTokens }),
    ...(SIMULATION_PARTICIPANT_LIMITS.includes(participantLimit) && { participantLimit }),
    ...(SIMULATION_SPEED_MULTIPLIERS.includes(speedMultiplier) && { speedMultiplier }),
    ...(Number.isFinite(missingReadingsPct) && {
      missingReadingsPct: clamp(Math.round(missingReadingsPct), 0, MAX_MISSED_READS_PCT),
    }),
  };
}

/** Returns null if no race has a time limit. The clock then counts up. */
export function countdownLimitOf(races: readonly Race[]): number | null {
  const limits = races.map(
    (race) => (race.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL && race.duration_limit_ms) || 0,
  );
  return Math.max(0, ...limits) || null;
}

const PROGRESS_TEXTS: Partial<Record<string, string>> = {
  paused: 'Paused at {{count}} of {{total}} passings',
  completed: 'Processed {{count}} of {{total}} passings',
  cancelled: 'Cancelled at {{count}} of {{total}} passings',
};

type Run = Pick<
  RaceSimulationState,
  'status' | 'progress' | 'progressCount' | 'totalPassings' | 'raceDurationMs'
>;

export function describeProgress(
  { status, progress, progressCount, totalPassings, raceDurationMs }: Run,
  t: TFunction,
) {
  const minutes = Math.max(1, Math.round(raceDurationMs / 60_000));
  const span = raceDurationMs > 0 ? t('Race span: {{minutes}} min', { minutes }) : '';
  const heading = status === 'idle' ? t('Ready to simulate') : span;
  if (totalPassings <= 0) {
    const text =
      status === 'idle' ? t('Select races and press start') : t('Waiting for first simulated passing…');
    return { heading, text, percent: clamp(100 * progress, 0, 100) };
  }

  const done = Math.min(progressCount, totalPassings);
  const replace = {
    count: done.toLocaleString(pageLocale()),
    total: totalPassings.toLocaleString(pageLocale()),
  };
  const text = t(PROGRESS_TEXTS[status] ?? 'Enqueued {{count}} of {{total}} passings', { replace });
  return { heading, text, percent: (100 * done) / totalPassings };
}
