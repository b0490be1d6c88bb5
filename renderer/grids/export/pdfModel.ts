import type { GridFilterModel } from '../state/gridHandle';
import type { ExportHeader, ExportRow } from './gridExportData';

/** How a cell of a report may differ from the others; colours are red, green and blue from 0 to 255. */
export interface PdfCellStyle {
  fontStyle?: 'bold' | 'normal';
  /** In points. */
  fontSize?: number;
  fillColor?: [number, number, number];
  textColor?: [number, number, number];
}

export interface PdfAdditionalTable {
  title?: string;
  columns: readonly ExportHeader[];
  body: readonly ExportRow[];
}

/** One titled table of a report. */
export interface PdfSection {
  title: string;
  rows: readonly ExportRow[];
}

type Translate = (key: string) => string;

export interface GridStateSummary {
  filterModel: GridFilterModel;
  rowGrouping: readonly string[];
}

/** Adds what the grid searched, filtered and grouped by: `base ("anna smith" · Grouped by: gender)`. */
export function buildExportSubtitle(
  base: string | null | undefined,
  { filterModel, rowGrouping }: GridStateSummary,
  translate: Translate,
  { filterSummary = [] }: { filterSummary?: readonly string[] } = {},
): string {
  const searched = (filterModel.quickFilterValues ?? []).filter((word) => String(word).trim() !== '');
  const filters = filterModel.items.filter(({ field }) => field).map(describeFilter);
  const parts = [
    ...(searched.length > 0 ? [`${translate('Searched')}: "${searched.join(' ')}"`] : []),
    ...(filters.length > 0 ? [`${translate('Filters')}: ${filters.join('; ')}`] : []),
    ...filterSummary.filter((line) => typeof line === 'string' && line.trim() !== ''),
    ...(rowGrouping.length > 0 ? [`${translate('Grouped by')}: ${rowGrouping.join(' › ')}`] : []),
  ];
  if (parts.length === 0) return base ?? '';
  return [base, `(${parts.join(' · ')})`].filter(Boolean).join(' ');
}

function describeFilter({ field, operator, value }: GridFilterModel['items'][number]): string {
  return [field, operator, value?.trim() ? value : null].filter(Boolean).join(' ');
}

/** One section for each run of rows with the same groups, titled "Gender: F · Age Group: M40". */
export function pdfSections(
  rows: readonly ExportRow[],
  grouping: readonly { field: string; header: string }[],
): PdfSection[] {
  if (grouping.length === 0) return [{ title: '', rows }];
  const sections: { key: string; title: string; rows: ExportRow[] }[] = [];
  for (const row of rows) {
    const key = grouping.map(({ field }) => row[field] ?? '—').join('||');
    const last = sections.at(-1);
    if (last?.key === key) last.rows.push(row);
    else sections.push({ key, title: sectionTitle(row, grouping), rows: [row] });
  }
  return sections;
}

function sectionTitle(row: ExportRow, grouping: readonly { field: string; header: string }[]): string {
  return grouping
    .filter(({ field }) => row[field]?.trim())
    .map(({ field, header }) => `${header}: ${row[field]}`)
    .join(' · ');
}

const sumOf = (widths: readonly number[]) => widths.reduce((sum, width) => sum + width, 0);

/**
 * Shares the width of the page among the columns: narrow ones take what their texts need, and only the wide ones
 * give way, so that one endless text does not squeeze the bibs and times beside it.
 */
export function sharedWidths(needed: readonly number[], available: number): number[] {
  const total = sumOf(needed);
  if (total <= available) return needed.map((width) => (width * available) / total);

  let left = available;
  let limit = 0;
  [...needed]
    .sort((a, b) => a - b)
    .forEach((width, index) => {
      limit = left / (needed.length - index);
      left -= Math.min(width, limit);
    });
  return needed.map((width) => Math.min(width, limit));
}

/**
 * Widths for columns that want more and more: first that no word breaks, then that their texts stand on one line, then
 * their headers too. Null when not even the first wish can be granted.
 */
export function widthsFor(wishes: readonly (readonly number[])[], available: number): number[] | null {
  const granted = wishes.findLastIndex((widths) => sumOf(widths) <= available);
  const base = wishes[granted];
  if (!base) return null;
  const next = wishes[granted + 1];
  if (!next) return sharedWidths(base, available);
  const missing = next.map((width, index) => width - base[index]!);
  const more = sharedWidths(missing, available - sumOf(base));
  return base.map((width, index) => width + more[index]!);
}

/** Deals columns out to as many pages as they need; those that name the row stand on every page, in their place. */
export function columnsByPage<Column extends { width: number; namesRow: boolean }>(
  columns: readonly Column[],
  available: number,
): Column[][] {
  const repeated = columns.filter(({ namesRow }) => namesRow);
  const pages: Column[][] = [[...repeated]];
  for (const column of columns.filter(({ namesRow }) => !namesRow)) {
    const page = pages.at(-1)!;
    const isFull = sumOf([...page, column].map(({ width }) => width)) > available;
    if (isFull && page.length > repeated.length) pages.push([...repeated, column]);
    else page.push(column);
  }
  return pages.map((page) => columns.filter((column) => page.includes(column)));
}
