import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { participantStartMillis } from '../../renderer/domain/results/builderPrimitives';
import type { StoredParticipant, StoredRace } from '../storage/records';

/** So late the gun may have been noted, or so wrong be a reader's clock: who was read then has started with it. */
export const EARLY_MS = 10_000;
export const isJustBefore = (at: number, start: number | null): boolean =>
  start !== null && at < start && at >= start - EARLY_MS;

/** Start of a participant's clock in a classical race, as its results measure it. */
export const ownStart = (race: StoredRace, participant: StoredParticipant): number | null =>
  participantStartMillis(wallClockMillis(race.start_timestamp), participant.individual_start_time);

/** When his wave starts: as much after the gun as its time difference takes off. One that is added moves no start. */
export function waveStart(
  race: StoredRace,
  participant: StoredParticipant,
  groupOffsetSeconds: number,
): number | null {
  const start = ownStart(race, participant);
  if (start === null || participant.individual_start_time) return start;
  return start + Math.max(0, -groupOffsetSeconds * 1000);
}
