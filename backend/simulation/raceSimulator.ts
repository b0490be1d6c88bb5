/*
 * Plays generated readings into an event at a multiple of real time. Starting a run opens the
 * chosen races, generates and sorts all their readings, and then starts a timer; each step
 * advances a simulated clock and saves the readings that have become due. The run ends through one
 * promise, which the caller of simulate awaits and which completion, cancelling or an error
 * settles. RaceSimulator keeps the active runs by event, so the other commands can find them.
 */
import {
  formatWallClock,
  instantOfWallClock,
  wallClockMillis,
} from '../../renderer/domain/formats/wallClock';
import type {
  RaceSimulationClock,
  RaceSimulationInput,
  SimulationStatus,
} from '../../renderer/domain/generated/records';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import type { StoredRace } from '../storage/records';
import { wallClockNow } from '../storage/wallClockNow';
import { addReading } from '../timing/newReadings';
import type { Timing } from '../timing/timing';
import { TimingDraft } from '../timing/timingDraft';
import { simulateReadings, type SimulatedReading } from './simulatedReadings';

/**
 * The real time between two steps. At speed 60 one step covers about 6 simulated seconds.
 */
const STEP_MS = 100;

/** Returns epoch milliseconds, because the page may be in another time zone. */
const epochOf = (wallClock: number) => instantOfWallClock(wallClock).getTime();

/** Adds generated readings to an event, faster than real time. All screens show the simulated races like real ones. */
class SimulationRun {
  readonly #store: EventStore;
  readonly #timing: Timing;
  readonly #speed: number;
  readonly #readings: SimulatedReading[];
  readonly #clocks: RaceSimulationClock[];
  readonly #start: number;
  /**
   * Both the number of readings played and the index of the next one, so it must grow by one for
   * each reading, in list order.
   */
  #produced = 0;
  /**
   * The simulated time, on the same wall clock scale as the readings.
   */
  #now: number;
  #steppedAt = performance.now();
  #isPaused = false;
  #end: (status: SimulationStatus) => void = () => undefined;
  #fail: (error: unknown) => void = () => undefined;
  readonly #timer: NodeJS.Timeout;
  /**
   * The executor runs immediately and assigns both callbacks, so their fields must be declared
   * above this one.
   */
  readonly ended = new Promise<SimulationStatus>((resolve, reject) => {
    this.#end = resolve;
    this.#fail = reject;
  });

  constructor(store: EventStore, timing: Timing, input: RaceSimulationInput) {
    this.#store = store;
    this.#timing = timing;
    // A run is never slower than real time, since a multiplier below 1 becomes 1.
    this.#speed = Math.max(1, input.speed_multiplier ?? 1);
    const settings = {
      participantLimit: input.participant_limit ?? 10,
      missingReadings: input.missing_readings_pct ?? 0,
    };
    // Opening the races saves them, so that the readings are generated from races that have a
    // start time.
    const plans = openRaces(store, timing, input.race_tokens ?? []).map((race) => ({
      race,
      readings: simulateReadings(store, race, settings),
    }));
    // Mixes the races into one sequence. The order is essential, because playing stops at the
    // first reading that is not yet due.
    this.#readings = plans.flatMap(({ readings }) => readings).sort((a, b) => a.at - b.at);
    this.#clocks = plans.map(({ race, readings }) => clockOf(race, readings));
    const starts = plans.map(({ race }) => wallClockMillis(race.start_timestamp) ?? Infinity);
    // The simulated clock begins at the earliest start, or at the first reading if someone crosses
    // before it. Infinity stands for a missing value and so never wins.
    this.#start = Math.min(...starts, this.#readings[0]?.at ?? Infinity);
    this.#now = this.#start;
    // Started last, so an error earlier in the constructor leaves no timer running.
    this.#timer = setInterval(() => this.#step(), STEP_MS);
  }

  statusNow(status: string): SimulationStatus {
    return {
      status,
      estimated_passings: this.#readings.length,
      progress_count: this.#produced,
      ...this.#timeline,
    };
  }

  pause(): SimulationStatus {
    if (this.#isPaused) return this.statusNow('ALREADY_PAUSED');
    // Plays everything due up to this moment before the clock stops.
    this.#step();
    this.#isPaused = true;
    return this.statusNow('PAUSED');
  }

  resume(): SimulationStatus {
    if (!this.#isPaused) return this.statusNow('NOT_PAUSED');
    this.#isPaused = false;
    // Without this the whole pause would count as elapsed time: 10 seconds at speed 100 would skip
    // about 17 simulated minutes.
    this.#steppedAt = performance.now();
    return this.statusNow('RESUMED');
  }

  finish(status: 'COMPLETED' | 'CANCELLED'): SimulationStatus {
    clearInterval(this.#timer);
    // A promise settles only once, so a second call can't change the result that the caller of
    // simulate gets.
    this.#end(this.statusNow(status));
    return this.statusNow(status);
  }

  get #timeline() {
    return {
      race_duration_ms: (this.#readings.at(-1)?.at ?? this.#start) - this.#start,
      race_clocks: this.#clocks,
      simulation_start_ms: epochOf(this.#start),
    };
  }

  #step() {
    if (this.#isPaused) return;
    const at = performance.now();
    // Uses the time that has really passed and not STEP_MS, so a delayed timer doesn't slow the
    // race down.
    this.#now += (at - this.#steppedAt) * this.#speed;
    this.#steppedAt = at;
    try {
      this.#playUntil(this.#now);
    } catch (error) {
      // Otherwise the timer would go on trying after the run has already failed.
      clearInterval(this.#timer);
      this.#fail(error);
      return;
    }
    // Also ends a run without any readings, at its first step.
    if (this.#produced === this.#readings.length) this.finish('COMPLETED');
  }

  #playUntil(time: number) {
    const draft = new TimingDraft(this.#store);
    const first = this.#produced;
    // All readings due in this step go into one draft and are saved together, however many there
    // are at high speed.
    for (let next = this.#readings[first]; next && next.at <= time; next = this.#readings[this.#produced]) {
      addReading(draft, next.reading);
      this.#produced += 1;
    }
    // Avoids an empty save, so clients get no message for a step in which nobody passed.
    if (this.#produced === first) return;
    this.#timing.save(draft, undefined, {
      progress_count: this.#produced,
      total_passings: this.#readings.length,
      ...this.#timeline,
    });
  }
}

/** A race without a start time gets the earliest start time of the other races, or the current time. */
function openRaces(store: EventStore, timing: Timing, tokens: readonly string[]): StoredRace[] {
  // Unknown tokens are skipped, and the request is refused only if none is left.
  const races = tokens.flatMap((token) => store.races.get(token) ?? []);
  if (races.length === 0) throw new Refusal('The race was not found.');
  const starts = races.map((race) => wallClockMillis(race.start_timestamp)).filter((start) => start !== null);
  const start_timestamp = starts.length > 0 ? formatWallClock(Math.min(...starts)) : wallClockNow();

  // Races that are already open with a start time are not saved again.
  const waiting = races.filter((race) => !race.process_passings || !race.start_timestamp);
  if (waiting.length > 0) {
    const draft = new TimingDraft(store);
    for (const race of waiting) {
      const open = {
        ...race,
        process_passings: true,
        start_timestamp: race.start_timestamp ?? start_timestamp,
      };
      draft.putRace(open);
    }
    const { races: opened } = timing.save(draft);
    for (const race of opened)
      timing.notifier.notifyRace(store, race, ['process_passings', 'start_timestamp']);
  }
  // The records read at the beginning don't have the new start time, so the saved ones are fetched
  // again, in the same order.
  return races.map((race) => store.races.get(race.race_token) as StoredRace);
}

/**
 * Without readings, the first and last passing both fall on the start of the race.
 */
function clockOf(race: StoredRace, readings: SimulatedReading[]): RaceSimulationClock {
  const { race_token, name: race_name, timing_format, start_timestamp, duration_limit_ms } = race;
  const start = wallClockMillis(start_timestamp) ?? 0;
  return {
    race_token,
    race_name,
    timing_format,
    start_timestamp,
    duration_limit_ms,
    race_start_ms: epochOf(start),
    first_passing_ms: epochOf(readings[0]?.at ?? start),
    last_passing_ms: epochOf(readings.at(-1)?.at ?? start),
  };
}

export class RaceSimulator {
  /**
   * Holds at most one run for each event. Runs of different events can be active at the same time.
   */
  readonly #runs = new Map<string, SimulationRun>();

  get isRunning(): boolean {
    return this.#runs.size > 0;
  }

  /** Resolves when the simulation is complete or cancelled. */
  async simulate(store: EventStore, timing: Timing, input: RaceSimulationInput): Promise<SimulationStatus> {
    if (this.#runs.has(store.token)) throw new Refusal('A simulation is already running.');
    const run = new SimulationRun(store, timing, input);
    // Nothing is awaited between the check above and this line, so two requests can't both start a
    // run for the same event.
    this.#runs.set(store.token, run);
    try {
      return await run.ended;
    } finally {
      // Runs after completion, cancelling and failure alike, so an error never blocks the next
      // simulation.
      this.#runs.delete(store.token);
    }
  }

  pause = (eventToken: string) => this.#runs.get(eventToken)?.pause() ?? { status: 'NOT_RUNNING' };
  resume = (eventToken: string) => this.#runs.get(eventToken)?.resume() ?? { status: 'NOT_RUNNING' };
  cancel = (eventToken: string) =>
    this.#runs.get(eventToken)?.finish('CANCELLED') ?? { status: 'NOT_RUNNING' };

  cancelAll(): void {
    // Finishing only settles the promise. The entries are removed later, when simulate continues,
    // so the map doesn't change during this loop.
    for (const run of this.#runs.values()) run.finish('CANCELLED');
  }
}
