import type { Passing } from '../../renderer/domain/generated/records';
import type { EventForRace } from '../../renderer/domain/results/builderPrimitives';
import {
  buildCheckpointProgressRows,
  type CheckpointProgressRow,
} from '../../renderer/domain/results/checkpointProgress';
import { RaceProgressBuilder, type ProgressRow } from '../../renderer/domain/results/classicalProgress';
import { RaceResultsBuilder, type ClassicalResultRow } from '../../renderer/domain/results/classicalResults';
import { isSameList } from '../../renderer/domain/results/contenders';
import {
  buildGenderLeader,
  buildRaceProgressSummary,
  type ProgressParticipantRow,
  type RaceLeader,
  type RaceProgressCounts,
  type StatusCounts,
} from '../../renderer/domain/results/raceProgress';
import { createRankingEngine, type RankingEngine } from '../../renderer/domain/results/rankingEngine';
import { SegmentResultsBuilder, type RaceSegmentPassing } from '../../renderer/domain/results/segmentResults';
import {
  TimeTrialResultsBuilder,
  type TimeTrialResultRow,
} from '../../renderer/domain/results/timeTrialResults';
import { PARTICIPANT_STATUS, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import type { StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { demographicsOf } from './demographics';

/** All that a race's answers depend on. Lists and records are compared by identity. */
export interface RaceInputs {
  race: StoredRace;
  /** The event's settings with this race alone. */
  event: EventForRace;
  participants: readonly StoredParticipant[];
  /** Those that count, in the order of storing. */
  passings: readonly Passing[];
}

export type ResultRow = ClassicalResultRow | TimeTrialResultRow;

export interface RaceLeaders {
  male: RaceLeader | null;
  female: RaceLeader | null;
}

/** One race as all its answers see it. Each part is built when first asked for, and again after a change. */
export class RaceModel {
  /** Revision of the event with which the race last changed. */
  version = 0;
  updatedAtMs = 0;
  #inputs: RaceInputs;
  #parts = new Map<string, unknown>();
  readonly #classicalResults = new RaceResultsBuilder();
  readonly #timeTrialResults = new TimeTrialResultsBuilder();
  readonly #classicalProgress = new RaceProgressBuilder();
  readonly #segmentResults = new Map<string, SegmentResultsBuilder>();

  constructor(inputs: RaceInputs, revision: number) {
    this.#inputs = inputs;
    this.#touch(revision);
  }

  update(inputs: RaceInputs, revision: number): void {
    const { race, event, participants, passings } = this.#inputs;
    const isSame =
      inputs.race === race &&
      inputs.event === event &&
      isSameList(inputs.participants, participants) &&
      isSameList(inputs.passings, passings);
    this.#inputs = inputs;
    if (!isSame) this.#touch(revision);
  }

  #touch(revision: number) {
    this.version = revision;
    this.updatedAtMs = Date.now();
    this.#parts = new Map();
  }

  /** Builds something from this race once, until the race changes. */
  kept<Value>(name: string, build: () => Value): Value {
    if (!this.#parts.has(name)) this.#parts.set(name, build());
    return this.#parts.get(name) as Value;
  }

  get race(): StoredRace {
    return this.#inputs.race;
  }
  get token(): string {
    return this.race.race_token;
  }
  get participants(): readonly StoredParticipant[] {
    return this.#inputs.participants;
  }
  get isTimeTrial(): boolean {
    return this.race.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
  }

  /** In the order of the results; nobody who is still to start. */
  get results(): readonly ResultRow[] {
    const inputs = { ...this.#inputs, race_token: this.token };
    return this.kept<readonly ResultRow[]>('results', () =>
      this.isTimeTrial
        ? (this.#timeTrialResults.build(inputs).time_visualization ?? [])
        : this.#classicalResults.build(inputs),
    );
  }

  /** Ranks and podiums over the results. */
  get ranking(): RankingEngine<ResultRow> {
    return this.kept('ranking', () => createRankingEngine(this.results, this.isTimeTrial));
  }

  segmentResults(segmentToken: string): readonly RaceSegmentPassing[] {
    return this.kept(`segment ${segmentToken}`, () => {
      const builder = this.#segmentResults.get(segmentToken) ?? new SegmentResultsBuilder();
      this.#segmentResults.set(segmentToken, builder);
      return builder.build({ ...this.#inputs, segment_token: segmentToken }).segment_passings ?? [];
    });
  }

  /** The race as it would be with other records in place of those with the same tokens. */
  withChanges(participants: readonly StoredParticipant[], passings: readonly StoredPassing[]): RaceModel {
    const inputs = this.#inputs;
    const changedPeople = new Map(participants.map((record) => [record.participant_token, record]));
    const changedPassings = new Map(passings.map((record) => [record.passing_token, record]));
    return new RaceModel(
      {
        ...inputs,
        participants: inputs.participants.map((old) => changedPeople.get(old.participant_token) ?? old),
        passings: [
          ...inputs.passings.filter(({ passing_token }) => !changedPassings.has(passing_token ?? '')),
          ...passings,
        ],
      },
      this.version,
    );
  }

  /** The live standing of a classical race, without those who are still to start. */
  get progress(): readonly ProgressRow[] {
    return this.kept('progress', () => {
      if (this.isTimeTrial) return [];
      const participants = this.participants.filter(
        ({ status }) => status !== PARTICIPANT_STATUS.NOT_STARTED,
      );
      return this.#classicalProgress.build({ ...this.#inputs, participants, race_token: this.token });
    });
  }

  /** In the order of the course. */
  get checkpointRows(): readonly CheckpointProgressRow[] {
    return this.kept('checkpointRows', () => this.#buildCheckpointRows(false));
  }

  /** The same with an entry for every participant. */
  get checkpointEntries(): readonly CheckpointProgressRow[] {
    return this.kept('checkpointEntries', () => this.#buildCheckpointRows(true));
  }

  #buildCheckpointRows(withEntries: boolean): CheckpointProgressRow[] {
    const { race, event, participants, passings } = this.#inputs;
    const eventCheckpoints = event.checkpoints;
    return buildCheckpointProgressRows({ race, participants, passings, eventCheckpoints, withEntries });
  }

  get progressCounts(): RaceProgressCounts {
    return this.kept('progressCounts', () => buildRaceProgressSummary(this.participants, null));
  }

  get statusCounts(): StatusCounts {
    const { stageCounts, excludedCounts } = this.progressCounts;
    return { ...stageCounts, ...excludedCounts, total: this.participants.length };
  }

  get demographics() {
    return this.kept('demographics', () => demographicsOf(this.participants));
  }

  get leaders(): RaceLeaders {
    return this.kept('leaders', () => {
      const rows: readonly ProgressParticipantRow[] = this.isTimeTrial
        ? (this.results as readonly TimeTrialResultRow[]).map(withLatestCrossing)
        : this.progress;
      const { gender_mapping } = this.#inputs.event;
      const male = buildGenderLeader(rows, gender_mapping, 'male');
      const excludeParticipantTokens = [male?.participantToken];
      return {
        male,
        female: buildGenderLeader(rows, gender_mapping, 'female', { excludeParticipantTokens }),
      };
    });
  }
}

/** Leaders are told with the last checkpoint they crossed, which time-trial rows hold among their laps. */
function withLatestCrossing(row: TimeTrialResultRow): ProgressParticipantRow {
  const { checkpoint_token, checkpoint_name, timestamp } = row.laps.at(-1)?.sectors.at(-1) ?? {
    timestamp: row.initial_section?.timestamp,
  };
  const checkpoint_time_millis = row.total_elapsed_time_millis;
  return {
    ...row,
    checkpoints: [{ checkpoint_token, checkpoint_name, timestamp, checkpoint_time_millis }],
  };
}
