import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { participantStartMillis } from '../../renderer/domain/results/builderPrimitives';
import type { StoredParticipant, StoredRace } from '../storage/records';

/** Start of a participant's clock in a classical race, as its results measure it. */
export const ownStart = (race: StoredRace, participant: StoredParticipant): number | null =>
  participantStartMillis(wallClockMillis(race.start_timestamp), participant.individual_start_time);

/** When his wave starts: as much after the gun as its time difference takes off. */
export function waveStart(
  race: StoredRace,
  participant: StoredParticipant,
  groupOffsetSeconds: number,
): number | null {
  const start = ownStart(race, participant);
  const offset = participant.individual_start_time ? 0 : groupOffsetSeconds * 1000;
  return start === null ? null : start - offset;
}
