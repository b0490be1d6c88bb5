import { DAY, HOUR } from '../formats/calendar';
import { atTimeOfDay, instantOfWallClock, wallClockMillis } from '../formats/wallClock';
import type { Checkpoint, Participant, Passing, Race, RacePause } from '../generated/records';
import { PASSING_STATUS } from './domainConstants';

type TimedRace = Pick<Race, 'start_timestamp' | 'start_mode' | 'pauses'>;
type TimedParticipant = Pick<Participant, 'individual_start_time' | 'penalty_or_reward_time_seconds'>;
type CheckpointCorrection = Pick<Checkpoint, 'time_correction_seconds'> | null;

/** A moment as wall-clock milliseconds (`wallClockMillis`). Null if it is missing or invalid. */
type Moment = number | null;

/**
 * Measures how long a participant has been racing. Moments are wall-clock milliseconds, and durations are milliseconds.
 */
export type TimeTrialClock = {
  startMs: Moment;
  /** Group offset plus penalty or bonus. */
  adjustmentsMs: number;
  groupOffsetMs: number;
  /** Time since the start, without the race's pauses. */
  activeAt(moment: Moment, checkpoint?: CheckpointCorrection): number | null;
  /** Ignores the time corrections of checkpoints. */
  momentOf(active: number): Moment;
  /** The race time, including `adjustmentsMs`. */
  elapsedAt(moment: Moment, checkpoint?: CheckpointCorrection): number | null;
  /** The time that is compared with a cutoff. It ignores the group offset, because all groups have the same limit. */
  cutoffAt(moment: Moment, checkpoint?: CheckpointCorrection): number | null;
  durationBetween(
    from: Moment,
    to: Moment,
    fromCheckpoint?: CheckpointCorrection,
    toCheckpoint?: CheckpointCorrection,
    options?: { fromGun?: boolean },
  ): number | null;
};

export function buildIndividualStartUTC_V2(date: unknown, time = '00:00:00'): Date | null {
  const day = wallClockMillis(date);
  return day === null ? null : instantOfWallClock(atTimeOfDay(day, time));
}

export function effectiveStartUTC_V2(entry: { race: TimedRace; participant: TimedParticipant }): Date | null {
  const start = effectiveStart(entry.race, entry.participant);
  return start === null ? null : instantOfWallClock(start);
}

function effectiveStart(race: TimedRace, participant: TimedParticipant): Moment {
  const gun = wallClockMillis(race.start_timestamp);
  const ownStart = ownStartTime(race, participant);
  return gun !== null && ownStart ? individualStart(gun, ownStart) : gun;
}

/** If the time of day is more than 12 hours before the gun, the start is after midnight, on the next day. */
export function individualStart(gun: number, timeOfDay: string): number {
  const start = atTimeOfDay(gun, timeOfDay);
  return start < gun - 12 * HOUR ? start + DAY : start;
}

function ownStartTime(race: TimedRace, participant: TimedParticipant): string | null | undefined {
  return race.start_mode === 'INDIVIDUAL' ? participant.individual_start_time : null;
}

/**
 * The offset applies to intervals from the gun, unless the participant has an individual start time. It also applies to
 * intervals from a start passing that was created because the participant had no reading at the start.
 */
export function getGroupOffsetMillisForInterval(interval: {
  groupOffsetSec?: number | null;
  fromGun?: boolean;
  fromPassing?: Pick<Passing, 'status'> | null;
  individualStartTime?: string | null;
}): number {
  const holdsStart = interval.fromGun
    ? !interval.individualStartTime
    : interval.fromPassing?.status === PASSING_STATUS.SYNTHETIC_START_CREATED;
  return holdsStart ? secondsToMillis(interval.groupOffsetSec) : 0;
}

export function secondsToMillis(seconds: unknown): number {
  const millis = Math.round(Number(seconds) * 1000);
  return Number.isFinite(millis) ? millis : 0;
}

export function createTimeTrialClock(entry: {
  race: TimedRace;
  participant?: TimedParticipant;
  groupOffsetSec?: number | null;
}): TimeTrialClock {
  const { race, participant = {}, groupOffsetSec = 0 } = entry;
  const startMs = effectiveStart(race, participant);
  const individualStartTime = ownStartTime(race, participant);
  const groupOffsetMs = getGroupOffsetMillisForInterval({
    groupOffsetSec,
    fromGun: true,
    individualStartTime,
  });
  const penaltyMs = secondsToMillis(participant.penalty_or_reward_time_seconds);
  const adjustmentsMs = groupOffsetMs + penaltyMs;
  const pauses = mergePauses(race.pauses, startMs);

  function activeAt(moment: Moment, checkpoint?: CheckpointCorrection): number | null {
    if (startMs === null || moment === null) return null;
    const correction = secondsToMillis(checkpoint?.time_correction_seconds);
    return moment - startMs - pausedUntil(moment, pauses) + correction;
  }

  function activePlus(adjustment: number, moment: Moment, checkpoint?: CheckpointCorrection): number | null {
    const active = activeAt(moment, checkpoint);
    return active === null ? null : active + adjustment;
  }

  return {
    startMs,
    adjustmentsMs,
    groupOffsetMs,
    activeAt,
    momentOf(active) {
      if (startMs === null) return null;
      const isBefore = ({ begin, end }: Pause, moment: number) => begin < moment && end < Infinity;
      return pauses.reduce(
        (moment, pause) => (isBefore(pause, moment) ? moment + pause.end - pause.begin : moment),
        startMs + active,
      );
    },
    elapsedAt: (moment, checkpoint) => activePlus(adjustmentsMs, moment, checkpoint),
    cutoffAt: (moment, checkpoint) => activePlus(penaltyMs, moment, checkpoint),
    durationBetween(from, to, fromCheckpoint, toCheckpoint, { fromGun = false } = {}) {
      if (from === null || to === null || to < from) return null;
      const begin = activeAt(from, fromCheckpoint);
      const end = activeAt(to, toCheckpoint);
      if (begin === null || end === null || end < begin) return null;

      const duration = end - begin + (fromGun ? groupOffsetMs : 0);
      return duration >= 0 ? duration : null;
    },
  };
}

type Pause = { begin: number; end: number };

/** Merges overlapping pauses. A pause without an end is still running. */
function mergePauses(racePauses: RacePause[] | null | undefined, startMs: Moment): Pause[] {
  if (!Array.isArray(racePauses)) return [];

  const pauses = racePauses
    .flatMap((pause) => readPause(pause, startMs) ?? [])
    .sort((first, second) => first.begin - second.begin);

  const merged: Pause[] = [];
  for (const pause of pauses) {
    const previous = merged.at(-1);
    if (previous && pause.begin <= previous.end) previous.end = Math.max(previous.end, pause.end);
    else merged.push(pause);
  }
  return merged;
}

function readPause(pause: RacePause, startMs: Moment): Pause | null {
  const begin = wallClockMillis(pause.start_ts);
  const end = pause.end_ts ? wallClockMillis(pause.end_ts) : Infinity;
  if (begin === null || end === null) return null;

  const clipped = { begin: Math.max(begin, startMs ?? -Infinity), end };
  return clipped.end > clipped.begin ? clipped : null;
}

function pausedUntil(moment: number, pauses: readonly Pause[]): number {
  let paused = 0;
  for (const { begin, end } of pauses) {
    if (begin >= moment) break;
    paused += Math.min(moment, end) - begin;
  }
  return paused;
}
