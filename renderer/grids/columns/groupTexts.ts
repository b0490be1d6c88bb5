import { getGroupRankEntries, getParticipantGroupIds } from '../../domain/rules/participantGroupRules';
import type { ParticipantFields, ResultFields } from './columnRows';

/** A participant's groups, the primary one marked when there are several: "A (primary), B". */
export function formatParticipantGroups(row: ParticipantFields, label = 'primary'): string {
  const groupIds = getParticipantGroupIds(row);
  if (groupIds.length < 2) return groupIds.join('');
  const primary = row.primary_group_id ?? row.group_id;
  return groupIds.map((id) => (id === primary ? `${id} (${label})` : id)).join(', ');
}

/** Reads the groups of an exported list back. A text without the mark names a single group, commas and all. */
export function readParticipantGroups(
  text: string,
  label = 'primary',
): Pick<ParticipantFields, 'group_id' | 'group_ids'> {
  const mark = ` (${label})`;
  const labels = text.split(', ');
  const primary = labels.find((each) => each.endsWith(mark))?.slice(0, -mark.length);
  if (!primary || labels.length < 2) return { group_id: text };
  return { group_id: primary, group_ids: labels.map((each) => (each === primary + mark ? primary : each)) };
}

/** The ranks of a result within its groups: "A #2, B #1". */
export function formatGroupRanks(row: ResultFields): string {
  return getGroupRankEntries(row)
    .map(({ group_id, rank }) => `${group_id} #${rank}`)
    .join(', ');
}
