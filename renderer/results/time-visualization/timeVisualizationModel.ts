import type { LapsRaceFields, ParticipantFields, SegmentTimesFields } from '../../grids/columns/columnRows';
import type { DemographicsSummary } from '../../grids/statistics/demographics';

export type TimeVisualizationRow = ParticipantFields & SegmentTimesFields & LapsRaceFields;

export interface TimesPage {
  offset?: number;
  limit?: number;
  items?: readonly TimeVisualizationRow[];
  total_count?: number;
  demographics?: DemographicsSummary | null;
  /** Includes laps that are not on this page. */
  lap_numbers?: readonly number[];
}

export type ViewMode = 'chart' | 'grid';

/** In rows. Each request also loads all previous rows again. */
export const CHART_LOAD_STEP = 150;

export function nextChartLimit(limit: number, total: number): number {
  return Math.max(limit, Math.min(limit + CHART_LOAD_STEP, total));
}

export interface TimesRequest {
  /** All pages of the same view, search and filter have the same key. */
  list: string;
  view: ViewMode;
  offset: number;
  limit: number;
}

export interface AcceptedPage {
  request: TimesRequest;
  page: TimesPage;
}

export function matchesRequest(page: TimesPage | null, { offset, limit }: TimesRequest): page is TimesPage {
  return page !== null && Number(page.offset) === offset && Number(page.limit) === limit;
}

/**
 * The previous rows stay visible if they are the requested page, or the first rows of the requested chart. Otherwise,
 * only the number of rows and the lap numbers are kept.
 */
export function pageWhileLoading(last: AcceptedPage | null, request: TimesRequest): TimesPage | null {
  if (last?.request.list !== request.list) return null;
  const isShown =
    request.view === 'chart' ? last.request.limit <= request.limit : matchesRequest(last.page, request);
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

/** Returns null if the counts of a laps race are invalid. The card then counts the loaded rows instead. */
export function selectTimeVisualizationDemographics(
  summary: DemographicsSummary | null,
  isTimeTrial: boolean,
) {
  return !isTimeTrial || isWellFormed(summary) ? summary : null;
}

export function lapOf(row: TimeVisualizationRow, number: number) {
  return row.laps?.find((lap) => lap?.lap_no === number) ?? undefined;
}
