import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import {
  CHECKPOINT_TYPE,
  PARTICIPANT_STATUS,
  PASSING_STATUS,
} from '../../renderer/domain/rules/domainConstants';
import { createTimeTrialClock } from '../../renderer/domain/rules/raceTimeCalculation';
import type { PassingStatus } from '../../renderer/domain/rules/statuses';
import { isTyped } from '../storage/readingIndex';
import type { FormerDevice, StoredCheckpoint, StoredParticipant, StoredRace } from '../storage/records';
import {
  isAt,
  isClosed,
  isCounted,
  isValidatedByHand,
  type Course,
  type Decision,
  type Reading,
  type Verdict,
} from './course';
import { bounceMillis, CROSSING_MS, Crossings } from './crossings';
import { ValidatedCrossings } from './validatedCrossings';

interface LapsInput {
  race: StoredRace;
  participant: StoredParticipant;
  checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  devices: ReadonlyMap<string, FormerDevice>;
  groupOffsetSeconds: number;
}

/** Wall-clock milliseconds. Null while the flag is not shown. */
export function flagShownAt(race: StoredRace): number | null {
  const isShown = race.checkered_by && race.checkered_virtual_lap != null;
  return isShown ? wallClockMillis(race.checkered_at_ts) : null;
}

/** Decisions from before the start were made in a rehearsal. */
export function isSinceStart({ start_timestamp }: StoredRace, moment: string | null | undefined): boolean {
  const at = wallClockMillis(moment);
  return at !== null && at >= (wallClockMillis(start_timestamp) ?? -Infinity);
}

export function lapsCourse(input: LapsInput): Course {
  const { race, participant, checkpoints } = input;
  const entries = race.checkpoints ?? [];
  const clock = createTimeTrialClock({ race, participant, groupOffsetSec: input.groupOffsetSeconds });
  // A negative time difference of a group is the delay of its wave after the gun.
  const startedAt = clock.startMs === null ? null : clock.startMs + Math.max(0, -clock.groupOffsetMs);
  const flagAt = flagShownAt(race);
  const finishedAt = isSinceStart(race, race.finished_at) ? wallClockMillis(race.finished_at) : null;
  const isWinner = flagAt !== null && race.checkered_by === participant.participant_token;
  const endsAtTargetLap = Boolean(race.target_laps) && !race.fixed_laps_checkered_on_winner;
  const endsAtFlag = flagAt !== null && !endsAtTargetLap && !race.cutoff_enforced;
  const firstFlagAt = Math.min(flagAt ?? Infinity, wallClockMillis(race.flag_moved_from) ?? Infinity);

  let openLap = 1;
  let awaitsInitialCrossing =
    Boolean(race.initial_finish_crossing) && !participant.tt_initial_section_missing;
  let lastEntry = -1;
  let countedSomething = false;
  let hasSeenFlag = false;
  let hasLeftGate = false;
  /**
   * When each lap ended, in wall-clock milliseconds. If another reader reports the crossing again within three seconds,
   * the later time is used.
   */
  const lapEnds: number[] = [];

  const entryIndex = (checkpointToken: string | null) =>
    entries.findIndex((entry) => entry.checkpoint_token === checkpointToken);
  const isLapGate = (index: number) =>
    Boolean(entries[index]?.closes_lap) || entries[index]?.checkpoint_type === CHECKPOINT_TYPE.LAP_GATE;

  const crossings = new Crossings(checkpoints, input.devices);

  const isTargetReached = () => openLap > (race.target_laps || Infinity);

  /**
   * Whether the participant crossed the line once after the flag was first shown, and then stopped. They have finished,
   * even if a correction has moved the flag to a later time.
   */
  function hasStoppedAtFlag(): boolean {
    const hasSeenIt = (lapEnd: number | undefined) => lapEnd !== undefined && lapEnd >= firstFlagAt;
    return endsAtFlag && !hasLeftGate && hasSeenIt(lapEnds.at(-1)) && !hasSeenIt(lapEnds.at(-2));
  }

  function isOver(at: number): boolean {
    if (finishedAt !== null && at > finishedAt) return true;
    if (isTargetReached() || hasSeenFlag) return true;
    return flagAt !== null && at > flagAt && Boolean(race.cutoff_enforced);
  }

  /**
   * Whether the participant crosses the lap gate only because they started behind it. Such a crossing closes no lap.
   */
  function isStarting({ at, isStaying }: Reading, index: number): boolean {
    if (!isLapGate(index) || awaitsInitialCrossing) return false;
    const bounce = bounceMillis(checkpoints.get(entries[index]?.checkpoint_token ?? ''));
    return isStaying || at - startedAt! < bounce;
  }

  function count(status: PassingStatus, at: number, index: number, lap: number, closes: boolean): Verdict {
    const sectorSeq = entries[index]?.sector_seq ?? undefined;
    countedSomething = true;
    lastEntry = index;
    hasLeftGate = !closes;
    if (closes) {
      openLap = lap + 1;
      // Participants finish at their first crossing after the flag, unless everyone has to complete the target laps.
      // Participants who cross the line together with the winner have also seen the flag, even if they are read just
      // before the winner.
      const isWithWinner = lap >= race.checkered_virtual_lap!;
      if (endsAtFlag && at >= flagAt - (isWithWinner ? CROSSING_MS : 0)) hasSeenFlag = true;
      lapEnds.push(at);
    }
    return {
      status,
      lap_id: lap,
      virtual_lap: lap,
      lap_no: closes ? lap : undefined,
      closes_lap: closes,
      sector_seq: sectorSeq,
    };
  }

  function countInOpenLap(status: PassingStatus, at: number, index: number): Verdict {
    if (!awaitsInitialCrossing) return count(status, at, index, openLap, isLapGate(index));
    if (!isLapGate(index)) return count(status, at, index, 0, false);
    awaitsInitialCrossing = false;
    return { ...count(status, at, index, 0, false), tt_initial_section: true };
  }

  function nextCheckpoint(places: readonly string[]): string {
    const isPossible = (index: number) => isAt(places, entries[index]?.checkpoint_token);
    const next = entries.findIndex((_, index) => index > lastEntry && isPossible(index));
    return (entries[next] ?? entries.find((_, index) => isPossible(index)))?.checkpoint_token ?? '';
  }

  function isAfterCutoff({ at, places }: Reading): boolean {
    if (!race.cutoff_enforced || flagAt === null || at <= flagAt) return false;
    const raced = clock.cutoffAt(at, checkpoints.get(places as string));
    return (raced ?? 0) > (race.duration_limit_ms ?? 0);
  }

  function classify(
    reading: Reading,
    byHand: ValidatedCrossings,
    repeated: PassingStatus | undefined,
  ): Verdict {
    const { passing, at, places } = reading;
    const index = entryIndex(places as string);
    if (isValidatedByHand(passing)) {
      if (isTargetReached() || !byHand.counts(reading)) return { status: PASSING_STATUS.EOTR };
      return countInOpenLap(PASSING_STATUS.VALIDATED_BY_USER, at, index);
    }
    if (isClosed(passing, places as string)) return { status: PASSING_STATUS.CHECKPOINT_CLOSED };
    if (startedAt === null || !(at >= startedAt)) return { status: PASSING_STATUS.TIME_INVALID };
    if (isAfterCutoff(reading)) return { status: 'AFTER_CUTOFF' };
    if (repeated) return { status: repeated };
    if (isOver(at) || byHand.replacementOf(reading)) return { status: PASSING_STATUS.EOTR };
    if (!isTyped(passing) && isStarting(reading, index))
      return { status: PASSING_STATUS.BOUNCED_BY_CHECKPOINT };
    return countInOpenLap(PASSING_STATUS.VALID, at, index);
  }

  return {
    // A bib that was typed without a checkpoint counts at the lap gate, even if the participant passed another
    // checkpoint just before.
    placesOfTyped: entries.find((_, index) => isLapGate(index))?.checkpoint_token ?? [],

    decide(readings) {
      const byHand = new ValidatedCrossings(readings, checkpoints);
      return readings.map((given): Decision => {
        const repeated = isValidatedByHand(given.passing) ? null : crossings.repeated(given);
        const { places } = given;
        const place =
          typeof places === 'string'
            ? places
            : ((repeated?.first.places as string) ?? nextCheckpoint(places));
        const reading = place === places ? given : { ...given, places: place };
        const verdict = classify(reading, byHand, repeated?.status);
        if (isCounted(verdict.status)) crossings.begin(reading);
        // Another reader may report the same crossing a little later, after the flag was shown.
        else if (
          verdict.status === PASSING_STATUS.BOUNCED_BY_CHECKPOINT &&
          reading.at <= (lapEnds.at(-1) ?? NaN) + CROSSING_MS
        )
          lapEnds.splice(-1, 1, reading.at);
        return { checkpointToken: place || null, verdict };
      });
    },

    participantStatus() {
      if (!countedSomething) return PARTICIPANT_STATUS.NOT_STARTED;
      const isFinishedByCutoff = flagAt !== null && race.cutoff_enforced && race.cutoff_marks_finish;
      const isFinished =
        finishedAt !== null ||
        isWinner ||
        isTargetReached() ||
        hasSeenFlag ||
        hasStoppedAtFlag() ||
        isFinishedByCutoff;
      return isFinished ? PARTICIPANT_STATUS.FINISH : PARTICIPANT_STATUS.IN_RACE;
    },
  };
}
