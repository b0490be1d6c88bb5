import { unparse } from 'papaparse';
import type { RefObject } from 'react';
import { fileNameOf } from '../../domain/formats/fileNameOf';
import { forEachInSlices, letWindowWork } from '../../ui/files/inSlices';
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
  /** Without its ending. */
  fileName: string;
  delimiter?: string;
  /** Laid over the default ones. */
  fieldFormatters?: FieldFormatters;
  /** Columns that the file has too once somebody fills them, in sight or not. */
  otherColumns?: readonly AnyColumn[];
  /** Where the grid holds one page of a longer list. */
  readAllRows?: GridParts['readAllRows'];
  /** The share of the rows that is there. */
  onProgress?: (share: number) => void;
}

const ROWS_AT_ONCE = 1000;

/** Offers all rows that the grid's search and filters let through, also those of its other pages, as a CSV file. */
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

/** Cells are quoted where a reader needs it to recover their exact text. The window works while a long file is made. */
export async function csvFile({ headers, rows }: GridExportData, delimiter: string): Promise<Blob> {
  const linesOf = (cells: string[][]) => unparse(cells, { delimiter, newline: '\r\n' });
  // Spreadsheets take a file for UTF-8 only when it begins with the byte order mark.
  const parts = [new Blob(['\uFEFF', linesOf([headers.map(({ header }) => header)]), '\r\n'])];
  for (let start = 0; start < rows.length; start += ROWS_AT_ONCE) {
    const part = rows.slice(start, start + ROWS_AT_ONCE);
    const lines = linesOf(part.map((row) => headers.map((header) => cellText(row, header))));
    parts.push(new Blob([start > 0 ? '\r\n' : '', lines]));
    await letWindowWork();
  }
  return new Blob(parts, { type: 'text/csv;charset=utf-8;' });
}

const FORMULA = /^[=@]|^[+-](?![\d\s.,]*$)/;

/** A spreadsheet would run a name like "=1+1". The apostrophe tells it that this is a text; imports take it off again. */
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
  // The browser reads the file after the click has been handled.
  setTimeout(() => URL.revokeObjectURL(address), 60_000);
}
