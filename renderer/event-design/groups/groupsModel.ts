/*
 * Converts groups between grid rows and the input for saving, and prepares the participant counts
 * for the donut chart. An edited row is cleaned by `normalizeGroupRow` and reduced by
 * `toGroupInput` before it is sent. The chart items are built separately, by matching the labels
 * in the summary with those in the group list.
 */
import type { Theme } from '@mui/material/styles';
import type { FormInput } from '../../domain/contracts/formInput';
import type { Group, SaveGroupInput } from '../../domain/generated/records';
import { normalizeRankingExclusions } from '../../domain/rules/participantGroupRules';
import { NO_GROUP_KEY } from '../../domain/rules/participantStatistics';
import { shareOf, type ChartItem, type SummaryRow } from '../../grids/statistics/chartItems';
import { bucketColor } from '../../grids/statistics/demographics';
import type { EditableRow } from '../editable-grid/useEditableRows';

export type GroupRow = Group & EditableRow;

export const BLANK_GROUP: Group = {
  label: null,
  time_difference: 0,
  ranking_exclusions: [],
  is_rankable: false,
};

/** An invalid time difference becomes 0. */
export function normalizeGroupRow(row: GroupRow): GroupRow {
  // `Number` ignores surrounding spaces, so " -240 " gives -240. "12,5" gives NaN and "-2.5" is
  // not an integer, so both become 0.
  const seconds = Number(row.time_difference);
  return {
    ...row,
    label: row.label?.trim() || null,
    time_difference: Number.isInteger(seconds) ? seconds : 0,
    ranking_exclusions: normalizeRankingExclusions(row),
  };
}

/** Omits `is_rankable` if the stored group does not have this field. */
export function toGroupInput({
  time_difference,
  ranking_exclusions,
  is_rankable,
}: GroupRow): FormInput<SaveGroupInput, 'label'> {
  // The label is left out, so the caller has to send it separately. Null becomes undefined, which
  // JSON drops.
  return { time_difference, ranking_exclusions, is_rankable: is_rankable ?? undefined };
}

export function groupLabelColor({ time_difference }: Group, { palette: { groupsColors } }: Theme): string {
  // Catches both a missing difference and 0.
  if (!time_difference) return groupsColors.neutral;
  return time_difference > 0 ? groupsColors.timeAdds : groupsColors.timeSubstracts;
}

interface Assignation {
  groups: readonly Group[];
  summary: readonly (SummaryRow | null)[];
  total: number;
  notAssignedLabel: string;
  theme: Theme;
}

const groupAssignationKey = (label: string) => label.toUpperCase();

/** Counts the members of each group, largest group first. Participants without a group come last. */
export function buildGroupAssignationItems({
  groups,
  summary,
  total,
  notAssignedLabel,
  theme,
}: Assignation): ChartItem[] {
  const labels = groups.map(({ label }) => label?.trim() ?? '');
  // Each known group starts at 0 under its upper-case key and keeps the spelling of the group
  // list, so "WAVE" in the summary is counted under "Wave".
  const counted = new Map(labels.map((label) => [groupAssignationKey(label), { label, value: 0 }]));
  let notAssigned = 0;
  for (const row of summary) {
    const label = row?.value?.trim() ?? '';
    const count = Math.max(0, row?.count ?? 0);
    const key = groupAssignationKey(label);
    // A label that is missing from the group list still gets its own entry, with the spelling
    // found first.
    const known = counted.get(key) ?? { label, value: 0 };
    if (label === '' || label === NO_GROUP_KEY) notAssigned += count;
    else counted.set(key, { ...known, value: known.value + count });
  }

  // Equal counts are ordered by label, which keeps the order steady.
  const items = [...counted]
    .map(([id, item]) => ({ id, ...item, color: bucketColor(theme, `group:${id}`) }))
    .sort((a, b) => b.value - a.value || a.label.localeCompare(b.label));
  const rest = {
    id: '__NOT_ASSIGNED__',
    label: notAssignedLabel,
    value: notAssigned,
    color: theme.palette.text.secondary,
  };
  // `rest` is added after sorting, so it stays last even if it is the largest. Entries with no
  // members are dropped, including a group without a label.
  return [...items, rest]
    .filter(({ value }) => value > 0)
    .map((item) => ({ ...item, percentage: shareOf(item.value, total) }));
}
