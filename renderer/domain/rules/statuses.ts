import { valuesNamed } from './valuesNamed';

export const ParticipantStatus = valuesNamed('NOT_STARTED', 'IN_RACE', 'FINISH', 'DNS', 'DNF', 'DSQ', 'DNQ');

/** The statuses that take a participant out of the race. */

export const OUT_OF_RACE_STATUSES = Object.freeze([
  ParticipantStatus.DNS,
  ParticipantStatus.DNF,
  ParticipantStatus.DSQ,
  ParticipantStatus.DNQ,
]);
