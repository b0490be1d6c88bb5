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
import { passingsOfCrossing, readingsWithoutBreak, seenJustBefore, typedBehindRead } from './crossings';
import { isSinceStart, lapsCourse } from './lapsCourse';
import { EARLY_MS, ownStart } from './ownStart';
import { placeByHand } from './validatedCrossings';

export interface ParticipantTiming {
  participant: StoredParticipant;
  /** The participant's race; undefined when he has none. */
  race: StoredRace | undefined;
  /** All that is stored of the participant, in any order. */
  passings: readonly StoredPassing[];
  checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  devices: ReadonlyMap<string, FormerDevice>;
  groupOffsetSeconds: number;
}

export interface Classification {
  /** Those passings whose status, place or lap is now another one. */
  changed: StoredPassing[];
  /** A START to store for the participant, whose own was never read. */
  missingStart: SyntheticStart | null;
  /** The participant's status from now on. */
  participantStatus: string;
}

/** Statuses that only an official gives and takes. */
const OFFICIAL_STATUSES = new Set<unknown>(OUT_OF_RACE_STATUSES);
export const isOfficialStatus = (status: string | null | undefined): boolean => OFFICIAL_STATUSES.has(status);

/** Set to not started by hand: whatever was read of him, he has ridden nothing. */
export const isHeldBack = (participant: StoredParticipant | undefined): boolean =>
  Boolean(participant?.not_started_since) && participant?.status === PARTICIPANT_STATUS.NOT_STARTED;

/**
 * Decides about every passing of one participant, always about all of them and in the order of their times. So it does
 * not matter when a reading arrives, and a correction changes whatever follows from it.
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
  const readings = typedBehindRead(inTimeOrder(timing, course), timing.checkpoints, mayCount);
  const refusals = readings.map((reading) => refusalOf(reading, timing));
  refuseTakenAway(readings, refusals);
  const open = readings.filter((reading, index) => {
    if (refusals[index] !== null) return false;
    // What was refused never says that somebody is still there.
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

/** What was read, or added by hand. */
function inTimeOrder({ passings, race }: ParticipantTiming, course: Course | null): Reading[] {
  const readings: Reading[] = [];
  for (const passing of passings) {
    if (isSyntheticStart(passing)) continue;
    const at = wallClockMillis(passing.timestamp) ?? NaN;
    readings.push({ passing, at, places: placesOf(passing, race, course), isStaying: false });
  }
  // Most come in order: sorting them again would cost more than all decisions.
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

/** At the same time the older record comes first. */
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

/** What refuses a reading whatever else was read; the first rule that fits decides. */
function refusalOf(
  { passing, places }: Reading,
  { race, participant }: ParticipantTiming,
): Verdict['status'] | null {
  if (isValidatedByHand(passing)) {
    if (!race) return PASSING_STATUS.VALIDATED_BY_USER;
    return liesTooEarly(passing, race, participant) ? PASSING_STATUS.TIME_INVALID : null;
  }
  const refusal = refusalBeforeOwner(passing, places);
  if (refusal) return refusal;
  if (!race) return PASSING_STATUS.NO_RACE;
  const isPassed = (race.checkpoints ?? []).some((entry) => isAt(places, entry.checkpoint_token));
  if (!isPassed) return PASSING_STATUS.WRONG_RACE;
  return isClosed(passing, race.race_token) ? PASSING_STATUS.RACE_CLOSED : null;
}

/**
 * The operator may let a start count that lies before the participant's own. But what he said before the race began was
 * said of a rehearsal, or of a race that has been started anew, and no lap ends before its start. Former versions did not
 * note when he said it.
 */
export function liesTooEarly(
  { timestamp, validated_at }: Pick<StoredPassing, 'timestamp' | 'validated_at'>,
  race: StoredRace,
  participant: StoredParticipant,
): boolean {
  const start = ownStart(race, participant);
  const isEarly = start !== null && (wallClockMillis(timestamp) ?? NaN) < start - EARLY_MS;
  const isLapsRace = race.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
  return isEarly && (isLapsRace || (validated_at != null && !isSinceStart(race, validated_at)));
}

/** What the operator and the gates say, whoever was read. */
function refusalBeforeOwner(passing: StoredPassing, places: Places): Verdict['status'] | null {
  if (SET_BY_OPERATOR.has(passing.status)) return passing.status;
  if (isClosed(passing, passing.device_token)) return PASSING_STATUS.DEVICE_CLOSED;
  const isShut = typeof places === 'string' && isClosed(passing, places);
  return isShut ? PASSING_STATUS.CHECKPOINT_CLOSED : null;
}

/** These stay until the operator changes them. */
const SET_BY_OPERATOR = new Set<string>([PASSING_STATUS.INVALIDATED_BY_USER, PASSING_STATUS.RE_PROCESSED]);

/** Where the operator took a crossing away, whatever other readers and files tell of it goes too. */
function refuseTakenAway(readings: readonly Reading[], refusals: (Verdict['status'] | null)[]) {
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

/** A reading of nobody: its chip or bib is unknown. */
export function withoutParticipant(passing: StoredPassing): StoredPassing {
  const places = passing.checkpoint_choice ?? passing.checkpoint_token ?? [];
  const status = refusalBeforeOwner(passing, places) ?? PASSING_STATUS.ORPHAN;
  return withVerdict(passing, null, placeOfRefused(passing, places), { status });
}

/** Where a reading stands that counts nowhere: of several checkpoints the one where it has counted, or the first. */
function placeOfRefused({ checkpoint_token }: StoredPassing, places: Places): string | null {
  if (typeof places === 'string') return places || null;
  return checkpoint_token ?? places[0] ?? null;
}

/** The same record when nothing about it changes. */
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

/** A synthetic START stays stored when it is not needed, and counts again should the real one be taken back. */
function withSyntheticStart(
  passing: StoredPassing,
  raceToken: string | null,
  start: SyntheticStart | null,
): StoredPassing {
  const isTakenAway = passing.status === PASSING_STATUS.INVALIDATED_BY_USER;
  if (isTakenAway || !start) {
    const status = isTakenAway ? passing.status : PASSING_STATUS.INVALIDATED_BY_POLICY;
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
  // Another reading of a crossing that he had before is no news.
  const isNews = (passing: StoredPassing) =>
    isCounted(passing.status) &&
    !isSyntheticStart(passing) &&
    isSinceThen(passing) &&
    passingsOfCrossing(passings, passing).every(isSinceThen);
  const isHeldBack = since != null && !passings.some(isNews);
  if (isHeldBack || !course) return PARTICIPANT_STATUS.NOT_STARTED;
  return course.participantStatus();
}
