import { decimalText } from '../../domain/formats/pageLocale';

/** A slice of a donut chart, which is also an item of its legend. */
export interface ChartItem {
  id: string;
  label: string;
  value: number;
  color: string;
  /** From 0 to 100. */
  percentage: number;
  /**
   * Whether the item appears only in the legend. This is needed if its participants are also counted in other slices.
   */
  excludeFromChart?: boolean;
  tooltip?: string;
}

/** The number of participants with a certain value, as counted by the backend. */
export interface SummaryRow {
  value?: string | null;
  count?: number | null;
}

export function shareOf(count: number, total: number): number {
  return total > 0 ? (count / total) * 100 : 0;
}

/** Formats a percentage, such as "12%". Percentages below ten have one decimal, such as "4.5%". */
export function percentageText(percentage: number): string {
  if (!Number.isFinite(percentage)) return '0%';
  return `${decimalText(percentage, percentage < 10 ? 1 : 0)}%`;
}
