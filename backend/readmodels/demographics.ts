/*
 * Counts participants by gender, age group and group, and turns a selected chart slice into a
 * participant filter. demographicsOf fills three counters in one pass and puts a participant
 * without a value under a placeholder key, so that nobody drops out of the rows.
 * demographicsFilter leaves the matching to the shared rule and accepts everyone when no value is
 * selected.
 */
import type { Participant, ValueCount } from '../../renderer/domain/generated/records';
import { getParticipantGroupIds } from '../../renderer/domain/rules/participantGroupRules';
import {
  matchesDemographics,
  NO_AGE_GROUP,
  NO_GROUP_KEY,
  type DemographicsMode,
} from '../../renderer/domain/rules/participantStatistics';
import type { StoredEvent } from '../storage/records';

export class ValueCounts {
  readonly #counts = new Map<string, number>();

  /**
   * Skips empty values, so a caller that wants them counted must pass a placeholder instead.
   */
  add(value: string | null | undefined): void {
    if (value) this.#counts.set(value, (this.#counts.get(value) ?? 0) + 1);
  }

  get rows(): ValueCount[] {
    return [...this.#counts].map(([value, count]) => ({ value, count }));
  }
}

/** Participants in several groups count in each of them. */
export function demographicsOf(participants: readonly Participant[]) {
  const genders = new ValueCounts();
  const ageGroups = new ValueCounts();
  const groups = new ValueCounts();
  for (const participant of participants) {
    genders.add(participant.gender?.trim() || 'UNKNOWN');
    // A value of only spaces trims to an empty string, which `??` would keep, so `||` is needed to
    // reach the placeholder.
    ageGroups.add(participant.age_group?.trim() || NO_AGE_GROUP);
    const memberships = getParticipantGroupIds(participant);
    for (const group of memberships.length > 0 ? memberships : [NO_GROUP_KEY]) groups.add(group);
  }
  // The group counts can add up to more than participantsCount: one participant in two groups adds
  // 2 there and 1 here.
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

/** Returns a filter for the slice that the operator selected in a chart. */
export function demographicsFilter(
  { demographics_mode, demographics_value }: DemographicsOptions,
  { gender_mapping }: StoredEvent,
): (participant: Participant) => boolean {
  if (!demographics_value) return () => true;
  const slice = { mode: demographics_mode as DemographicsMode, value: demographics_value };
  return (participant) => matchesDemographics(participant, slice, gender_mapping);
}
