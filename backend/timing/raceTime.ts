import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { PASSING_TYPE, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import { createTimeTrialClock, secondsToMillis } from '../../renderer/domain/rules/raceTimeCalculation';
import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { ownStart } from './ownStart';

interface Raced {
  passing: Pick<StoredPassing, 'timestamp' | 'type'>;
  race: StoredRace | undefined;
  participant: StoredParticipant | undefined;
  checkpoint: StoredCheckpoint | undefined;
  groupOffsetSeconds: number | null | undefined;
}

/** The race time is never stored, so new offsets and penalties apply immediately. */
export function raceTimeOf({
  passing,
  race,
  participant,
  checkpoint,
  groupOffsetSeconds,
}: Raced): number | null {
  const at = wallClockMillis(passing.timestamp);
  if (at === null || !race || !participant) return null;
  if (race.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL) {
    const clock = createTimeTrialClock({ race, participant, groupOffsetSec: groupOffsetSeconds });
    return clock.elapsedAt(at, checkpoint);
  }
  const start = ownStart(race, participant);
  if (start === null) return null;
  const time = at - start + (participant.individual_start_time ? 0 : secondsToMillis(groupOffsetSeconds));
  // The page treats 0 and negative times as invalid, but a synthetic start always has a valid time.
  return passing.type === PASSING_TYPE.SYSTEM ? Math.max(1, time) : time;
}
