import { decimalText } from '../../domain/formats/pageLocale';

/** A slice of a donut chart, which is also an item of its legend. */
export interface ChartItem {
  id: string;
  label: string;
  value: number;
  color: string;
  /** From 0 to 100. */
  percentage: number;
  /** Needed if the item's participants are also counted in other slices. */
  excludeFromChart?: boolean;
  tooltip?: string;
}

export interface SummaryRow {
  value?: string | null;
  count?: number | null;
}

export function shareOf(count: number, total: number): number {
  return total > 0 ? (count / total) * 100 : 0;
}

/** Percentages below ten have one decimal, such as "4.5%". */
export function percentageText(percentage: number): string {
  if (!Number.isFinite(percentage)) return '0%';
  return `${decimalText(percentage, percentage < 10 ? 1 : 0)}%`;
}
