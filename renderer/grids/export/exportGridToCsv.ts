import { unparse } from 'papaparse';
import type { RefObject } from 'react';
import { fileNameOf } from '../../domain/formats/fileNameOf';
import { forEachInSlices, yieldToWindow } from '../../ui/files/inSlices';
import type { AnyColumn } from '../columns/columnModel';
import type { GridParts } from '../state/GridContext';
import type { GridHandle } from '../state/gridHandle';
import {
  DEFAULT_EXPORT_FIELD_FORMATTERS,
  gridTexts,
  type ExportHeader,
  type ExportRow,
  type FieldFormatters,
  type GridExportData,
} from './gridExportData';

export interface CsvExportOptions {
  apiRef: RefObject<GridHandle | null>;
  /** Without the extension. */
  fileName: string;
  delimiter?: string;
  /** These formatters override the default formatters. */
  fieldFormatters?: FieldFormatters;
  /** Hidden columns to include if at least one row has a value for them. */
  otherColumns?: readonly AnyColumn[];
  /** Needed if the grid contains only the current page. */
  readAllRows?: GridParts['readAllRows'];
  onProgress?: (share: number) => void;
}

const ROWS_AT_ONCE = 1000;

/** Exports all rows that match the grid's search and filters, including rows on other pages. */
export async function exportGridToCsv(options: CsvExportOptions): Promise<void> {
  const { apiRef, fileName, delimiter = ';', fieldFormatters, readAllRows, onProgress = () => {} } = options;
  const grid = apiRef.current;
  if (!grid) return;
  const inSight = new Set(grid.visibleColumns().map(({ field }) => field));
  const otherColumns = (options.otherColumns ?? []).filter(({ field }) => !inSight.has(field));
  const { headers, textsOf } = gridTexts(grid, {
    fieldFormatters: { ...DEFAULT_EXPORT_FIELD_FORMATTERS, ...fieldFormatters },
    otherColumns,
  });
  const rows: ExportRow[] = [];
  const filled = new Set<string>();
  await forEachInSlices(readAllRows ? await readAllRows(onProgress) : grid.filteredRows(), (row) => {
    const texts = textsOf(row);
    for (const { field } of otherColumns) if (texts[field]) filled.add(field);
    rows.push(texts);
  });
  const shown = headers.filter(
    ({ dataKey }) => filled.has(dataKey) || !otherColumns.some(({ field }) => field === dataKey),
  );
  const file = await csvFile({ headers: shown, rows }, delimiter);
  offerDownload(file, `${fileNameOf(fileName)}.csv`);
}

/** Creates the CSV file in several steps, so that the window stays responsive. */
export async function csvFile({ headers, rows }: GridExportData, delimiter: string): Promise<Blob> {
  const linesOf = (cells: string[][]) => unparse(cells, { delimiter, newline: '\r\n' });
  // Spreadsheets recognise UTF-8 only if the file starts with a byte order mark.
  const parts = [new Blob(['\uFEFF', linesOf([headers.map(({ header }) => header)]), '\r\n'])];
  for (let start = 0; start < rows.length; start += ROWS_AT_ONCE) {
    const part = rows.slice(start, start + ROWS_AT_ONCE);
    const lines = linesOf(part.map((row) => headers.map((header) => cellText(row, header))));
    parts.push(new Blob([start > 0 ? '\r\n' : '', lines]));
    await yieldToWindow();
  }
  return new Blob(parts, { type: 'text/csv;charset=utf-8;' });
}

const FORMULA = /^[=@]|^[+-](?![\d\s.,]*$)/;

/**
 * Adds an apostrophe before values such as "=1+1", because a spreadsheet would run them as formulas. TVK removes it
 * when it imports the file.
 */
function cellText(row: ExportRow, { dataKey, isTypedText }: ExportHeader): string {
  const text = row[dataKey] ?? '';
  return isTypedText && FORMULA.test(text) ? `'${text}` : text;
}

function offerDownload(file: Blob, name: string): void {
  const address = URL.createObjectURL(file);
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  link.click();
  // The browser reads the file only after this function has returned.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
