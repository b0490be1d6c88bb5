import type { Segment } from '../../renderer/domain/generated/records';
import {
  raceOrderSegment,
  segmentsOfRace,
  type EventForRace,
} from '../../renderer/domain/results/builderPrimitives';
import type {
  CheckpointCrossingEntry,
  CheckpointProgressRow,
} from '../../renderer/domain/results/checkpointProgress';
import { CheckpointProgressBuilder } from '../../renderer/domain/results/checkpointProgressRows';
import { RaceProgressBuilder, type ProgressRow } from '../../renderer/domain/results/classicalProgress';
import {
  RaceResultsBuilder,
  type ClassicalResultRow,
  type SegmentTime,
} from '../../renderer/domain/results/classicalResults';
import { mainSegments } from '../../renderer/domain/results/raceLegs';
import {
  groupRankingExclusions,
  isRankedInScope,
  type RankedRow,
} from '../../renderer/domain/results/competitionRanking';
import {
  buildGenderLeader,
  type ProgressParticipantRow,
  type RaceLeader,
} from '../../renderer/domain/results/raceLeaders';
import {
  buildRaceProgressSummary,
  type RaceProgressCounts,
  type StatusCounts,
} from '../../renderer/domain/results/statusCounts';
import { createRankingEngine, type RankingEngine } from '../../renderer/domain/results/rankingEngine';
import { SegmentResultsBuilder, type RaceSegmentPassing } from '../../renderer/domain/results/segmentResults';
import {
  TimeTrialResultsBuilder,
  type TimeTrialResultRow,
} from '../../renderer/domain/results/timeTrialResults';
import { PARTICIPANT_STATUS, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import type { StoredParticipant, StoredRace } from '../storage/records';
import { demographicsOf } from './demographics';
import type { CopiedPassing } from './eventCopy';

/** Everything that the results of a race depend on. Lists and records are compared by identity. */
export interface RaceInputs {
  race: StoredRace;
  event: EventForRace;
  participants: readonly StoredParticipant[];
  /** In the order in which they were stored. */
  passings: readonly CopiedPassing[];
}

export type ResultRow = ClassicalResultRow | TimeTrialResultRow;

export interface RaceLeaders {
  male: RaceLeader | null;
  female: RaceLeader | null;
}

/** After a change, the race immediately rebuilds the parts that live screens have requested within this time. */
const RECENTLY_REQUESTED_MS = 5000;

/** All results of one race. Each part is built on the first request, and again after a change. */
export class RaceModel {
  /** The event's revision when the race last changed. */
  version = 0;
  updatedAtMs = 0;
  #inputs: RaceInputs;
  #parts = new Map<string, unknown>();
  readonly #liveParts = new Map<string, { build: () => unknown; requestedAt: number }>();
  readonly #classicalResults = new RaceResultsBuilder(mainSegments);
  readonly #timeTrialResults = new TimeTrialResultsBuilder();
  readonly #classicalProgress = new RaceProgressBuilder();
  readonly #checkpointProgress = new CheckpointProgressBuilder();
  readonly #segmentResults = new Map<string, SegmentResultsBuilder>();

  constructor(inputs: RaceInputs, revision: number) {
    this.#inputs = inputs;
    this.update(inputs, revision);
  }

  /** Call this only after a change. The lists may be the same objects with new elements. */
  update(inputs: RaceInputs, revision: number): void {
    this.#inputs = inputs;
    this.#parts = new Map();
    this.version = revision;
    this.updatedAtMs = Date.now();
  }

  /** Returns a value that is built once and cached until the race changes. */
  cached<Value>(name: string, build: () => Value): Value {
    if (!this.#parts.has(name)) this.#parts.set(name, build());
    return this.#parts.get(name) as Value;
  }

  /** Like `cached`, but `refresh` rebuilds the value after a change. */
  live<Value>(name: string, build: () => Value): Value {
    this.#liveParts.set(name, { build, requestedAt: performance.now() });
    return this.cached(name, build);
  }

  /** Rebuilds the recently requested live parts, so that the next request need not wait. */
  refresh(): void {
    for (const [name, { build, requestedAt }] of this.#liveParts) {
      if (performance.now() - requestedAt < RECENTLY_REQUESTED_MS) this.cached(name, build);
      else this.#liveParts.delete(name);
    }
  }

  get race(): StoredRace {
    return this.#inputs.race;
  }
  get event(): EventForRace {
    return this.#inputs.event;
  }
  get token(): string {
    return this.race.race_token;
  }
  get participants(): readonly StoredParticipant[] {
    return this.#inputs.participants;
  }
  /** The segment that determines the race's ranking. */
  get orderSegment(): Segment | undefined {
    return this.cached('order segment', () => raceOrderSegment(segmentsOfRace(this.event, this.token)));
  }
  get passings(): readonly CopiedPassing[] {
    return this.#inputs.passings;
  }
  get isTimeTrial(): boolean {
    return this.race.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
  }

  get #started(): readonly StoredParticipant[] {
    return this.cached('started', () =>
      this.participants.filter(({ status }) => status !== PARTICIPANT_STATUS.NOT_STARTED),
    );
  }

  /** Sorted by place, without participants who have not started. */
  get results(): readonly ResultRow[] {
    return this.live('results', () => {
      const inputs = { ...this.#inputs, participants: this.#started, race_token: this.token };
      if (!this.isTimeTrial) return this.#classicalResults.build(inputs);
      return this.#timeTrialResults.build(inputs).time_visualization ?? [];
    });
  }

  /**
   * Returns a participant's times on all segments of a classical race. `results` may contain only the main segments.
   */
  segmentsOf(participant_token: string | null | undefined, options?: { hasRanks?: boolean }): SegmentTime[] {
    if (this.isTimeTrial || this.results.length === 0) return [];
    return this.#classicalResults.segmentsOf(participant_token, options);
  }

  resultOf(participantToken: string | null | undefined): ResultRow | undefined {
    const byParticipant = this.cached(
      'results by participant',
      () => new Map(this.results.map((row) => [row.participant_token, row])),
    );
    return byParticipant.get(participantToken);
  }

  get ranking(): RankingEngine<ResultRow> {
    return this.cached('ranking', () => createRankingEngine(this.results, this.isTimeTrial));
  }

  segmentResults(segmentToken: string): readonly RaceSegmentPassing[] {
    return this.cached(`segment ${segmentToken}`, () => {
      const builder = this.#segmentResults.get(segmentToken) ?? new SegmentResultsBuilder();
      this.#segmentResults.set(segmentToken, builder);
      return builder.build({ ...this.#inputs, segment_token: segmentToken }).segment_passings ?? [];
    });
  }

  /** Returns this race with some records replaced by others with the same tokens. */
  withChanges(participants: readonly StoredParticipant[], passings: readonly CopiedPassing[]): RaceModel {
    const inputs = this.#inputs;
    const changedPeople = new Map(participants.map((record) => [record.participant_token, record]));
    const changedPassings = new Map(passings.map((record) => [record.passing_token, record]));
    return new RaceModel(
      {
        ...inputs,
        participants: inputs.participants.map((old) => changedPeople.get(old.participant_token) ?? old),
        passings: [
          ...inputs.passings.filter(({ passing_token }) => !changedPassings.has(passing_token)),
          ...passings,
        ],
      },
      this.version,
    );
  }

  /** Contains only participants who have started. */
  get progress(): readonly ProgressRow[] {
    return this.live('progress', () => {
      if (this.isTimeTrial) return [];
      const inputs = { ...this.#inputs, participants: this.#started, race_token: this.token };
      return this.#classicalProgress.build(inputs);
    });
  }

  /** In course order. */
  get checkpointRows(): readonly CheckpointProgressRow[] {
    return this.live('checkpointRows', () => {
      const { race, event, participants, passings } = this.#inputs;
      const eventCheckpoints = event.checkpoints;
      return this.#checkpointProgress.build({ race, participants, passings, eventCheckpoints });
    });
  }

  entriesOf(row: CheckpointProgressRow): readonly CheckpointCrossingEntry[] {
    return this.cached(`entries of ${row.id}`, () => this.#checkpointProgress.entriesOf(row));
  }

  get progressCounts(): RaceProgressCounts {
    return this.live('progressCounts', () => buildRaceProgressSummary(this.participants, null));
  }

  get statusCounts(): StatusCounts {
    const { stageCounts, excludedCounts } = this.progressCounts;
    return { ...stageCounts, ...excludedCounts, total: this.participants.length };
  }

  get demographics() {
    return this.live('demographics', () => demographicsOf(this.participants));
  }

  get leaders(): RaceLeaders {
    return this.live('leaders', () => {
      const { event } = this.#inputs;
      const exclusions = groupRankingExclusions(event);
      const isRanked = (row: RankedRow) => isRankedInScope(row, 'GENDER', exclusions);
      const rows: readonly ProgressParticipantRow[] = this.isTimeTrial
        ? (this.results as readonly TimeTrialResultRow[]).filter(isRanked).map(withLatestCrossing)
        : this.progress.filter(isRanked);
      const { gender_mapping } = event;
      const male = buildGenderLeader(rows, gender_mapping, 'male');
      const excludeParticipantTokens = [male?.participantToken];
      return {
        male,
        female: buildGenderLeader(rows, gender_mapping, 'female', { excludeParticipantTokens }),
      };
    });
  }
}

/** Adds the leader's last checkpoint, which time-trial rows contain only in their laps. */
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
