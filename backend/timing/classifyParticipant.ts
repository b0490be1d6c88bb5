import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import {
  PARTICIPANT_STATUS,
  PASSING_STATUS,
  PASSING_TYPE,
  RACE_TIMING_FORMAT,
} from '../../renderer/domain/rules/domainConstants';
import { isLater } from '../storage/eventStore';
import { isSameReading, isTyped } from '../storage/readingIndex';
import type {
  FormerDevice,
  StoredCheckpoint,
  StoredParticipant,
  StoredPassing,
  StoredRace,
} from '../storage/records';
import { BounceWindows } from './bounceWindows';
import { ClassicalCourse, type SyntheticStart } from './classicalCourse';
import {
  countsNowhere,
  isCounted,
  isValidatedByHand,
  placeByHand,
  type Course,
  type Reading,
  type Verdict,
} from './course';
import { lapsCourse } from './lapsCourse';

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
const OFFICIAL_STATUSES = new Set<string>([
  PARTICIPANT_STATUS.DID_NOT_START,
  PARTICIPANT_STATUS.DID_NOT_FINISH,
  PARTICIPANT_STATUS.DISQUALIFIED,
  PARTICIPANT_STATUS.DOES_NOT_QUALIFY,
]);
export const isOfficialStatus = (status: string | null | undefined): boolean =>
  OFFICIAL_STATUSES.has(status ?? '');

/**
 * Decides about every passing of one participant, always about all of them and in the order of their times. So it does
 * not matter when a reading arrives, and a correction changes whatever follows from it.
 */
export function classifyParticipant(timing: ParticipantTiming): Classification {
  const { participant, race, passings, checkpoints, devices, groupOffsetSeconds } = timing;
  const storedStart = passings.find(isSyntheticStart);
  const readings = inTimeOrder(passings);

  const isLapsRace = race?.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
  const classical =
    race && !isLapsRace
      ? new ClassicalCourse({ race, participant, readings, checkpoints, storedStart, groupOffsetSeconds })
      : null;
  const course: Course | null =
    race && isLapsRace
      ? lapsCourse({ race, participant, readings, checkpoints, groupOffsetSeconds })
      : classical;
  const windows = new BounceWindows(devices, checkpoints);

  const decided: { passing: StoredPassing; checkpointToken: string | null; verdict: Verdict }[] = [];
  for (const [index, reading] of readings.entries()) {
    const checkpointToken = checkpointOf(reading, race, course, windows);
    const isTwin = isStoodFor(readings, index, (other) => countsNowhere(decided[other]!.verdict.status));
    const verdict = judge(reading, checkpointToken, race, course, windows, isTwin);
    if (isCounted(verdict.status)) windows.open(reading.passing.device_token, checkpointToken, reading.at);
    else if (!countsNowhere(verdict.status) && !SET_BY_OPERATOR.has(verdict.status))
      windows.see(checkpointToken, reading.at);
    decided.push({ passing: reading.passing, checkpointToken, verdict });
  }

  const classified: StoredPassing[] = [];
  const changed: StoredPassing[] = [];
  const keep = (old: StoredPassing, next: StoredPassing) => {
    classified.push(next);
    if (next !== old) changed.push(next);
  };
  // Only now, since a later reading can replace one before it.
  const raceToken = race?.race_token ?? null;
  for (const { passing, checkpointToken, verdict } of decided) {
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

/** What was read, or added by hand. */
function inTimeOrder(passings: readonly StoredPassing[]): Reading[] {
  const readings: Reading[] = [];
  for (const passing of passings) {
    if (!isSyntheticStart(passing)) readings.push({ passing, at: wallClockMillis(passing.timestamp) ?? NaN });
  }
  // Most come in order: sorting them again would cost more than all decisions.
  const isInOrder = readings.every(
    (reading, index) => index === 0 || compareTimes(readings[index - 1]!, reading) < 0,
  );
  return isInOrder ? readings : readings.sort(compareTimes);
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

/**
 * Whether another record of the same reading, by another device, decides for this one: the first that was not refused
 * where it stands, or the one that the operator validated. Were the first taken back by hand, this one would else
 * take its place.
 */
function isStoodFor(
  readings: readonly Reading[],
  index: number,
  isRefused: (other: number) => boolean,
): boolean {
  const { passing, at } = readings[index]!;
  const isSame = (other: number) => isSameReading(readings[other]!.passing, passing);
  for (let other = index - 1; readings[other]?.at === at; other -= 1) {
    if (isSame(other) && !isRefused(other)) return true;
  }
  for (let other = index + 1; readings[other]?.at === at; other += 1) {
    if (isSame(other) && isValidatedByHand(readings[other]!.passing)) return true;
  }
  return false;
}

function checkpointOf(
  { passing, at }: Reading,
  race: StoredRace | undefined,
  course: Course | null,
  windows: BounceWindows,
): string | null {
  const choice = passing.checkpoint_choice;
  if (!choice) return passing.checkpoint_token;
  if (isValidatedByHand(passing)) return race ? placeByHand(race, passing) : passing.checkpoint_token;
  // In a laps race the operator types whom he sees at the lap gate, however short the last sector is.
  const isAtGate = isFloating(passing) && race?.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
  if (isAtGate) return course?.nextCheckpoint(choice, at) ?? null;
  const justPassed = isFloating(passing)
    ? windows.justPassed(at)
    : choice.find((token) => windows.isOpenAt(token, at) || windows.isStillThere(token, at));
  return justPassed ?? course?.nextCheckpoint(choice, at) ?? choice[0] ?? null;
}

/** Typed by the operator when somebody came by, wherever that was. */
const isFloating = ({ checkpoint_choice }: StoredPassing) => checkpoint_choice?.length === 0;

/** A reading of nobody: its chip or bib is unknown. */
export function withoutParticipant(passing: StoredPassing): StoredPassing {
  const checkpointToken = passing.checkpoint_choice?.[0] ?? passing.checkpoint_token;
  const status = statusBeforeOwner(passing, checkpointToken) ?? PASSING_STATUS.ORPHAN;
  return withVerdict(passing, null, checkpointToken, { status });
}

/** The first rule that fits decides. */
function judge(
  reading: Reading,
  checkpointToken: string | null,
  race: StoredRace | undefined,
  course: Course | null,
  windows: BounceWindows,
  isTwin: boolean,
): Verdict {
  const { passing, at } = reading;
  if (isValidatedByHand(passing) && course) return course.takeByHand(reading, checkpointToken);
  const settled = statusBeforeOwner(passing, checkpointToken);
  if (settled) return refuse(settled);
  if (!race || !course) return refuse(PASSING_STATUS.NO_RACE);
  if (!checkpointToken || !course.hasCheckpoint(checkpointToken)) return refuse(PASSING_STATUS.WRONG_RACE);
  if (isClosed(passing, race.race_token)) return refuse(PASSING_STATUS.RACE_CLOSED);
  if (course.startedAt === null || !(at >= course.startedAt)) return refuse(PASSING_STATUS.TIME_INVALID);
  if (course.isAfterCutoff(reading, checkpointToken)) return refuse('AFTER_CUTOFF');

  if (isTwin) return refuse(PASSING_STATUS.BOUNCED_BY_CHECKPOINT);
  const bounced = windows.statusOf(passing.device_token, checkpointToken, at);
  const mayReplace = course.isReplaceable(checkpointToken, at) && !isFloating(passing);
  if (bounced && !mayReplace) return refuse(bounced);
  const isStillThere = !isTyped(passing) && windows.isStillThere(checkpointToken, at);
  return course.take(reading, checkpointToken, isStillThere);
}

const refuse = (status: string): Verdict => ({ status });

/** What the operator and the gates say, whoever was read. */
function statusBeforeOwner(passing: StoredPassing, checkpointToken: string | null): string | null {
  if (isValidatedByHand(passing)) return PASSING_STATUS.VALIDATED_BY_USER;
  if (SET_BY_OPERATOR.has(passing.status)) return passing.status;
  if (isClosed(passing, passing.device_token)) return PASSING_STATUS.DEVICE_CLOSED;
  return isClosed(passing, checkpointToken) ? PASSING_STATUS.CHECKPOINT_CLOSED : null;
}

/** These stay until the operator changes them. */
const SET_BY_OPERATOR = new Set<string>([PASSING_STATUS.INVALIDATED_BY_USER, PASSING_STATUS.RE_PROCESSED]);

function isClosed(passing: StoredPassing, gate: string | null): boolean {
  return gate !== null && (passing.closed_gates?.includes(gate) ?? false);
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
  if (passing.status === PASSING_STATUS.INVALIDATED_BY_USER) return passing;
  if (!start) {
    const verdict = { status: PASSING_STATUS.INVALIDATED_BY_POLICY, lap_id: passing.lap_id ?? undefined };
    return withVerdict(passing, raceToken, passing.checkpoint_token, verdict);
  }
  const placed = passing.timestamp === start.timestamp ? passing : { ...passing, timestamp: start.timestamp };
  return withVerdict(placed, raceToken, start.checkpoint_token, { status: start.status, lap_id: 0 });
}

function statusOf(participant: StoredParticipant, course: Course | null, passings: StoredPassing[]): string {
  if (isOfficialStatus(participant.status)) return participant.status as string;
  const since = participant.not_started_since;
  const isNews = (passing: StoredPassing) =>
    isCounted(passing.status) &&
    !isSyntheticStart(passing) &&
    isLater(passing.counted_as ?? passing.passing_token, since!);
  const isHeldBack = since != null && !passings.some(isNews);
  if (isHeldBack || !course) return PARTICIPANT_STATUS.NOT_STARTED;
  return course.participantStatus();
}
