import { atTimeOfDay, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { StoredParticipant, StoredRace } from '../storage/records';

/**
 * Start of a participant's clock in a classical race: the gun, or the participant's own start time on the day of the
 * gun, whatever the race's start mode says.
 */
export function ownStart(race: StoredRace, participant: StoredParticipant): number | null {
  const gun = wallClockMillis(race.start_timestamp);
  if (gun === null || !participant.individual_start_time) return gun;
  return atTimeOfDay(gun, participant.individual_start_time);
}
