import type { Group } from '../../domain/generated/records';
import {
  getParticipantGroupIds,
  getParticipantRankingExclusions,
  type GroupMember,
  type RankingExclusion,
} from '../../domain/rules/participantGroupRules';

/** A group's code, or a group record of the event. */
export type GroupEntry =
  string | (Pick<Group, 'time_difference'> & { code?: string | null; label?: string | null });

export function groupEntryKey(entry: GroupEntry | null | undefined): string {
  if (typeof entry === 'string') return entry.trim();
  return (entry?.code ?? entry?.label ?? '').trim();
}

export function participantGroupEntries(participant: GroupMember): GroupEntry[] {
  return getParticipantGroupIds(participant).map((id) => ({ code: id, label: id }));
}

/** Omits `group_ids` if the stored participant has none and the selection has not changed. */
export function buildGroupMembershipPatch(
  participant: GroupMember | null | undefined,
  selected: readonly GroupEntry[],
  primary: GroupEntry | null | undefined,
): { group_id: string | null; group_ids?: string[] } {
  const groupIds = [...new Set(selected.map(groupEntryKey))].filter((key) => key !== '');
  const group_id = groupEntryKey(primary) || null;
  const keepsPrimaryOnly =
    participant != null &&
    participant.group_ids == null &&
    isSameSet(getParticipantGroupIds(participant), groupIds);
  return keepsPrimaryOnly ? { group_id } : { group_id, group_ids: groupIds };
}

function isSameSet(a: readonly string[], b: readonly string[]): boolean {
  return a.length === b.length && a.every((entry) => b.includes(entry));
}

function groupsRankingExclusions(
  groupIds: readonly string[],
  definitions: readonly Group[],
): RankingExclusion[] {
  return getParticipantRankingExclusions({ group_ids: [...groupIds] }, definitions);
}

export const RANKING_EXCLUSION_LABELS: Readonly<Record<RankingExclusion, string>> = {
  OVERALL: 'Overall',
  GENDER: 'Gender',
  AGE_GROUP: 'Age group',
};

/**
 * Returns the primary group's time difference in seconds, and the rankings from which the groups exclude the
 * participant.
 */
export function groupTimingOf(
  groups: readonly GroupEntry[],
  primary: GroupEntry | null | undefined,
  definitions: readonly Group[],
): { seconds: number; exclusions: RankingExclusion[] } {
  const primaryKey = groupEntryKey(primary);
  const definition = definitions.find((candidate) => groupEntryKey(candidate) === primaryKey);
  return {
    seconds: Number(definition?.time_difference) || 0,
    exclusions: groupsRankingExclusions(groups.map(groupEntryKey), definitions),
  };
}

export interface GroupSelection {
  groups: GroupEntry[];
  primary: GroupEntry | null;
}

/** Turns typed names into entries. A single group becomes the primary group. */
export function changedSelection(
  chosen: readonly GroupEntry[],
  primary: GroupEntry | null | undefined,
): GroupSelection {
  const byKey = new Map<string, GroupEntry>();
  for (const entry of chosen) {
    const key = groupEntryKey(entry);
    if (key !== '') byKey.set(key, typeof entry === 'string' ? { code: key, label: key } : entry);
  }
  const groups = [...byKey.values()];
  const kept = byKey.get(groupEntryKey(primary));
  return { groups, primary: kept ?? (groups.length === 1 ? groups[0]! : null) };
}

/** Every participant with groups needs a primary group, because its time difference applies to them. */
export function lacksPrimaryGroup({ groups, primary }: GroupSelection): boolean {
  const key = groupEntryKey(primary);
  return groups.length > 0 && !groups.some((entry) => groupEntryKey(entry) === key);
}
