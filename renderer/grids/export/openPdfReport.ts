/*
 * Builds a PDF from report content and opens it, through the bridge in the desktop application and
 * otherwise in a new browser tab. Collecting the content, drawing and opening share one `try`, so
 * an error in any of them becomes a toast and the caller's promise still resolves.
 */
import i18next from 'i18next';
import { desktopBridge } from '../../data/desktopBridge';
import { isDesktopApp } from '../../data/runMode';
import { WEB_VERSION } from '../../data/webVersion';
import { fileNameOf } from '../../domain/formats/fileNameOf';
import { pageLocale } from '../../domain/formats/pageLocale';
import { showErrorToast } from '../../ui/toasts/toasts';
import type { PdfReport } from './pdfDocument';

/** By default, the subtitle is the creation time, and the layout is A4 landscape. */
export type ReportContent = Pick<PdfReport, 'title' | 'columns' | 'sections'> &
  Partial<Omit<PdfReport, 'footer' | 'pageLabel'>>;

export interface ReportTarget {
  /** Without the extension. */
  fileName?: string;
  /** In the web app, "print" opens the print dialog. The desktop application always opens its PDF viewer. */
  mode?: 'open' | 'print';
}

export function createdText(): string {
  return `${i18next.t('Created')} ${new Date().toLocaleString(pageLocale())}`;
}

export async function openPdfReport(contentOf: () => ReportContent, target: ReportTarget): Promise<void> {
  const { fileName = 'export', mode = 'open' } = target;
  try {
    const pdf = await pdfOf(contentOf());
    if (desktopBridge && isDesktopApp) {
      await desktopBridge.saveAndOpenPdf(pdf.output('arraybuffer'), `${fileNameOf(fileName)}.pdf`);
      return;
    }
    // This must come before `output`, because the print action is stored in the PDF itself.
    if (mode === 'print') pdf.autoPrint();
    window.open(pdf.output('bloburl'), '_blank', 'noopener,noreferrer');
  } catch (error) {
    showErrorToast(error);
  }
}

async function pdfOf({ subtitle = createdText(), layout = 'a4-landscape', ...content }: ReportContent) {
  // Loaded only when a report is made. The import of `PdfReport` above is type-only and loads
  // nothing at run time.
  const { createPdf } = await import('./pdfDocument');
  const version = (await desktopBridge?.getAppVersion()) ?? WEB_VERSION;
  const frame = { subtitle, layout, footer: `TAVIK Korvel v${version}`, pageLabel: i18next.t('Page') };
  // The order matters: `content` can replace the empty `additionalTables`, but `frame` comes last,
  // so the footer and page label are always the ones set here.
  return createPdf({ additionalTables: [], ...content, ...frame });
}
