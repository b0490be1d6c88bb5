import { parseJsonText } from '../formats/parseJsonText';
import type { Group, GroupRank, Participant } from '../generated/records';

/** Some records store `group_ids` as a JSON string. */
export type GroupMember = {
  group_id?: Participant['group_id'];
  group_ids?: Participant['group_ids'] | string;
};

export type RankingExclusion = 'OVERALL' | 'GENDER' | 'AGE_GROUP';
const RANKING_EXCLUSION_SCOPES: readonly RankingExclusion[] = ['OVERALL', 'GENDER', 'AGE_GROUP'];

export function parseGroupIds(value: unknown): string[] {
  const list = parseJsonText(value);
  if (!Array.isArray(list)) return [];

  const labels = list.filter((entry) => typeof entry === 'string').map((entry) => entry.trim());
  return [...new Set(labels.filter((label) => label !== ''))];
}

export function getParticipantGroupIds(participant: GroupMember): string[] {
  const groupIds = parseGroupIds(participant.group_ids);
  const primaryGroupId = participant.group_id?.trim();
  if (primaryGroupId && !groupIds.includes(primaryGroupId)) groupIds.push(primaryGroupId);
  return groupIds;
}

export function isGroupRankable(group: Group): boolean {
  return group.is_rankable !== false;
}

/** If the event does not define the group, it only ranks participants who have it as their primary group. */
export function isParticipantGroupRankable(
  participant: GroupMember,
  label: string,
  groups?: readonly Group[] | null,
): boolean {
  const group = groups?.find((candidate) => candidate.label?.trim() === label);
  if (group) return isGroupRankable(group);
  return participant.group_id?.trim() === label;
}

/** Accepts any spelling. */
export function normalizeRankingExclusions(group: Group): RankingExclusion[] {
  const scopes = asArray(group.ranking_exclusions).map((scope) =>
    String(scope)
      .trim()
      .replace(/[\s-]+/g, '_')
      .toUpperCase(),
  );
  return RANKING_EXCLUSION_SCOPES.filter((scope) => scopes.includes(scope));
}

export function getParticipantRankingExclusions(
  participant: GroupMember,
  groups?: readonly Group[] | null,
): RankingExclusion[] {
  const groupIds = getParticipantGroupIds(participant);
  const ownGroups = asArray(groups).filter((group) => groupIds.includes(group.label?.trim() ?? ''));
  const excluded = new Set(ownGroups.flatMap(normalizeRankingExclusions));
  return RANKING_EXCLUSION_SCOPES.filter((scope) => excluded.has(scope));
}

export type GroupRankedRow = {
  group_id?: string | null;
  rankings?: { group_rank?: number | null; group_ranks?: GroupRank[] | null } | null;
};

export function getGroupRankEntries(row: GroupRankedRow): GroupRank[] {
  const { group_rank, group_ranks } = row.rankings ?? {};
  if (Array.isArray(group_ranks)) {
    return group_ranks.filter((entry) => entry.group_id?.trim() && isRank(entry.rank));
  }
  return row.group_id?.trim() && isRank(group_rank)
    ? [{ group_id: row.group_id, rank: Number(group_rank) }]
    : [];
}

/**
 * A participant who is still racing can already be ranked, because the segment that ranks a group can end before the
 * finish.
 */
export const isRankedInGroup = (row: GroupRankedRow): boolean => getGroupRankEntries(row).length > 0;

function isRank(rank: unknown): boolean {
  const number = Number(rank);
  return Number.isFinite(number) && number > 0;
}

type TimedGroupRow = GroupRankedRow & { race_time_millis?: number | null; pace?: string | null };

export type GroupRankingRow<Row extends TimedGroupRow> = Row & {
  /** The participant's primary group. `group_id` is the group in which this row is ranked. */
  primary_group_id: Row['group_id'];
  group_race_time_millis?: number | null;
  group_pace?: string | null;
  race_order_override_applied?: boolean;
};

/**
 * Returns a separate row for each group in which a participant is ranked. With a label, returns only the rows of that
 * group.
 */
export function projectGroupRankingRows<Row extends TimedGroupRow>(
  rows: readonly Row[],
  label?: string | null,
): GroupRankingRow<Row>[] {
  return rows.flatMap((row) =>
    getGroupRankEntries(row)
      .filter((entry) => !label || entry.group_id?.trim() === label.trim())
      .map((entry) => projectGroupRow(row, entry)),
  );
}

function projectGroupRow<Row extends TimedGroupRow>(row: Row, entry: GroupRank): GroupRankingRow<Row> {
  const ranked = {
    ...row,
    primary_group_id: row.group_id,
    group_id: entry.group_id,
    rankings: { ...row.rankings, group_rank: entry.rank },
  };
  if (entry.group_id?.trim() === row.group_id?.trim()) return ranked;

  // A group's own ranking segment applies only to participants who have it as their primary group. All other members
  // get their overall time.
  return {
    ...ranked,
    group_race_time_millis: row.race_time_millis,
    group_pace: row.pace,
    race_order_override_applied: false,
  };
}

/** Records come from JSON, so a field may contain anything. */
function asArray<Entry>(value: readonly Entry[] | null | undefined): readonly Entry[] {
  return Array.isArray(value) ? (value as readonly Entry[]) : [];
}
