import i18next from 'i18next';
import type { RefObject } from 'react';
import { desktopBridge } from '../../data/desktopBridge';
import { isDesktopApp } from '../../data/runMode';
import { WEB_VERSION } from '../../data/webVersion';
import { showErrorToast } from '../../ui/toasts/toasts';
import type { GridHandle } from '../gridHandle';
import {
  buildGridExportData,
  DEFAULT_EXPORT_FIELD_FORMATTERS,
  headerText,
  type FieldFormatters,
} from './gridExportData';
import type { PdfReport } from './pdfDocument';
import { buildExportSubtitle, pdfSections, type PdfAdditionalTable } from './pdfModel';

export interface PdfExportOptions extends Pick<PdfReport, 'rowStyleResolver' | 'cellStyleResolver'> {
  apiRef: RefObject<GridHandle | null>;
  title?: string;
  /** When the report was made, unless given. */
  subtitle?: string;
  fileName?: string;
  layout?: string;
  /** In the web build "print" opens the print dialog; the desktop application opens its viewer for both. */
  mode?: 'open' | 'print';
  /** Prints the subtitle as it is given, without what the grid searched, filtered and grouped by. */
  suppressGroupedBySubtitle?: boolean;
  /** Filters that lie outside the grid, in words. */
  filterSummary?: readonly string[];
  /** Laid over the default ones. */
  fieldFormatters?: FieldFormatters;
  /** Fields that the style resolvers read without being columns. */
  alwaysEmbedFields?: readonly string[];
  additionalTables?: readonly PdfAdditionalTable[];
}

/** Makes a report of what the grid shows, and opens it. The operator is told when it fails. */
export function exportGridToPdf(options: PdfExportOptions): Promise<void> {
  return openReport(options).catch((error: unknown) => showErrorToast(error));
}

async function openReport(options: PdfExportOptions): Promise<void> {
  const { createPdf } = await import('./pdfDocument');
  const { apiRef, fileName = 'export.pdf', mode = 'open' } = options;
  const version = (await desktopBridge?.getAppVersion()) ?? WEB_VERSION;
  if (!apiRef.current) return;

  const pdf = await createPdf(reportOf(apiRef.current, options, version));
  if (desktopBridge && isDesktopApp) {
    const name = fileName.endsWith('.pdf') ? fileName : `${fileName}.pdf`;
    await desktopBridge.saveAndOpenPdf(pdf.output('arraybuffer'), name);
    return;
  }
  if (mode === 'print') pdf.autoPrint();
  window.open(pdf.output('bloburl'), '_blank', 'noopener,noreferrer');
}

function reportOf(grid: GridHandle, options: PdfExportOptions, version: string): PdfReport {
  const t = (key: string) => i18next.t(key);
  const { alwaysEmbedFields = [], additionalTables = [], fieldFormatters, filterSummary } = options;
  const { rowGrouping, filter } = grid.exportState();
  const groupedFields = rowGrouping?.model ?? [];
  const summary = { filterModel: filter?.filterModel ?? { items: [] }, rowGrouping: groupedFields };
  const made = options.subtitle ?? `${t('Created')} ${new Date().toLocaleString()}`;
  const total = grid.rowsOnAllPages()?.toLocaleString();
  const rows = grid.filteredRows().length.toLocaleString();
  const base = total ? `${made} · ${i18next.t('{{rows}} of {{total}} rows', { rows, total })}` : made;

  const data = buildGridExportData(grid, {
    fieldFormatters: { ...DEFAULT_EXPORT_FIELD_FORMATTERS, ...fieldFormatters },
    alwaysEmbedFields: [...groupedFields, ...alwaysEmbedFields],
  });
  const grouping = groupedFields.map((field) => {
    const column = grid.column(field);
    return { field, header: column ? headerText(column) : field };
  });
  return {
    title: options.title ?? 'Export',
    subtitle: options.suppressGroupedBySubtitle
      ? base
      : buildExportSubtitle(base, summary, t, { filterSummary }),
    layout: options.layout ?? 'a4-landscape',
    footer: `TAVIK Korvel v${version}`,
    pageLabel: t('Page'),
    columns: data.headers,
    sections: pdfSections(data.rows, grouping),
    additionalTables,
    rowStyleResolver: options.rowStyleResolver,
    cellStyleResolver: options.cellStyleResolver,
  };
}
