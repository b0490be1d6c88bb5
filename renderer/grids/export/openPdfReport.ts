import i18next from 'i18next';
import { desktopBridge } from '../../data/desktopBridge';
import { isDesktopApp } from '../../data/runMode';
import { WEB_VERSION } from '../../data/webVersion';
import { fileNameOf } from '../../domain/formats/fileNameOf';
import { pageLocale } from '../../domain/formats/pageLocale';
import { showErrorToast } from '../../ui/toasts/toasts';
import type { PdfReport } from './pdfDocument';

/** Without a subtitle a report tells when it was made; without a layout it is A4 landscape. */
export type ReportContent = Pick<PdfReport, 'title' | 'columns' | 'sections'> &
  Partial<Omit<PdfReport, 'footer' | 'pageLabel'>>;

export interface ReportTarget {
  /** Without its ending. */
  fileName?: string;
  /** In the web build "print" opens the print dialog; the desktop application opens its viewer for both. */
  mode?: 'open' | 'print';
}

export function createdText(): string {
  return `${i18next.t('Created')} ${new Date().toLocaleString(pageLocale())}`;
}

/** Makes a report of any columns and rows, and opens it. The operator is told when it fails. */
export async function openPdfReport(contentOf: () => ReportContent, target: ReportTarget): Promise<void> {
  const { fileName = 'export', mode = 'open' } = target;
  try {
    const pdf = await pdfOf(contentOf());
    if (desktopBridge && isDesktopApp) {
      await desktopBridge.saveAndOpenPdf(pdf.output('arraybuffer'), `${fileNameOf(fileName)}.pdf`);
      return;
    }
    if (mode === 'print') pdf.autoPrint();
    window.open(pdf.output('bloburl'), '_blank', 'noopener,noreferrer');
  } catch (error) {
    showErrorToast(error);
  }
}

async function pdfOf({ subtitle = createdText(), layout = 'a4-landscape', ...content }: ReportContent) {
  const { createPdf } = await import('./pdfDocument');
  const version = (await desktopBridge?.getAppVersion()) ?? WEB_VERSION;
  const frame = { subtitle, layout, footer: `TAVIK Korvel v${version}`, pageLabel: i18next.t('Page') };
  return createPdf({ additionalTables: [], ...content, ...frame });
}
