import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { participantStartMillis } from '../../renderer/domain/results/builderPrimitives';
import type { StoredParticipant, StoredRace } from '../storage/records';

/**
 * Participants who are read at the start less than this long before the gun are treated as having started with the gun.
 * The gun time may have been noted a little late, or the clock of a reader may be wrong.
 */
export const EARLY_MS = 10_000;
export const isJustBefore = (at: number, start: number | null): boolean =>
  start !== null && at < start && at >= start - EARLY_MS;

/** When a participant's clock starts in a classical race. The results use the same time. */
export const ownStart = (race: StoredRace, participant: StoredParticipant): number | null =>
  participantStartMillis(wallClockMillis(race.start_timestamp), participant.individual_start_time);

/**
 * A negative time difference of the group is the delay of the wave after the gun. A positive time difference does not
 * move the start.
 */
export function waveStart(
  race: StoredRace,
  participant: StoredParticipant,
  groupOffsetSeconds: number,
): number | null {
  const start = ownStart(race, participant);
  if (start === null || participant.individual_start_time) return start;
  return start + Math.max(0, -groupOffsetSeconds * 1000);
}
