/*
 * Keeps the state of one simulated race day and moves it along from three sources: the operator's
 * commands, the passings that arrive during a run, and animation frames. Commands send a mutation
 * and apply its answer through `#follow`, which drops answers that belong to an earlier run.
 * Changes that can affect the clock go through `#change`, which starts or halts `SimulatedTime`
 * and the frame loop; other changes are written directly. The start request stays open during the
 * run, and its answer ends the run.
 */
import type { ApolloClient } from '@apollo/client';
import { errorMessage } from '../../domain/formats/errorMessage';
import type { Passing, SimulationStatus } from '../../domain/generated/records';
import { ObservableStore } from '../../domain/stores/storeProtocol';
import {
  CancelRaceSimulationDocument,
  PauseRaceSimulationDocument,
  ResumeRaceSimulationDocument,
  SimulateRaceDocument,
} from '../generated/graphql';
import { credentialsVar } from '../reactiveVars';
import { isDesktopApp } from '../runMode';
import { raceClockSnapshots, SimulatedTime, type RaceClockSnapshot } from './simulationClock';

export interface RaceSimulationConfig {
  participantLimit: number;
  missingReadingsPct: number;
  speedMultiplier: number;
  targetRaceTokens: readonly string[];
}

/**
 * Only 'running' and 'paused' count as active: they block a new start and are the only ones that
 * can be cancelled.
 */
export type RaceSimulationStatus = 'idle' | 'running' | 'paused' | 'completed' | 'cancelled' | 'failed';
/**
 * Fields may be missing, and an empty answer is handled as an object without fields.
 */
export type RaceSimulationResult = Partial<SimulationStatus>;

export interface RaceSimulationState {
  isDialogOpen: boolean;
  status: RaceSimulationStatus;
  config: RaceSimulationConfig;
  /** From 0 to 1. */
  progress: number;
  progressCount: number;
  totalPassings: number;
  raceDurationMs: number;
  /** An error message or its translation key. */
  lastError: string | null;
  lastResult: RaceSimulationResult | null;
  /** Counts down if the race has a time limit, and continues below zero. */
  simulationClockMs: number;
  simulationElapsedMs: number;
  countdownLimitMs: number | null;
  raceClocks: ReadonlyMap<string, RaceClockSnapshot>;
}

export const RACE_SIMULATION_SELECT_RACE_ERROR = 'raceSimulation.errors.selectRace';

export const DEFAULT_RACE_SIMULATION_CONFIG: RaceSimulationConfig = {
  participantLimit: 10,
  missingReadingsPct: 0,
  speedMultiplier: 5,
  targetRaceTokens: [],
};

/**
 * The values that go back to the beginning with each run. The empty map is shared by all resets,
 * so replace it and never fill it.
 */
const NO_RUN = {
  progress: 0,
  progressCount: 0,
  totalPassings: 0,
  raceDurationMs: 0,
  simulationClockMs: 0,
  simulationElapsedMs: 0,
  raceClocks: new Map<string, RaceClockSnapshot>(),
};

const DEFAULT_RACE_SIMULATION_STATE: RaceSimulationState = {
  ...NO_RUN,
  isDialogOpen: false,
  status: 'idle',
  config: DEFAULT_RACE_SIMULATION_CONFIG,
  lastError: null,
  lastResult: null,
  countdownLimitMs: null,
};

/**
 * Both answers in `done` mean that the backend is paused, so the state also catches up if it was
 * paused before.
 */
const PAUSE = {
  from: 'running',
  to: 'paused',
  done: ['PAUSED', 'ALREADY_PAUSED'],
  notRunning: 'No active simulation to pause.',
  failed: 'Failed to pause simulation.',
} as const;

/**
 * NOT_PAUSED counts as success, because the simulation is then running as wanted.
 */
const RESUME = {
  from: 'paused',
  to: 'running',
  done: ['RESUMED', 'NOT_PAUSED'],
  notRunning: 'No active simulation to resume.',
  failed: 'Failed to resume simulation.',
} as const;

/** Simulates a race day as a rehearsal. The backend generates the passings, and this class runs the race clocks. */
export class RaceSimulation extends ObservableStore<RaceSimulationState> {
  /** Increases with each run, so that responses to earlier runs are ignored. */
  #run = 0;
  /**
   * The pending animation frame. It is cancelled before another is requested from `#change`, so
   * two loops never run side by side.
   */
  #frame = 0;
  /** Kept even if the operator opens another event. */
  #eventToken = '';
  #raceTokens: readonly string[] = [];
  readonly #time = new SimulatedTime();
  readonly isAvailable: boolean;

  /** If `client` is null, no simulation can be started. */
  constructor(readonly client: ApolloClient | null) {
    super('RaceSimulation', DEFAULT_RACE_SIMULATION_STATE);
    this.isAvailable = client !== null && isDesktopApp;
  }

  readonly openDialog = () => this.write({ isDialogOpen: true });

  /**
   * Clears what is shown but keeps the status, so closing the dialog does not end a run.
   */
  readonly closeDialog = () => {
    this.#time.reset();
    this.#change({ isDialogOpen: false, ...this.#noRun() });
  };

  readonly updateConfig = (patch: Partial<RaceSimulationConfig>) => {
    const { config, lastError } = this.getSnapshot();
    // Choosing a race clears only the error that asked for one. An empty selection or any other
    // error leaves the message in place.
    const isErrorResolved = patch.targetRaceTokens?.length && lastError === RACE_SIMULATION_SELECT_RACE_ERROR;
    this.#change({ config: { ...config, ...patch }, lastError: isErrorResolved ? null : lastError });
  };

  readonly setCountdownLimit = (limit: number | null | undefined) => {
    // Zero, negative, infinite and missing limits all mean no countdown: 60,000 stays 60,000, but
    // 0 becomes null.
    const countdownLimitMs = limit && Number.isFinite(limit) && limit > 0 ? limit : null;
    const { status, isDialogOpen } = this.getSnapshot();
    // The limit has to be stored first, because `#noRun` reads it to set the clock. In an open,
    // active run the elapsed time is kept, and the next frame counts down from the new limit.
    this.#change({ countdownLimitMs });
    if (status === 'idle' || !isDialogOpen) {
      this.#time.reset();
      this.write(this.#noRun());
    }
  };

  /**
   * Still describes the last started run after it has ended or been reset.
   */
  get lastRun() {
    return { event_token: this.#eventToken, race_tokens: this.#raceTokens };
  }

  /**
   * Also makes answers to the previous run outdated. The configuration and the countdown limit
   * stay.
   */
  readonly resetState = () => this.#begin('idle');

  readonly restoreDefaults = () => {
    this.#begin('idle');
    this.write({ config: DEFAULT_RACE_SIMULATION_CONFIG });
  };

  readonly startSimulation = async (): Promise<void> => {
    const { status, config } = this.getSnapshot();
    if (status === 'running' || status === 'paused') return;
    const event_token = credentialsVar().eventToken;
    // The first obstacle found is reported. If there is none, the last condition gives false and
    // the start goes ahead.
    const refusal = !this.isAvailable
      ? 'Race simulation is only available in the desktop app.'
      : !event_token
        ? 'Select an event before running the race simulation.'
        : config.targetRaceTokens.length === 0 && RACE_SIMULATION_SELECT_RACE_ERROR;
    if (refusal) return this.write({ lastError: refusal });

    // This has to come before `#follow`, which remembers the run number that is raised here.
    this.#begin('running');
    this.#eventToken = event_token;
    this.#raceTokens = config.targetRaceTokens;
    const input = {
      event_token,
      participant_limit: config.participantLimit,
      missing_readings_pct: config.missingReadingsPct,
      speed_multiplier: config.speedMultiplier,
      race_tokens: [...config.targetRaceTokens],
    };
    const request = this.client!.mutate({ mutation: SimulateRaceDocument, variables: { input } });
    await this.#follow(
      request.then(({ data }) => data?.simulateRace),
      {
        succeeded: (result) => {
          // Takes over the final counts first. The lines below then settle the status, and a
          // completed run shows full progress even if some passings were never counted. With an
          // estimate of zero or none, progress is 0.
          this.#applyResult(result);
          if (result.status === 'CANCELLED') return this.#change({ status: 'cancelled' });
          this.#change({ status: 'completed', progress: result.estimated_passings ? 1 : 0 });
        },
        failed: (error) => {
          const lastError = errorMessage(error) || 'Failed to start simulation.';
          this.#change({ status: 'failed', progress: 0, lastError });
        },
      },
    );
  };

  readonly pauseSimulation = () =>
    this.#command(PAUSE, async (variables) => {
      const { data } = await this.client!.mutate({ mutation: PauseRaceSimulationDocument, variables });
      return data?.pauseRaceSimulation;
    });

  readonly resumeSimulation = () =>
    this.#command(RESUME, async (variables) => {
      const { data } = await this.client!.mutate({ mutation: ResumeRaceSimulationDocument, variables });
      return data?.resumeRaceSimulation;
    });

  readonly cancelSimulation = async (): Promise<void> => {
    const { status } = this.getSnapshot();
    if (status !== 'running' && status !== 'paused') return;
    // Uses the event of the run and not the one open now, which may be another.
    const variables = { event_token: this.#eventToken };
    const request = this.client!.mutate({ mutation: CancelRaceSimulationDocument, variables });
    await this.#follow(
      request.then(({ data }) => data?.cancelRaceSimulation),
      {
        // Whatever status the backend answers, there is nothing left to cancel, so the run ends
        // here as well.
        succeeded: (result) => {
          this.#applyResult(result);
          this.#change({ status: 'cancelled' });
        },
        // The simulation continues, so the operator can try to cancel it again.
        failed: (error) => this.write({ lastError: errorMessage(error) || 'Failed to cancel simulation.' }),
      },
    );
  };

  /**
   * Counts and race clocks may come from different passings of a batch. If the first has only
   * counts and the second only clocks, both are used; if several have counts, the last one wins.
   */
  readonly followPassings = (passings: readonly Passing[]) => {
    const counted = passings.findLast(
      ({ progress_count, total_passings }) => progress_count != null && total_passings != null,
    );
    if (counted) this.applyProgressSnapshot(counted);
    const clocked = passings.findLast(({ race_clocks }) => race_clocks);
    if (clocked) this.updateRaceClockSnapshots(clocked);
  };

  applyProgressSnapshot({ progress_count, total_passings, race_duration_ms }: Passing): void {
    const totalPassings = total_passings ?? 0;
    // Without a positive total no share can be given, so the earlier progress stays.
    if (!this.getSnapshot().isDialogOpen || totalPassings <= 0) return;
    const progressCount = progress_count ?? 0;
    this.#change({
      totalPassings,
      progressCount,
      progress: shareOf(progressCount, totalPassings),
      ...(race_duration_ms != null && { raceDurationMs: Math.max(0, race_duration_ms) }),
    });
  }

  updateRaceClockSnapshots({
    race_clocks,
    simulation_start_ms,
  }: Pick<SimulationStatus, 'race_clocks' | 'simulation_start_ms'>): void {
    // If no clocks can be made from the input, those already shown are kept.
    const raceClocks = raceClockSnapshots(race_clocks, simulation_start_ms);
    if (raceClocks) this.write({ raceClocks });
  }

  #begin(status: 'idle' | 'running'): void {
    this.#run += 1;
    // The time is reset before `#change`, which may start it at once. In the other order, the
    // reset would hit a clock that is already running.
    this.#time.reset();
    this.#change({ status, lastError: null, lastResult: null, ...this.#noRun() });
  }

  /**
   * With a limit of 60,000 the clock starts at 60,000 and counts down; without one it starts at 0.
   */
  #noRun() {
    return { ...NO_RUN, simulationClockMs: this.getSnapshot().countdownLimitMs ?? 0 };
  }

  /**
   * Waits for an answer and passes it on only if no `#begin` came in between. Errors are logged
   * even for outdated runs. An exception in the `succeeded` handler counts as a failure too, since
   * it is caught by the same block.
   */
  async #follow(
    request: Promise<RaceSimulationResult | null | undefined>,
    handlers: { succeeded: (result: RaceSimulationResult) => void; failed: (error: unknown) => void },
  ): Promise<void> {
    const run = this.#run;
    try {
      const result = await request;
      if (run === this.#run) handlers.succeeded(result ?? {});
    } catch (error) {
      console.error('[Simulator]', error);
      if (run === this.#run) handlers.failed(error);
    }
  }

  async #command(
    command: typeof PAUSE | typeof RESUME,
    send: (variables: { event_token: string }) => Promise<RaceSimulationResult | null | undefined>,
  ): Promise<void> {
    // A command in the wrong state is dropped without a message, so a double click on pause sends
    // nothing once the first has taken effect.
    if (this.getSnapshot().status !== command.from) return;
    await this.#follow(send({ event_token: this.#eventToken }), {
      succeeded: (result) => {
        this.#applyResult(result);
        // The status stays as it is, and only the message tells the operator that the backend has
        // no such run.
        if (result.status === 'NOT_RUNNING') this.write({ lastError: command.notRunning });
        if (command.done.some((status) => status === result.status)) this.#change({ status: command.to });
      },
      failed: (error) => this.write({ lastError: errorMessage(error) || command.failed }),
    });
  }

  /**
   * Missing fields keep their earlier values, so an answer with nothing but a status does not
   * erase the progress. A negative duration becomes 0.
   */
  #applyResult(result: RaceSimulationResult): void {
    const before = this.getSnapshot();
    const totalPassings = result.estimated_passings ?? before.totalPassings;
    const progressCount = result.progress_count ?? before.progressCount;
    this.#change({
      lastResult: result,
      totalPassings,
      progressCount,
      progress: shareOf(progressCount, totalPassings),
      raceDurationMs: Math.max(0, result.race_duration_ms ?? before.raceDurationMs),
    });
    this.updateRaceClockSnapshots(result);
  }

  /** Also starts or stops the clock to match the state. */
  #change(changes: Partial<RaceSimulationState>): void {
    const before = this.getSnapshot();
    this.write(changes);
    const { status, config, raceDurationMs, countdownLimitMs } = this.getSnapshot();
    // Progress updates come often and must not restart the clock. The duration is compared because
    // the loop ends when it is reached, and a longer one has to set the loop going again.
    const isSameClock =
      status === before.status &&
      config.speedMultiplier === before.config.speedMultiplier &&
      raceDurationMs === before.raceDurationMs &&
      countdownLimitMs === before.countdownLimitMs;
    if (isSameClock) return;

    cancelAnimationFrame(this.#frame);
    if (status !== 'running') return this.#time.halt();
    // A new speed applies from now on, and the time already simulated is kept: 5000 ms at speed 5,
    // then one second at speed 10, give 15,000.
    this.#time.run(config.speedMultiplier);
    this.#frame = requestAnimationFrame(this.#tick);
  }

  readonly #tick = () => {
    const { raceDurationMs, countdownLimitMs } = this.getSnapshot();
    const simulationElapsedMs = this.#time.read();
    // A duration of 0 means that it is not known yet, so nothing caps the clock. With a duration
    // of 60,000 and 61,000 elapsed, 60,000 is shown, but a countdown from 45,000 shows -16,000.
    const shown = Math.min(simulationElapsedMs, raceDurationMs || Infinity);
    this.write({
      simulationElapsedMs,
      simulationClockMs: countdownLimitMs === null ? shown : countdownLimitMs - simulationElapsedMs,
    });
    // Only the clock stops here. The status stays 'running' until the backend answers.
    if (raceDurationMs > 0 && simulationElapsedMs >= raceDurationMs) this.#time.halt();
    else this.#frame = requestAnimationFrame(this.#tick);
  };
}

/**
 * Keeps the share between 0 and 1: 1 of 4 gives 0.25, 5 of 4 gives 1, and a total of 0 gives 0.
 */
function shareOf(count: number, total: number): number {
  return total > 0 ? Math.min(1, Math.max(0, count / total)) : 0;
}
