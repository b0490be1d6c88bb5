/*
 * Turns a race's checkpoints into progress rows that tell how many crossings each one has, how
 * many are still expected and when the first and last happened. `build` derives the splits, passes
 * participants and passings to a `SplitCrossings` kept between calls, and stores under each row ID
 * what `entriesOf` needs later. Entries for single participants are computed on request, from the
 * counts that the latest update left in the builder. The plain function does both steps with a
 * builder of its own.
 */
import type { Checkpoint, Participant, Passing, Race, RaceCheckpoint } from '../generated/records';
import {
  indexCheckpointsByToken,
  normalizeEnumToken,
  toBooleanFlag,
  toFiniteNumberOrNull,
  trimToNull,
} from '../rules/recordValues';
import {
  classifyClassicalSplitType,
  classifyCrossingStatus,
  classifyTimeTrialSplitType,
  computeExpectedCrossings,
  participantDisplayName,
  resolveTargetLaps,
  type CheckpointCrossingEntry,
  type CheckpointProgressRow,
} from './checkpointProgress';
import { SplitCrossings, type Crossings } from './splitCrossings';

/** Some races store their own names for checkpoints. */
type NamedRaceCheckpoint = RaceCheckpoint & { name?: string | null };

/**
 * Null or undefined participants and passings count as empty lists.
 */
export interface CheckpointProgressInputs {
  race: Race;
  participants: readonly Participant[] | null | undefined;
  passings: readonly Passing[] | null | undefined;
  eventCheckpoints: readonly Checkpoint[] | null | undefined;
}

/** For repeated builds, use a `CheckpointProgressBuilder`. */
export function buildCheckpointProgressRows(inputs: CheckpointProgressInputs): CheckpointProgressRow[] {
  const builder = new CheckpointProgressBuilder();
  // Rows from the builder carry no entries, so they are attached here. `entriesOf` must run on the
  // same builder, because the places and counts live in it.
  return builder.build(inputs).map((row) => ({ ...row, entries: builder.entriesOf(row) }));
}

/**
 * Each build recounts only participants whose passings or record changed. A changed record must therefore be a new
 * object.
 */
export class CheckpointProgressBuilder {
  /**
   * Identifies the timing format and the race checkpoints for which `crossings` was created.
   */
  private key = '';
  private crossings: SplitCrossings | null = null;
  /** By row ID: the index of the split, and how many crossings are expected from each participant. */
  private places = new Map<string, { split: number; expectedPerParticipant: number | null }>();

  build({
    race,
    participants,
    passings,
    eventCheckpoints,
  }: CheckpointProgressInputs): CheckpointProgressRow[] {
    const raceToken = trimToNull(race.race_token);
    const timingFormat = normalizeEnumToken(race.timing_format);
    // The token is part of each row ID, and the format decides how splits are classified, so
    // neither can be missing.
    if (!raceToken || !timingFormat) return [];

    const isTimeTrial = timingFormat === 'TIME_TRIAL';
    const splits = splitsOf(race, raceToken, isTimeTrial, indexCheckpointsByToken(eventCheckpoints));
    // Crossings are addressed by split index, so a change to the checkpoints or the format starts
    // the count afresh. Changed participants and passings are left to `update`.
    const key = JSON.stringify([isTimeTrial, race.checkpoints]);
    if (!this.crossings || key !== this.key) this.crossings = new SplitCrossings(splits, isTimeTrial);
    this.key = key;
    this.crossings.update(participants ?? [], passings ?? []);

    // Read after `update`, because the target laps and expected counts below depend on who is
    // eligible now.
    const { eligibleParticipants } = this.crossings;
    const targetLaps = isTimeTrial ? resolveTargetLaps(race, eligibleParticipants) : null;
    this.places = new Map();
    return splits.map((split, index): CheckpointProgressRow => {
      // The race's flag adds a crossing at lap gates, not at other types of split.
      const initialFinishCrossing =
        toBooleanFlag(race.initial_finish_crossing) && split.splitType === 'LAP_GATE';
      const expectedCount = computeExpectedCrossings({
        isTimeTrial,
        hasKnownTTSplitTotal: targetLaps !== null,
        eligibleParticipants,
        targetLaps,
        initialFinishCrossing,
      });
      // With 5 target laps and an initial finish crossing, 6 crossings are expected. If the target
      // is null or 0, `&&` returns it unchanged. Outside time trials, one crossing is expected.
      const expectedPerParticipant = isTimeTrial
        ? targetLaps && targetLaps + Number(initialFinishCrossing)
        : 1;
      this.places.set(split.id, { split: index, expectedPerParticipant });
      const { count: crossedCount, first, last } = this.crossings!.totalOf(index);
      // The difference stops at 0: with 10 expected and 12 counted, it would otherwise be -2. If
      // the expected count is unknown, so is the number still to come.
      return {
        ...split,
        expectedCount,
        crossedCount,
        notCrossedCount: expectedCount === null ? null : Math.max(expectedCount - crossedCount, 0),
        firstCrossingTimestamp: first?.timestamp ?? null,
        lastCrossingTimestamp: last?.timestamp ?? null,
        raceToken,
        raceName: race.name || raceToken,
      };
    });
  }

  /**
   * Looks the row up by its ID, so a row from an earlier build gets the current counts if its ID
   * still exists. An unknown ID gives an empty list.
   */
  entriesOf(row: CheckpointProgressRow): CheckpointCrossingEntry[] {
    const place = this.places.get(row.id);
    if (!place || !this.crossings) return [];
    const { crossings } = this;
    return crossings.eligibleParticipants.map((participant) =>
      crossingEntry(row, participant, crossings.of(place.split, participant), place.expectedPerParticipant),
    );
  }
}

/**
 * What can be said about a row before any passing is counted.
 */
type Split = Omit<
  CheckpointProgressRow,
  | 'expectedCount'
  | 'crossedCount'
  | 'notCrossedCount'
  | 'firstCrossingTimestamp'
  | 'lastCrossingTimestamp'
  | 'entries'
>;

function splitsOf(
  race: Race,
  raceToken: string,
  isTimeTrial: boolean,
  eventCheckpoints: ReadonlyMap<string, Checkpoint>,
): Split[] {
  const raceCheckpoints: NamedRaceCheckpoint[] = race.checkpoints ?? [];
  return raceCheckpoints.map((checkpoint, index) => {
    const checkpointToken = trimToNull(checkpoint.checkpoint_token);
    const eventCheckpoint = eventCheckpoints.get(checkpointToken ?? '');
    const lapId = toFiniteNumberOrNull(checkpoint.lap_id);
    const splitType = isTimeTrial
      ? classifyTimeTrialSplitType(checkpoint)
      : classifyClassicalSplitType(checkpoint, index, raceCheckpoints.length);
    const place = isTimeTrial ? splitType : (lapId ?? 'na');
    // The index keeps IDs unique even if a checkpoint is listed twice on the same lap. Race `r`,
    // checkpoint `km10` and lap 1 at index 2 give `r:km10:1:2`. Moving a checkpoint within the
    // list therefore changes its ID.
    return {
      id: [raceToken, checkpointToken ?? 'checkpoint', place, index].join(':'),
      checkpointToken,
      checkpointName:
        eventCheckpoint?.name || checkpoint.name || checkpointToken || `Checkpoint ${index + 1}`,
      processPassings: Boolean(eventCheckpoint?.process_passings),
      timingFormat: isTimeTrial ? 'TIME_TRIAL' : 'CLASSICAL',
      splitType,
      lapId,
      sectorSeq: toFiniteNumberOrNull(checkpoint.sector_seq),
    };
  });
}

/**
 * Combines the row's description with the participant's own count. The status compares that count
 * with the number expected from one participant, not with the row's total.
 */
function crossingEntry(
  row: CheckpointProgressRow,
  participant: Participant,
  { count, first, last }: Crossings,
  expectedCrossingCount: number | null,
): CheckpointCrossingEntry {
  // The assertion relies on the caller passing only participants whose token is not blank.
  const participantToken = trimToNull(participant.participant_token)!;
  return {
    id: `${row.id}:${participantToken}`,
    rowId: row.id,
    raceToken: row.raceToken!,
    raceName: row.raceName!,
    checkpointToken: row.checkpointToken,
    checkpointName: row.checkpointName,
    timingFormat: row.timingFormat,
    splitType: row.splitType,
    lapId: row.lapId,
    sectorSeq: row.sectorSeq,
    participantToken,
    participant,
    bib: trimToNull(participant.bib),
    chip: trimToNull(participant.chip),
    participantName: participantDisplayName(participant),
    crossingCount: count,
    expectedCrossingCount,
    status: classifyCrossingStatus(count, expectedCrossingCount),
    firstCrossingTimestamp: first?.timestamp ?? null,
    lastCrossingTimestamp: last?.timestamp ?? null,
    lastPassing: last ?? null,
  };
}
