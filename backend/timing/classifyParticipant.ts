import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import {
  PARTICIPANT_STATUS,
  PASSING_STATUS,
  PASSING_TYPE,
  RACE_TIMING_FORMAT,
} from '../../renderer/domain/rules/domainConstants';
import { OUT_OF_RACE_STATUSES } from '../../renderer/domain/rules/statuses';
import { isLater } from '../storage/eventStore';
import { isTyped } from '../storage/readingIndex';
import type {
  FormerDevice,
  StoredCheckpoint,
  StoredParticipant,
  StoredPassing,
  StoredRace,
} from '../storage/records';
import { ClassicalCourse, type SyntheticStart } from './classicalCourse';
import {
  isAt,
  isClosed,
  isCounted,
  isFloating,
  isValidatedByHand,
  type Course,
  type Decision,
  type Places,
  type Reading,
  type Verdict,
} from './course';
import { passingsOfCrossing, readingsWithoutBreak, seenJustBefore, moveTypedAfterRead } from './crossings';
import { isSinceStart, lapsCourse } from './lapsCourse';
import { EARLY_MS, ownStart } from './ownStart';
import { placeByHand } from './validatedCrossings';

export interface ParticipantTiming {
  participant: StoredParticipant;
  /** Undefined if the participant has no race. */
  race: StoredRace | undefined;
  /** In any order. */
  passings: readonly StoredPassing[];
  checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  devices: ReadonlyMap<string, FormerDevice>;
  groupOffsetSeconds: number;
}

export interface Classification {
  changed: StoredPassing[];
  missingStart: SyntheticStart | null;
  participantStatus: string;
}

/** Statuses that only an official can set or remove. */
const OFFICIAL_STATUSES = new Set<unknown>(OUT_OF_RACE_STATUSES);
export const isOfficialStatus = (status: string | null | undefined): boolean => OFFICIAL_STATUSES.has(status);

/**
 * Whether the operator set the participant's status to "not started". Until a new crossing counts, the participant has
 * no laps and no result.
 */
export const isSetToNotStarted = (participant: StoredParticipant | undefined): boolean =>
  Boolean(participant?.not_started_since) && participant?.status === PARTICIPANT_STATUS.NOT_STARTED;

/**
 * Classifies all passings of one participant together, in the order of their times. The order of arrival therefore does
 * not matter, and a correction also updates everything that depends on it.
 */
export function classifyParticipant(timing: ParticipantTiming): Classification {
  const { participant, race, passings } = timing;
  const storedStart = passings.find(isSyntheticStart);
  const classical =
    race && race.timing_format !== RACE_TIMING_FORMAT.TIME_TRIAL
      ? new ClassicalCourse({ ...timing, race, storedStart })
      : null;
  const course: Course | null = classical ?? (race ? lapsCourse({ ...timing, race }) : null);

  const classified: StoredPassing[] = [];
  const changed: StoredPassing[] = [];
  const keep = (old: StoredPassing, next: StoredPassing) => {
    classified.push(next);
    if (next !== old) changed.push(next);
  };
  const raceToken = race?.race_token ?? null;
  for (const { passing, checkpointToken, verdict } of decisionsAbout(timing, course)) {
    keep(passing, withVerdict(passing, raceToken, checkpointToken, verdict));
  }
  const neededStart = classical?.syntheticStart() ?? null;
  if (storedStart) {
    for (const passing of passings.filter(isSyntheticStart)) {
      const start = passing === storedStart ? neededStart : null;
      keep(passing, withSyntheticStart(passing, raceToken, start));
    }
  }
  return {
    changed,
    missingStart: storedStart ? null : neededStart,
    participantStatus: statusOf(participant, course, classified),
  };
}

const isSyntheticStart = (passing: StoredPassing) => passing.type === PASSING_TYPE.SYSTEM;

function decisionsAbout(
  timing: ParticipantTiming,
  course: Course | null,
): (Decision & { passing: StoredPassing })[] {
  const mayCount = (reading: Reading) => refusalOf(reading, timing) === null;
  const readings = moveTypedAfterRead(inTimeOrder(timing, course), timing.checkpoints, mayCount);
  const refusals = readings.map((reading) => refusalOf(reading, timing));
  refuseInvalidatedCrossings(readings, refusals);
  const open = readings.filter((reading, index) => {
    if (refusals[index] !== null) return false;
    // A refused reading does not prove that the participant is still on the mat.
    reading.isStaying = refusals[seenJustBefore(readings, index)] === null;
    return true;
  });
  const decided = course?.decide(open) ?? [];
  let next = 0;
  return readings.map(({ passing, places }, index) => {
    const status = refusals[index]!;
    if (status === null) return { passing, ...decided[next++]! };
    return { passing, checkpointToken: placeOfRefused(passing, places), verdict: { status } };
  });
}

/** Leaves out synthetic starts. */
function inTimeOrder({ passings, race }: ParticipantTiming, course: Course | null): Reading[] {
  const readings: Reading[] = [];
  for (const passing of passings) {
    if (isSyntheticStart(passing)) continue;
    const at = wallClockMillis(passing.timestamp) ?? NaN;
    readings.push({ passing, at, places: placesOf(passing, race, course), isStaying: false });
  }
  // Most passings arrive in order, and sorting them would take longer than classifying them.
  const isInOrder = readings.every(
    (reading, index) => index === 0 || compareTimes(readings[index - 1]!, reading) < 0,
  );
  return isInOrder ? readings : readings.sort(compareTimes);
}

function placesOf(passing: StoredPassing, race: StoredRace | undefined, course: Course | null): Places {
  if (race && isValidatedByHand(passing)) return placeByHand(race, passing);
  if (course && isFloating(passing)) return course.placesOfTyped;
  return passing.checkpoint_choice ?? passing.checkpoint_token ?? [];
}

/** Of two passings with the same time, the older record comes first. */
function compareTimes(a: Reading, b: Reading): number {
  return (a.at || 0) - (b.at || 0) || (isNewer(a.passing, b.passing) ? 1 : -1);
}

function isNewer(a: StoredPassing, b: StoredPassing): boolean {
  const [first, other] = [a, b].map(({ copy_of, passing_token }) => copy_of ?? passing_token) as [
    string,
    string,
  ];
  return first === other ? isLater(a.passing_token, b.passing_token) : isLater(first, other);
}

/**
 * Returns the status of a reading that is refused regardless of other readings. The first rule that applies decides.
 */
function refusalOf(
  { passing, places }: Reading,
  { race, participant }: ParticipantTiming,
): Verdict['status'] | null {
  if (isValidatedByHand(passing)) {
    if (!race) return PASSING_STATUS.VALIDATED_BY_USER;
    return isRefusedBeforeStart(passing, race, participant) ? PASSING_STATUS.TIME_INVALID : null;
  }
  const refusal = refusalBeforeOwner(passing, places);
  if (refusal) return refusal;
  if (!race) return PASSING_STATUS.NO_RACE;
  const isPassed = (race.checkpoints ?? []).some((entry) => isAt(places, entry.checkpoint_token));
  if (!isPassed) return PASSING_STATUS.WRONG_RACE;
  return isClosed(passing, race.race_token) ? PASSING_STATUS.RACE_CLOSED : null;
}

/**
 * Whether a passing before the participant's own start is refused although the operator validated it. In a laps race,
 * it is always refused, because no lap ends before the start. In a classical race, it is refused if the operator
 * validated it before the race started, for example in a rehearsal. Older versions did not store when a passing was
 * validated, so passings from these versions are accepted.
 */
export function isRefusedBeforeStart(
  { timestamp, validated_at }: Pick<StoredPassing, 'timestamp' | 'validated_at'>,
  race: StoredRace,
  participant: StoredParticipant,
): boolean {
  const start = ownStart(race, participant);
  const isEarly = start !== null && (wallClockMillis(timestamp) ?? NaN) < start - EARLY_MS;
  const isLapsRace = race.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
  return isEarly && (isLapsRace || (validated_at != null && !isSinceStart(race, validated_at)));
}

/** Checks the reasons for refusal that do not depend on the passing's owner. */
function refusalBeforeOwner(passing: StoredPassing, places: Places): Verdict['status'] | null {
  if (SET_BY_OPERATOR.has(passing.status)) return passing.status;
  if (isClosed(passing, passing.device_token)) return PASSING_STATUS.DEVICE_CLOSED;
  const isCheckpointClosed = typeof places === 'string' && isClosed(passing, places);
  return isCheckpointClosed ? PASSING_STATUS.CHECKPOINT_CLOSED : null;
}

/** Statuses that only the operator changes. */
const SET_BY_OPERATOR = new Set<string>([PASSING_STATUS.INVALIDATED_BY_USER, PASSING_STATUS.RE_PROCESSED]);

/** Refuses all readings of an invalidated crossing, including those from other readers and from files. */
function refuseInvalidatedCrossings(readings: readonly Reading[], refusals: (Verdict['status'] | null)[]) {
  if (!readings.some(({ passing }) => passing.crossing_refused_at)) return;
  for (const indexes of readingsWithoutBreak(readings)) {
    if (!indexes.some((index) => readings[index]!.passing.crossing_refused_at)) continue;
    for (const index of indexes) {
      const { passing } = readings[index]!;
      const isByHand = isTyped(passing) || isValidatedByHand(passing);
      if (!isByHand) refusals[index] ??= PASSING_STATUS.BOUNCED_BY_CHECKPOINT;
    }
  }
}

/** Classifies a passing whose chip or bib belongs to nobody. */
export function classifyOrphan(passing: StoredPassing): StoredPassing {
  const places = passing.checkpoint_choice ?? passing.checkpoint_token ?? [];
  const status = refusalBeforeOwner(passing, places) ?? PASSING_STATUS.ORPHAN;
  return withVerdict(passing, null, placeOfRefused(passing, places), { status });
}

/**
 * Returns the checkpoint at which a refused passing is shown. If several checkpoints are possible, this is the one
 * where the passing counted before, otherwise the first one.
 */
function placeOfRefused({ checkpoint_token }: StoredPassing, places: Places): string | null {
  if (typeof places === 'string') return places || null;
  return checkpoint_token ?? places[0] ?? null;
}

/** Returns the same record if nothing changes. */
function withVerdict(
  passing: StoredPassing,
  raceToken: string | null,
  checkpointToken: string | null,
  verdict: Verdict,
): StoredPassing {
  const { status, lap_id, lap_no, virtual_lap, closes_lap, tt_initial_section, sector_seq } = verdict;
  const isSame =
    passing.status === status &&
    passing.race_token === raceToken &&
    passing.checkpoint_token === checkpointToken &&
    passing.lap_id === lap_id &&
    passing.lap_no === lap_no &&
    passing.virtual_lap === virtual_lap &&
    passing.closes_lap === closes_lap &&
    passing.tt_initial_section === tt_initial_section &&
    passing.sector_seq === sector_seq;
  if (isSame) return passing;
  return {
    ...passing,
    status,
    race_token: raceToken,
    checkpoint_token: checkpointToken,
    lap_id,
    lap_no,
    virtual_lap,
    closes_lap,
    tt_initial_section,
    sector_seq,
  };
}

/**
 * A synthetic start stays stored while it is not needed, so that it can count again if the real start is invalidated.
 */
function withSyntheticStart(
  passing: StoredPassing,
  raceToken: string | null,
  start: SyntheticStart | null,
): StoredPassing {
  const isInvalidated = passing.status === PASSING_STATUS.INVALIDATED_BY_USER;
  if (isInvalidated || !start) {
    const status = isInvalidated ? passing.status : PASSING_STATUS.INVALIDATED_BY_POLICY;
    const verdict = { status, lap_id: passing.lap_id ?? undefined };
    return withVerdict(passing, raceToken, passing.checkpoint_token, verdict);
  }
  const placed = passing.timestamp === start.timestamp ? passing : { ...passing, timestamp: start.timestamp };
  return withVerdict(placed, raceToken, start.checkpoint_token, { status: start.status, lap_id: 0 });
}

function statusOf(participant: StoredParticipant, course: Course | null, passings: StoredPassing[]): string {
  if (isOfficialStatus(participant.status)) return participant.status as string;
  const since = participant.not_started_since;
  const isSinceThen = ({ counted_as, passing_token }: StoredPassing) =>
    isLater(counted_as ?? passing_token, since!);
  // Another reading of an earlier crossing is not a new crossing.
  const isNewCrossing = (passing: StoredPassing) =>
    isCounted(passing.status) &&
    !isSyntheticStart(passing) &&
    isSinceThen(passing) &&
    passingsOfCrossing(passings, passing).every(isSinceThen);
  const isHeldBack = since != null && !passings.some(isNewCrossing);
  if (isHeldBack || !course) return PARTICIPANT_STATUS.NOT_STARTED;
  return course.participantStatus();
}
