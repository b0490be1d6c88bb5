import { jsPDF } from 'jspdf';
import { autoTable, type CellHookData, type Styles } from 'jspdf-autotable';
import boldFont from '../../../assets/fonts/DejaVuSansCondensed-Bold.ttf?inline';
import normalFont from '../../../assets/fonts/DejaVuSansCondensed.ttf?inline';
import logo from '../../shell/brandLogoImage.png?inline';
import type { ExportHeader, ExportRow } from './gridExportData';
import type { PdfAdditionalTable, PdfCellStyle, PdfSection } from './pdfModel';

/** Left and right margin, and the left edge of every text; all measures are points. */
const PAGE_MARGIN = 30;
const FIRST_TABLE_TOP = 76;
const LOGO_BOX = { width: 75, height: 24 };
const FONT = 'DejaVuSansCondensed';

const COLUMN_STYLES: Record<string, Partial<Styles>> = {
  bib: { fontStyle: 'bold', fontSize: 11 },
  name: { fontStyle: 'bold', fontSize: 10 },
  full_name: { fontStyle: 'bold', fontSize: 10 },
  age_group: { fontStyle: 'bold' },
  race_time_millis: { fontStyle: 'bold', fontSize: 11 },
  segment_time_millis: { fontStyle: 'bold', fontSize: 11 },
};

const RANK_FIELDS = ['global_rank', 'age_group_rank', 'gender_rank', 'rank'];
const RANK_FILLS: Record<string, [number, number, number] | undefined> = {
  1: [255, 246, 181],
  2: [230, 234, 240],
  3: [243, 224, 204],
};

type ColumnHeader = ExportHeader;

export interface PdfReport {
  title: string;
  subtitle: string;
  /** Page format and orientation, such as "a4-landscape". */
  layout: string;
  footer: string;
  pageLabel: string;
  columns: readonly ColumnHeader[];
  sections: readonly PdfSection[];
  additionalTables: readonly PdfAdditionalTable[];
  rowStyleResolver?: (row: ExportRow) => PdfCellStyle | null | undefined;
  cellStyleResolver?: (
    row: ExportRow,
    column: ColumnHeader,
    cell: unknown,
  ) => PdfCellStyle | null | undefined;
}

/** Draws a report: its tables one below the other, then the same frame on every page. */
export function createPdf(report: PdfReport): jsPDF {
  const [format = 'a4', orientation = 'landscape'] = report.layout.split('-');
  const pdf = new jsPDF({ format, orientation: orientation as 'landscape' | 'portrait', unit: 'pt' });
  embedFont(pdf, 'normal', normalFont);
  embedFont(pdf, 'bold', boldFont);
  pdf.setFont(FONT, 'normal');

  let top = FIRST_TABLE_TOP;
  report.sections.forEach((section, index) => {
    if (index > 0) top = nextTableTop(pdf, top, 80);
    top = drawTable(pdf, top, report, { ...section, columns: report.columns, isMain: true });
  });
  for (const { title = '', columns, body } of report.additionalTables) {
    if (!Array.isArray(columns) || !Array.isArray(body)) continue;
    top = drawTable(pdf, nextTableTop(pdf, top, 120), report, { title, columns, rows: body, isMain: false });
  }
  drawPageFrames(pdf, report);
  return pdf;
}

function embedFont(pdf: jsPDF, style: 'normal' | 'bold', dataUrl: string) {
  const fileName = `${FONT}-${style}.ttf`;
  pdf.addFileToVFS(fileName, dataUrl.slice(dataUrl.indexOf(',') + 1));
  pdf.addFont(fileName, FONT, style);
}

/** A table that would begin too near the foot begins on a new page. */
function nextTableTop(pdf: jsPDF, top: number, footSpace: number): number {
  if (top <= pdf.internal.pageSize.getHeight() - footSpace) return top;
  pdf.addPage();
  return FIRST_TABLE_TOP;
}

interface DrawnTable extends PdfSection {
  columns: readonly ColumnHeader[];
  /** The grid's own rows, not an additional table. */
  isMain: boolean;
}

function drawTable(pdf: jsPDF, top: number, report: PdfReport, table: DrawnTable): number {
  if (table.title) {
    pdf
      .setFont(FONT, 'bold')
      .setFontSize(11)
      .text(table.title, PAGE_MARGIN, top - 6);
    pdf.setFont(FONT, 'normal');
  }
  autoTable(pdf, {
    columns: [...table.columns],
    body: [...table.rows],
    startY: top,
    margin: { top: FIRST_TABLE_TOP, bottom: 30, left: PAGE_MARGIN, right: PAGE_MARGIN },
    styles: { font: FONT, fontSize: 9, cellPadding: 5, overflow: 'linebreak' },
    headStyles: { fontStyle: 'bold' },
    columnStyles: table.isMain ? COLUMN_STYLES : {},
    didParseCell: (hook) => {
      if (hook.section === 'body') Object.assign(hook.cell.styles, cellStyle(hook, report, table.isMain));
    },
  });
  const { finalY } = (pdf as jsPDF & { lastAutoTable?: { finalY?: number } }).lastAutoTable ?? {};
  return (finalY ?? FIRST_TABLE_TOP) + 24;
}

function cellStyle({ row, column, cell }: CellHookData, report: PdfReport, isMain: boolean): PdfCellStyle {
  const record = row.raw as ExportRow;
  const header = column.raw as unknown as ColumnHeader;
  const style = {
    ...resolved(() => report.rowStyleResolver?.(record)),
    ...resolved(() => report.cellStyleResolver?.(record, header, cell)),
  };
  const rankFill =
    isMain && RANK_FIELDS.includes(header.dataKey) && RANK_FILLS[Number(record[header.dataKey])];
  if (!rankFill) return style;
  return { ...style, fontStyle: 'bold', fontSize: 11, textColor: [0, 0, 0], fillColor: rankFill };
}

/** A resolver that fails on some row costs that row its colours, not the operator the report. */
function resolved(resolve: () => PdfCellStyle | null | undefined): PdfCellStyle | null | undefined {
  try {
    return resolve();
  } catch {
    return null;
  }
}

function drawPageFrames(pdf: jsPDF, { title, subtitle, footer, pageLabel }: PdfReport) {
  const width = pdf.internal.pageSize.getWidth();
  const foot = pdf.internal.pageSize.getHeight() - 12;
  const right = width - PAGE_MARGIN;
  const pages = pdf.getNumberOfPages();
  const logoSize = fittedLogo(pdf);

  for (let page = 1; page <= pages; page++) {
    pdf.setPage(page).setFont(FONT, 'normal').setTextColor(0);
    pdf.setFontSize(18).text(title, PAGE_MARGIN, 32);
    if (subtitle) pdf.setFontSize(10).text(subtitle, PAGE_MARGIN, 50);
    pdf.addImage(logo, 'PNG', right - logoSize.width, 16, logoSize.width, logoSize.height);
    pdf.setFontSize(9).text(footer, PAGE_MARGIN, foot);
    pdf.text(`${pageLabel} ${page} / ${pages}`, right, foot, { align: 'right' });
  }
}

function fittedLogo(pdf: jsPDF) {
  const { width, height } = pdf.getImageProperties(logo);
  const scale = Math.min(LOGO_BOX.width / width, LOGO_BOX.height / height);
  return { width: width * scale, height: height * scale };
}
