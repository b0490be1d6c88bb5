/*
 * Turns the rows and columns a grid currently shows into a PDF report. The grid is read in a
 * callback that `openPdfReport` runs inside its own `try`, so a failure while collecting the data
 * also ends in an error toast. The grouping fields both shape the sections and appear in the
 * summary for the subtitle.
 */
import i18next from 'i18next';
import type { RefObject } from 'react';
import { pageLocale } from '../../domain/formats/pageLocale';
import { columnName } from '../rows/columnValue';
import type { GridHandle } from '../state/gridHandle';
import { buildGridExportData, DEFAULT_EXPORT_FIELD_FORMATTERS, type FieldFormatters } from './gridExportData';
import { createdText, openPdfReport, type ReportContent, type ReportTarget } from './openPdfReport';
import { buildExportSubtitle, pdfSections } from './pdfModel';

interface PdfExportOptions extends ReportTarget {
  apiRef: RefObject<GridHandle | null>;
  title?: string;
  subtitle?: string;
  /** Descriptions of active filters that are not part of the grid. */
  filterSummary?: readonly string[];
  fieldFormatters?: FieldFormatters;
}

export async function exportGridToPdf(options: PdfExportOptions): Promise<void> {
  const grid = options.apiRef.current;
  if (grid) await openPdfReport(() => reportOf(grid, options), options);
}

/** Replaces the "T" with a space, so that narrow columns wrap there. */
const dayAndTime = (value: unknown) => (typeof value === 'string' ? value.replace(/(?<=\d)T/, ' ') : '');

function reportOf(grid: GridHandle, options: PdfExportOptions): ReportContent {
  const t = (key: string) => i18next.t(key);
  const { fieldFormatters, filterSummary } = options;
  const { rowGrouping, filter } = grid.exportState();
  const groupedFields = rowGrouping?.model ?? [];
  const summary = { filterModel: filter?.filterModel ?? { items: [] }, rowGrouping: groupedFields };
  const made = options.subtitle ?? createdText();
  // A total of 0 becomes non-empty text and is still printed. The row counts are left out only if
  // the grid gives no total.
  const total = grid.rowsOnAllPages()?.toLocaleString(pageLocale());
  const rows = grid.filteredRows().length.toLocaleString(pageLocale());
  const base = total ? `${made} · ${i18next.t('{{rows}} of {{total}} rows', { rows, total })}` : made;

  // A grouped column may be hidden, so its value is embedded in the rows for `pdfSections` without
  // adding a table column. The caller's formatters are spread last and can replace the one for
  // `timestamp`.
  const data = buildGridExportData(grid, {
    fieldFormatters: { ...DEFAULT_EXPORT_FIELD_FORMATTERS, timestamp: dayAndTime, ...fieldFormatters },
    alwaysEmbedFields: groupedFields,
  });
  const grouping = groupedFields.map((field) => {
    const column = grid.column(field);
    return { field, header: column ? columnName(column) : field };
  });
  return {
    title: options.title ?? 'Export',
    subtitle: buildExportSubtitle(base, summary, t, { filterSummary }),
    columns: data.headers,
    sections: pdfSections(data.rows, grouping),
  };
}
