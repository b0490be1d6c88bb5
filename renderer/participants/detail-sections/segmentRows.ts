/*
 * Prepares the segments of a result for the grid in two steps. `segmentsOfResult` takes them from
 * the result and marks the one that determines the group ranking. `segmentRows` then sorts them,
 * gives each an id and a display number, formats the clock times and clears the ranks of a
 * participant who is out of the race. Neither step modifies its input.
 */
import type { TFunction } from 'i18next';
import { formatWallClock, wallClockMillis } from '../../domain/formats/wallClock';
import type { SegmentTime } from '../../domain/results/classicalResults';
import {
  formatGroupOverrideNote,
  formatGroupRankedByLabel,
  getRaceOrderOverride,
} from '../../domain/results/competitionRanking';
import { compareNumbers, isOutOfRaceStatus } from '../../domain/results/resultRows';
import type { ParticipantResult } from './participantRaceDetail';

export interface ListedSegment extends SegmentTime {
  /** Set on the segment that determines the ranking of the participant's group. */
  group_race_order_override_tooltip?: string;
}

/** Also returns a note if one of the segments determines the ranking of the participant's group. */
export function segmentsOfResult(
  result: ParticipantResult | null | undefined,
  t: TFunction,
): { segments: ListedSegment[]; groupRanking: { label: string; note: string } | null } {
  const segments = result?.segments ?? [];
  const override = result && getRaceOrderOverride(result);
  // Covers a missing result as well as a group without an override. The segments are passed on
  // unmarked, and the null tells the caller to show no chip.
  if (!override?.applied) return { segments, groupRanking: null };
  // The result cannot be null here, because an applied override was read from it.
  const note = formatGroupOverrideNote(result!, t);
  return {
    segments: segments.map((segment) =>
      segment.segment_token === override.segmentToken
        ? { ...segment, group_race_order_override_tooltip: note }
        : segment,
    ),
    groupRanking: { label: formatGroupRankedByLabel(result!, t), note },
  };
}

export interface SegmentRow extends ListedSegment {
  /**
   * The segment token, or the position after sorting if there is none, such as 'segment-3' for the
   * third row.
   */
  id: string;
  /** Shown if the segment has no name. */
  display_order: number;
  /**
   * Time of day without fractions, or null if there is no readable timestamp.
   */
  start_clock: string | null;
  end_clock: string | null;
}

/** Sorts by start time. Segments that rank the whole race come last. */
export function segmentRows(
  segments: readonly ListedSegment[],
  participantStatus: string | null | undefined,
): SegmentRow[] {
  const isOut = isOutOfRaceStatus(participantStatus);
  // Sorts a copy, because `sort` works in place and would reorder the caller's array. The index is
  // the position after sorting: a first row whose order is null or 0 gets display number 1.
  return [...segments].sort(compareSegments).map((segment, index) => ({
    ...segment,
    id: segment.segment_token ?? `segment-${index + 1}`,
    segment_rank: isOut ? null : segment.segment_rank,
    display_order: segment.order || index + 1,
    start_clock: clockOfTimestamp(segment.start_timestamp),
    end_clock: clockOfTimestamp(segment.end_timestamp),
  }));
}

/**
 * Compares by three keys, and each `||` moves on to the next when the previous one ties. A normal
 * segment against one that ranks the whole race gives 0 - 1 = -1, so the normal one comes first
 * whatever the times are. A missing start or order counts as infinity and goes after the known
 * ones.
 */
function compareSegments(a: SegmentTime, b: SegmentTime): number {
  return (
    Number(a.race_order_segment) - Number(b.race_order_segment) ||
    compareNumbers(
      wallClockMillis(a.start_timestamp) ?? Infinity,
      wallClockMillis(b.start_timestamp) ?? Infinity,
    ) ||
    compareNumbers(a.order ?? Infinity, b.order ?? Infinity)
  );
}

/** HH:MM:SS */
function clockOfTimestamp(timestamp: string | null): string | null {
  const millis = wallClockMillis(timestamp);
  // Compares with null explicitly because 0 is a valid time. Characters 11 to 18 hold the time
  // after the date and its separator: '2026-05-01T10:30:00.250' gives '10:30:00'.
  return millis === null ? null : formatWallClock(millis).slice(11, 19);
}
