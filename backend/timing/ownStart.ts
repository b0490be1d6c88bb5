import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { participantStartMillis } from '../../renderer/domain/results/builderPrimitives';
import type { StoredParticipant, StoredRace } from '../storage/records';

/** Start of a participant's clock in a classical race, as its results measure it. */
export const ownStart = (race: StoredRace, participant: StoredParticipant): number | null =>
  participantStartMillis(wallClockMillis(race.start_timestamp), participant.individual_start_time);
