import { decimalText } from '../../domain/formats/pageLocale';

/** One part of a donut and its line in the legend. */
export interface ChartItem {
  id: string;
  label: string;
  value: number;
  color: string;
  /** 0 to 100. */
  percentage: number;
  /** Listed, but not drawn: its members are counted in other parts too. */
  excludeFromChart?: boolean;
  tooltip?: string;
}

/** Counts as the backend sums them up. */
export interface SummaryRow {
  value?: string | null;
  count?: number | null;
}

export function shareOf(count: number, total: number): number {
  return total > 0 ? (count / total) * 100 : 0;
}

/** 12%, but 4.5%: below ten the decimals tell parts apart. */
export function percentageText(percentage: number): string {
  if (!Number.isFinite(percentage)) return '0%';
  return `${decimalText(percentage, percentage < 10 ? 1 : 0)}%`;
}
