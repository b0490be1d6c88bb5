import { unparse } from 'papaparse';
import type { RefObject } from 'react';
import type { GridHandle } from '../gridHandle';
import {
  buildGridExportData,
  DEFAULT_EXPORT_FIELD_FORMATTERS,
  type FieldFormatters,
  type GridExportData,
} from './gridExportData';

export interface CsvExportOptions {
  apiRef: RefObject<GridHandle | null>;
  fileName?: string;
  delimiter?: string;
  /** Laid over the default ones. */
  fieldFormatters?: FieldFormatters;
}

/** Offers what the grid shows as a CSV file. */
export function exportGridToCsv(options: CsvExportOptions): void {
  const { apiRef, fileName = 'export.csv', delimiter = ';', fieldFormatters } = options;
  if (!apiRef.current) return;
  const data = buildGridExportData(apiRef.current, {
    fieldFormatters: { ...DEFAULT_EXPORT_FIELD_FORMATTERS, ...fieldFormatters },
  });
  // Spreadsheets take a file for UTF-8 only when it begins with the byte order mark.
  const file = new Blob(['\uFEFF', csvText(data, delimiter)], { type: 'text/csv;charset=utf-8;' });
  offerDownload(file, fileName.endsWith('.csv') ? fileName : `${fileName}.csv`);
}

/** Cells are quoted where a reader needs it to recover their exact text, and are never changed. */
export function csvText({ headers, rows }: GridExportData, delimiter: string): string {
  const lines = [
    headers.map(({ header }) => header),
    ...rows.map((row) => headers.map(({ dataKey }) => row[dataKey] ?? '')),
  ];
  const text = unparse(lines, { delimiter, newline: '\r\n' });
  return rows.length === 0 ? `${text}\r\n` : text;
}

function offerDownload(file: Blob, name: string): void {
  const address = URL.createObjectURL(file);
  const link = document.createElement('a');
  link.href = address;
  link.download = name;
  link.click();
  // The browser reads the file after the click has been handled.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
