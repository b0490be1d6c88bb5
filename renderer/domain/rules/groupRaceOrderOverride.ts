/** The part of a result row that tells whether its group is ranked by a segment of its own. */
export interface GroupRaceOrderRow {
  race_order_override_applied?: boolean | null;
  group_id?: string | null;
  group_race_order_segment_name?: string | null;
  group_race_order_segment_token?: string | null;
  group_race_time_millis?: number | null;
  group_pace?: string | null;
}

export interface GroupRaceOrderOverride {
  applied: boolean;
  groupId: string;
  segmentName: string;
  segmentToken: string;
  groupRaceTimeMillis: number | null;
  groupPace: string;
}

export function groupRaceOrderOverrideOf(row: GroupRaceOrderRow): GroupRaceOrderOverride {
  const groupId = row.group_id?.trim() ?? '';
  const segmentName = row.group_race_order_segment_name?.trim() ?? '';
  const time = row.group_race_time_millis;
  return {
    applied: row.race_order_override_applied === true && groupId !== '' && segmentName !== '',
    groupId,
    segmentName,
    segmentToken: row.group_race_order_segment_token?.trim() ?? '',
    groupRaceTimeMillis: typeof time === 'number' && Number.isFinite(time) ? time : null,
    groupPace: row.group_pace?.trim() ?? '',
  };
}

/** Tells which segment ranks the group; empty when the race's own order does. */
export function groupRaceOrderOverrideTooltip(
  row: GroupRaceOrderRow,
  translate: (key: string, values: { group: string; segment: string }) => string,
): string {
  const { applied, groupId, segmentName } = groupRaceOrderOverrideOf(row);
  if (!applied) return '';
  return translate('{{group}} group rankings use {{segment}} as race order segment', {
    group: groupId,
    segment: segmentName,
  });
}
