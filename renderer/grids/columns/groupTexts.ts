import { getGroupRankEntries, getParticipantGroupIds } from '../../domain/rules/participantGroupRules';
import type { ParticipantFields, ResultFields } from './columnRows';

/** Marks the primary group if there are several, as in "A (primary), B". */
export function formatParticipantGroups(row: ParticipantFields, label = 'primary'): string {
  const groupIds = getParticipantGroupIds(row);
  if (groupIds.length < 2) return groupIds.join('');
  const primary = row.primary_group_id ?? row.group_id;
  return groupIds.map((id) => (id === primary ? `${id} (${label})` : id)).join(', ');
}

/**
 * Parses imported groups, such as "A (primary), B". `labels` contains the word "primary" in all languages. If no group
 * is marked as primary, the whole text is the name of a single group, even if it contains commas.
 */
export function parseParticipantGroups(
  text: string,
  labels: readonly string[],
): Pick<ParticipantFields, 'group_id' | 'group_ids'> {
  const groups = text.split(', ');
  const mark = labels
    .map((label) => ` (${label})`)
    .find((each) => groups.some((group) => group.endsWith(each)));
  if (!mark || groups.length < 2) return { group_id: text };
  const isPrimary = (group: string) => group.endsWith(mark);
  const nameOf = (group: string) => (isPrimary(group) ? group.slice(0, -mark.length) : group);
  return { group_id: nameOf(groups.find(isPrimary)!), group_ids: groups.map(nameOf) };
}

/** For example "A #2, B #1". */
export function formatGroupRanks(row: ResultFields): string {
  return getGroupRankEntries(row)
    .map(({ group_id, rank }) => `${group_id} #${rank}`)
    .join(', ');
}
