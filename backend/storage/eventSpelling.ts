import { applyNameCase, labelKey } from '../../renderer/domain/formats/nameCase';
import type { Participant } from '../../renderer/domain/generated/records';
import type { EventStore } from './eventStore';
import { isSameValue } from './recordChanges';
import type { StoredParticipant } from './records';

type Grouped = Pick<Participant, 'group_id' | 'group_ids' | 'age_group'>;
type Labels = ReadonlyMap<string, unknown>;

/** Finds a label, ignoring letter case and blanks. */
export const labelLike = (labels: Labels, text: string): string | undefined =>
  [...labels.keys()].find((label) => labelKey(label) === labelKey(text));

/**
 * Returns the first spelling of a group's label. Labels that differ only in letter case or blanks mean the same group.
 */
function spellingOf(defined: Labels): (label: string) => string {
  const byLetters = new Map([...defined.keys()].map((label) => [labelKey(label), label]));
  // An older event may have two groups whose labels differ only in letter case or blanks. Both keep their spelling.
  const spelled = new Map([...defined.keys()].map((label) => [label, label]));
  return (text) => {
    const known = spelled.get(text);
    if (known !== undefined) return known;
    const label = byLetters.get(labelKey(text)) ?? applyNameCase(text, 'NONE');
    byLetters.set(labelKey(text), label);
    spelled.set(text, label);
    return label;
  };
}

/**
 * Groups are looked up exactly as written. A participant's group is therefore spelled as in the event's list of groups.
 * If the list does not contain the group, the spelling of its first member is used.
 */
export function eventSpelling(
  store: EventStore,
  groups: Labels = store.groups,
  ageGroups: Labels = store.ageGroups,
): <Fields extends Grouped>(fields: Fields) => Fields {
  const [group, ageGroup] = [spellingOf(groups), spellingOf(ageGroups)];
  for (const { group_id, group_ids, age_group } of store.participants.values()) {
    if (group_id) group(group_id);
    group_ids?.forEach(group);
    if (age_group) ageGroup(age_group);
  }
  return (fields) => {
    const { group_id, group_ids, age_group } = fields;
    return {
      ...fields,
      ...(group_id && { group_id: group(group_id) }),
      ...(group_ids && { group_ids: [...new Set(group_ids.map(group))] }),
      ...(age_group && { age_group: ageGroup(age_group) }),
    };
  };
}

/** Returns corrected copies of the participants whose groups are spelled differently. */
export function withCorrectedSpelling(
  store: EventStore,
  groups?: Labels,
  ageGroups?: Labels,
): StoredParticipant[] {
  const spelled = eventSpelling(store, groups, ageGroups);
  return [...store.participants.values()].flatMap((participant) => {
    const { group_id, group_ids, age_group } = participant;
    const right = spelled({ group_id, group_ids, age_group });
    return isSameValue({ group_id, group_ids, age_group }, right) ? [] : { ...participant, ...right };
  });
}
