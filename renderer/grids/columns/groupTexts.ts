import { getGroupRankEntries, getParticipantGroupIds } from '../../domain/rules/participantGroupRules';
import type { ParticipantFields, ResultFields } from './columnRows';

/** A participant's groups, the primary one marked when there are several: "A (primary), B". */
export function formatParticipantGroups(row: ParticipantFields, label = 'primary'): string {
  const groupIds = getParticipantGroupIds(row);
  if (groupIds.length < 2) return groupIds.join('');
  const primary = row.primary_group_id ?? row.group_id;
  return groupIds.map((id) => (id === primary ? `${id} (${label})` : id)).join(', ');
}

/** The ranks of a result within its groups: "A #2, B #1". */
export function formatGroupRanks(row: ResultFields): string {
  return getGroupRankEntries(row)
    .map(({ group_id, rank }) => `${group_id} #${rank}`)
    .join(', ');
}
