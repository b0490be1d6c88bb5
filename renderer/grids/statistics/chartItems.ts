import { decimalText } from '../../domain/formats/pageLocale';

/** A slice of a donut chart and its row in the legend. */
export interface ChartItem {
  id: string;
  label: string;
  value: number;
  color: string;
  /** From 0 to 100. */
  percentage: number;
  /** Hides the slice but keeps the legend row. For items whose members also belong to other slices. */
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

/** For example "12%", and "4.5%" with one decimal below ten percent. */
export function percentageText(percentage: number): string {
  if (!Number.isFinite(percentage)) return '0%';
  return `${decimalText(percentage, percentage < 10 ? 1 : 0)}%`;
}
