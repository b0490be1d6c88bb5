import { decimalText } from '../../domain/formats/pageLocale';

/** A slice of a donut chart and its row in the legend. */
export interface ChartItem {
  id: string;
  label: string;
  value: number;
  color: string;
  /** From 0 to 100. */
  percentage: number;
  /** Shows the item only in the legend, because its members also belong to other slices. */
  excludeFromChart?: boolean;
  tooltip?: string;
}

/** A count from the backend. */
export interface SummaryRow {
  value?: string | null;
  count?: number | null;
}

export function shareOf(count: number, total: number): number {
  return total > 0 ? (count / total) * 100 : 0;
}

/** Rounds percentages, such as "12%". Below ten percent there is one decimal, such as "4.5%". */
export function percentageText(percentage: number): string {
  if (!Number.isFinite(percentage)) return '0%';
  return `${decimalText(percentage, percentage < 10 ? 1 : 0)}%`;
}
