import type { LapsRaceFields, ParticipantFields, SegmentTimesFields } from '../../grids/columns/columnRows';
import type { DemographicsSummary } from '../../grids/statistics/demographics';

/** A participant with the times of all segments, or of all laps. */
export type TimesRow = ParticipantFields & SegmentTimesFields & LapsRaceFields;

export interface TimesPage {
  offset?: number;
  limit?: number;
  items?: readonly TimesRow[];
  total_count?: number;
  demographics?: DemographicsSummary | null;
  /** The laps of the whole race, not only of these rows. */
  lap_numbers?: readonly number[];
}

export type ViewMode = 'chart' | 'grid';

/** Each request for the chart starts at the first row, and asks for this many more rows than the last one. */
export const CHART_LOAD_STEP = 150;

export function nextChartLimit(limit: number, total: number): number {
  return Math.max(limit, Math.min(limit + CHART_LOAD_STEP, total));
}

export interface TimesRequest {
  /** Identifies the list by view, search and filter. */
  list: string;
  view: ViewMode;
  offset: number;
  limit: number;
}

export interface AcceptedPage {
  request: TimesRequest;
  page: TimesPage;
}

export function isAnswerTo(page: TimesPage | null, { offset, limit }: TimesRequest): page is TimesPage {
  return page !== null && Number(page.offset) === offset && Number(page.limit) === limit;
}

/**
 * Returns what stays visible while a request is running: the same rows, a shorter list of the chart, or only the values
 * that apply to the whole list.
 */
export function pageWhileLoading(last: AcceptedPage | null, request: TimesRequest): TimesPage | null {
  if (last?.request.list !== request.list) return null;
  const isShown =
    request.view === 'chart' ? last.request.limit <= request.limit : isAnswerTo(last.page, request);
  const { total_count, lap_numbers } = last.page;
  return isShown ? last.page : { total_count, lap_numbers };
}

const isCount = (value: unknown) => typeof value === 'number' && Number.isFinite(value) && value >= 0;

function isWellFormed(summary: DemographicsSummary | null): boolean {
  const lists = [summary?.genderRows, summary?.ageGroupRows, summary?.groupRows];
  const isList = (rows: (typeof lists)[number]) =>
    rows instanceof Array && rows.every((row) => isCount(row?.count));
  return isCount(summary?.participantsCount) && lists.every(isList);
}

/**
 * Returns the counts for the demographics card, or null for a laps race without a valid summary. The card then counts
 * the loaded rows.
 */
export function selectTimeVisualizationDemographics(
  summary: DemographicsSummary | null,
  isTimeTrial: boolean,
) {
  return !isTimeTrial || isWellFormed(summary) ? summary : null;
}

export function lapOf(row: TimesRow, number: number) {
  return row.laps?.find((lap) => lap?.lap_no === number) ?? undefined;
}
