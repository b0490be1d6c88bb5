import type { GridFilterModel } from '../state/gridHandle';
import type { ExportHeader, ExportRow } from './gridExportData';

/** Colours are red, green and blue from 0 to 255. */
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

export interface PdfSection {
  title: string;
  rows: readonly ExportRow[];
}

type Translate = (key: string) => string;

export interface GridStateSummary {
  filterModel: GridFilterModel;
  rowGrouping: readonly string[];
}

/** Adds the search, filters and grouping, as in `base (Searched: "anna smith" · Grouped by: gender)`. */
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

/** One section for each group, with titles such as "Gender: F · Age Group: M40". */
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

/** If the page is too narrow, only the wide columns become narrower, so that bibs and times keep their space. */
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
 * `options` contains several sets of widths, from narrow to wide. Uses the widest set that fits. Returns null if no set
 * fits.
 */
export function widthsFor(options: readonly (readonly number[])[], available: number): number[] | null {
  const fitting = options.findLastIndex((widths) => sumOf(widths) <= available);
  const base = options[fitting];
  if (!base) return null;
  const next = options[fitting + 1];
  if (!next) return sharedWidths(base, available);
  const missing = next.map((width, index) => width - base[index]!);
  const more = sharedWidths(missing, available - sumOf(base));
  return base.map((width, index) => width + more[index]!);
}

/** Divides the columns between as many pages as needed. Repeated columns appear on every page. */
export function columnsByPage<Column extends { width: number; isRepeated: boolean }>(
  columns: readonly Column[],
  available: number,
): Column[][] {
  const repeated = columns.filter(({ isRepeated }) => isRepeated);
  const pages: Column[][] = [[...repeated]];
  for (const column of columns.filter(({ isRepeated }) => !isRepeated)) {
    const page = pages.at(-1)!;
    const isFull = sumOf([...page, column].map(({ width }) => width)) > available;
    if (isFull && page.length > repeated.length) pages.push([...repeated, column]);
    else page.push(column);
  }
  return pages.map((page) => columns.filter((column) => page.includes(column)));
}
