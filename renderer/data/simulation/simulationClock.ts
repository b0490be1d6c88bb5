/*
 * Turns recorded race times into clocks that can be shown for any moment of a simulation.
 * `raceClockSnapshots` reduces the records to offsets and lengths relative to the simulation
 * start, and `getRaceClockDisplay` combines one of these snapshots with the elapsed time to give a
 * formatted value. `SimulatedTime` measures elapsed time separately, at a variable speed.
 */
import type { RaceSimulationClock } from '../../domain/generated/records';
import { clamp } from '../../domain/rules/clamp';
import { toFiniteNumberOrNull, trimToNull } from '../../domain/rules/recordValues';

export interface RaceClockSnapshot {
  raceToken: string;
  raceName: string | null;
  timingFormat: string;
  /** Set only for time trials. */
  durationLimitMs: number | null;
  startOffsetMs: number;
  /** From the start to the last simulated passing. */
  windowMs: number;
}

export interface RaceClockDisplay {
  ms: number;
  countdown: boolean;
  formatted: string;
  isActive: boolean;
}

/** HH:MM:SS. After the end of a countdown, counts up with a leading "+". */
export function formatSimulationClock(ms: number, countdown = false): string {
  // A countdown below zero is overtime: -5000 gives "+00:00:05". Without a countdown, the same
  // value is held at zero.
  const isOvertime = countdown && ms < 0;
  const magnitude = countdown ? Math.abs(ms) : Math.max(0, ms);
  const seconds = Number.isFinite(ms) ? Math.floor(magnitude / 1000) : 0;
  const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  return (isOvertime ? '+' : '') + parts.map((part) => String(part).padStart(2, '0')).join(':');
}

/** Returns null while the start is unknown, so that the previous clocks stay valid. */
export function raceClockSnapshots(
  clocks: readonly RaceSimulationClock[] | null | undefined,
  simulationStart: number | null | undefined,
): ReadonlyMap<string, RaceClockSnapshot> | null {
  const snapshots = new Map<string, RaceClockSnapshot>();
  if (!clocks?.length) return snapshots;
  const runStart = toFiniteNumberOrNull(simulationStart);
  if (runStart === null) return null;

  for (const clock of clocks) {
    const raceToken = trimToNull(clock.race_token);
    // The first passing stands in for a missing start. A race without a usable start or end is
    // skipped, since its window can't be calculated.
    const start = toFiniteNumberOrNull(clock.race_start_ms ?? clock.first_passing_ms);
    const end = toFiniteNumberOrNull(clock.last_passing_ms);
    if (raceToken === null || start === null || end === null) continue;
    const limit = toFiniteNumberOrNull(clock.duration_limit_ms);
    snapshots.set(raceToken, {
      raceToken,
      raceName: clock.race_name ?? null,
      timingFormat: (clock.timing_format ?? '').toUpperCase(),
      durationLimitMs: limit === null ? null : Math.max(0, limit),
      startOffsetMs: Math.max(0, start - runStart),
      windowMs: Math.max(0, end - start),
    });
  }
  return snapshots;
}

export function getRaceClockDisplay(race: RaceClockSnapshot, simulationElapsedMs: number): RaceClockDisplay {
  const elapsed = simulationElapsedMs - race.startOffsetMs;
  const limit = race.durationLimitMs ?? 0;
  // A time trial stays active until both its limit and its last passing are over, so late
  // finishers still run into overtime.
  const end = Math.max(race.windowMs, limit);
  const countdown = limit > 0;
  const ms = countdown ? limit - clamp(elapsed, 0, end) : clamp(elapsed, 0, race.windowMs);
  return { ms, countdown, formatted: formatSimulationClock(ms, countdown), isActive: elapsed < end };
}

export class SimulatedTime {
  #passed = 0;
  #since: number | null = null;
  #speed = 1;

  read(): number {
    return this.#since === null
      ? this.#passed
      : this.#passed + (performance.now() - this.#since) * this.#speed;
  }

  /**
   * Halting first banks the time passed at the old speed. Two seconds at speed 1 and then one
   * second at speed 5 read as 7000 ms, not 15,000.
   */
  run(speed: number): void {
    this.halt();
    this.#since = performance.now();
    this.#speed = speed;
  }

  halt(): void {
    // Must come before `#since` is cleared, or the current stretch would be lost.
    this.#passed = this.read();
    this.#since = null;
  }

  reset(): void {
    this.#passed = 0;
    this.#since = null;
  }
}
