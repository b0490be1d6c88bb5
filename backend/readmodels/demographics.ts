import type { Participant, ValueCount } from '../../renderer/domain/generated/records';
import { getParticipantGroupIds } from '../../renderer/domain/rules/participantGroupRules';
import {
  matchesDemographics,
  NO_AGE_GROUP,
  NO_GROUP,
  type DemographicsMode,
} from '../../renderer/domain/rules/participantStatistics';
import type { StoredEvent } from '../storage/records';

/** How often each value occurs; blank ones are not counted. */
export class ValueCounts {
  readonly #counts = new Map<string, number>();

  add(value: string | null | undefined): void {
    if (value) this.#counts.set(value, (this.#counts.get(value) ?? 0) + 1);
  }

  get rows(): ValueCount[] {
    return [...this.#counts].map(([value, count]) => ({ value, count }));
  }
}

/** Participants by gender, age group and group; who is in several groups counts in each. */
export function demographicsOf(participants: readonly Participant[]) {
  const genders = new ValueCounts();
  const ageGroups = new ValueCounts();
  const groups = new ValueCounts();
  for (const participant of participants) {
    genders.add(participant.gender?.trim() || 'UNKNOWN');
    ageGroups.add(participant.age_group?.trim() || NO_AGE_GROUP);
    const memberships = getParticipantGroupIds(participant);
    for (const group of memberships.length > 0 ? memberships : [NO_GROUP]) groups.add(group);
  }
  return {
    participantsCount: participants.length,
    genderRows: genders.rows,
    ageGroupRows: ageGroups.rows,
    groupRows: groups.rows,
  };
}

export interface DemographicsOptions {
  demographics_mode?: string | null;
  demographics_value?: string | null;
}

/** The participants of the slice that the operator chose in a chart; without one, all. */
export function inDemographics(
  { demographics_mode, demographics_value }: DemographicsOptions,
  { gender_mapping }: StoredEvent,
): (participant: Participant) => boolean {
  if (!demographics_value) return () => true;
  const slice = { mode: demographics_mode as DemographicsMode, value: demographics_value };
  return (participant) => matchesDemographics(participant, slice, gender_mapping);
}
