import { jsPDF } from 'jspdf';
import { autoTable, type Cell, type CellHookData, type Color, type Styles } from 'jspdf-autotable';
import logo from '../../ui/theme/brandLogoImage.png?inline';
import type { ExportHeader, ExportRow } from './gridExportData';
import { sharedWidths, type PdfAdditionalTable, type PdfCellStyle, type PdfSection } from './pdfModel';
import { drawTextPicture, isPrintable, textWidth } from './pdfText';

/** Left and right margin, and the left edge of every text; all measures are points. */
const PAGE_MARGIN = 30;
const FIRST_TABLE_TOP = 76;
const LOGO_BOX = { width: 75, height: 24 };
const FONT = 'DejaVuSansCondensed';
const FONT_SIZE = 9;
const SUBTITLE_LINE_HEIGHT = 12;
const CELL_PADDING = 5;
/** Longer texts ask for no wider column; they are wrapped. */
const LONGEST_LINE = 40;

type ColumnStyles = Record<string, Partial<Styles>>;

const COLUMN_STYLES: ColumnStyles = {
  bib: { fontStyle: 'bold', fontSize: 11 },
  name: { fontStyle: 'bold', fontSize: 10 },
  full_name: { fontStyle: 'bold', fontSize: 10 },
  age_group: { fontStyle: 'bold' },
  race_time_millis: { fontStyle: 'bold', fontSize: 11 },
  export_race_time: { fontStyle: 'bold', fontSize: 11 },
  segment_time_millis: { fontStyle: 'bold', fontSize: 11 },
};

const RANK_FIELDS = ['global_rank', 'age_group_rank', 'gender_rank', 'rank'];
const RANK_FILLS: Record<string, [number, number, number] | undefined> = {
  1: [255, 246, 181],
  2: [230, 234, 240],
  3: [243, 224, 204],
};

export interface PdfReport {
  title: string;
  subtitle: string;
  /** Page format and orientation, such as "a4-landscape". */
  layout: string;
  footer: string;
  pageLabel: string;
  columns: readonly ExportHeader[];
  sections: readonly PdfSection[];
  /** For short sections, such as podiums: one that would not fit begins on the next page. */
  keepSectionsWhole?: boolean;
  additionalTables: readonly PdfAdditionalTable[];
  rowStyleResolver?: (row: ExportRow) => PdfCellStyle | null | undefined;
  cellStyleResolver?: (
    row: ExportRow,
    column: ExportHeader,
    cell: unknown,
  ) => PdfCellStyle | null | undefined;
}

/** Draws a report: its tables one below the other, then the same frame on every page. */
export async function createPdf(report: PdfReport): Promise<jsPDF> {
  const [format = 'a4', orientation = 'landscape'] = report.layout.split('-');
  const pdf = new jsPDF({ format, orientation: orientation as 'landscape' | 'portrait', unit: 'pt' });
  const fonts = await Promise.all([
    import('../../../assets/fonts/DejaVuSansCondensed.ttf?inline'),
    import('../../../assets/fonts/DejaVuSansCondensed-Bold.ttf?inline'),
  ]);
  embedFont(pdf, 'normal', fonts[0].default);
  embedFont(pdf, 'bold', fonts[1].default);
  pdf.setFont(FONT, 'normal');

  let top = FIRST_TABLE_TOP;
  const allRows = report.sections.flatMap(({ rows }) => rows);
  const styles = columnStyles(pdf, report.columns, allRows, COLUMN_STYLES);
  report.sections.forEach((section, index) => {
    if (index > 0) top = nextTableTop(pdf, top, 80);
    top = drawTable(pdf, top, report, { ...section, columns: report.columns, styles, isMain: true });
  });
  for (const { title = '', columns, body } of report.additionalTables) {
    if (!Array.isArray(columns) || !Array.isArray(body)) continue;
    const table = { title, columns, rows: body, styles: columnStyles(pdf, columns, body), isMain: false };
    top = drawTable(pdf, nextTableTop(pdf, top, 120), report, table);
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
  columns: readonly ExportHeader[];
  styles: ColumnStyles;
  /** The grid's own rows, not an additional table. */
  isMain: boolean;
}

function drawTable(pdf: jsPDF, top: number, report: PdfReport, table: DrawnTable): number {
  autoTable(pdf, {
    columns: [...table.columns],
    body: [...table.rows],
    startY: top,
    pageBreak: report.keepSectionsWhole && top > FIRST_TABLE_TOP ? 'avoid' : 'auto',
    rowPageBreak: 'avoid',
    willDrawPage: ({ pageNumber, cursor }) => {
      if (!table.title || pageNumber > 1) return;
      drawLine(pdf.setTextColor(0), table.title, (cursor?.y ?? top) - 6, { isBold: true, fontSize: 11 });
    },
    margin: { top: FIRST_TABLE_TOP, bottom: 30, left: PAGE_MARGIN, right: PAGE_MARGIN },
    styles: { font: FONT, fontSize: FONT_SIZE, cellPadding: CELL_PADDING, overflow: 'linebreak' },
    headStyles: { fontStyle: 'bold' },
    columnStyles: table.styles,
    didParseCell: (hook) => {
      if (hook.section === 'body') Object.assign(hook.cell.styles, cellStyle(hook, report, table.isMain));
    },
    ...foreignTextHooks(pdf),
  });
  const { finalY } = (pdf as jsPDF & { lastAutoTable?: { finalY?: number } }).lastAutoTable ?? {};
  return (finalY ?? FIRST_TABLE_TOP) + 24;
}

/** Widths by what the columns hold, the same in every section. */
function columnStyles(
  pdf: jsPDF,
  columns: readonly ExportHeader[],
  rows: readonly ExportRow[],
  styles: ColumnStyles = {},
): ColumnStyles {
  const needed = columns.map(({ header, dataKey }) => {
    const { fontSize = FONT_SIZE } = styles[dataKey] ?? {};
    const texts = [header, ...rows.map((row) => row[dataKey] ?? '')];
    const longest = texts.reduce((widest, text) => (text.length > widest.length ? text : widest), '');
    pdf.setFont(FONT, 'bold').setFontSize(Number(fontSize));
    const style = { isBold: true, fontSize: Number(fontSize), color: '' };
    return textWidth(pdf, longest.slice(0, LONGEST_LINE), style) + 2 * CELL_PADDING + 2;
  });
  pdf.setFont(FONT, 'normal');
  const widths = sharedWidths(needed, pdf.internal.pageSize.getWidth() - 2 * PAGE_MARGIN);
  return Object.fromEntries(
    columns.map(({ dataKey }, index) => [dataKey, { ...styles[dataKey], cellWidth: widths[index] }]),
  );
}

/** Takes the texts that the font lacks letters for out of their cells, and draws them as pictures. */
function foreignTextHooks(pdf: jsPDF) {
  const foreignTexts = new Map<Cell, string[]>();
  return {
    willDrawCell: ({ cell }: CellHookData) => {
      if (cell.text.every((line) => isPrintable(pdf, line))) return;
      foreignTexts.set(cell, cell.text);
      cell.text = [];
    },
    didDrawCell: ({ cell }: CellHookData) => {
      const { fontSize, fontStyle, textColor } = cell.styles;
      const style = { isBold: fontStyle === 'bold', fontSize, color: cssColor(textColor) };
      const maxWidth = cell.width - 2 * CELL_PADDING;
      foreignTexts.get(cell)?.forEach((line, index) => {
        const top = cell.y + CELL_PADDING + index * fontSize * pdf.getLineHeightFactor();
        drawTextPicture(pdf, line, { x: cell.x + CELL_PADDING, top, maxWidth }, style);
      });
    },
  };
}

function cssColor(color: Color): string {
  if (Array.isArray(color)) return `rgb(${color.join(', ')})`;
  return typeof color === 'number' ? `rgb(${color}, ${color}, ${color})` : color || 'black';
}

function cellStyle({ row, column, cell }: CellHookData, report: PdfReport, isMain: boolean): PdfCellStyle {
  const record = row.raw as ExportRow;
  const header = column.raw as unknown as ExportHeader;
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
    drawLine(pdf, title, 32, { fontSize: 18, reserved: LOGO_BOX.width + 10 });
    for (const [index, line] of subtitle.split('\n').entries()) {
      if (line) drawLine(pdf, line, 50 + index * SUBTITLE_LINE_HEIGHT, { fontSize: 10 });
    }
    pdf.addImage(logo, 'PNG', right - logoSize.width, 16, logoSize.width, logoSize.height);
    pdf.setFontSize(9).text(footer, PAGE_MARGIN, foot);
    pdf.text(`${pageLabel} ${page} / ${pages}`, right, foot, { align: 'right' });
  }
}

/** One line of text from the left margin, smaller when it is too long; `baseline` is its foot. */
function drawLine(
  pdf: jsPDF,
  text: string,
  baseline: number,
  {
    fontSize: fullSize,
    isBold = false,
    reserved = 0,
  }: { fontSize: number; isBold?: boolean; reserved?: number },
) {
  pdf.setFont(FONT, isBold ? 'bold' : 'normal').setFontSize(fullSize);
  const room = pdf.internal.pageSize.getWidth() - 2 * PAGE_MARGIN - reserved;
  const needed = textWidth(pdf, text, { isBold, fontSize: fullSize, color: '' });
  const fontSize = fullSize * Math.min(1, room / needed);
  pdf.setFontSize(fontSize);
  if (isPrintable(pdf, text)) pdf.text(text, PAGE_MARGIN, baseline);
  else {
    const position = { x: PAGE_MARGIN, top: baseline - fontSize };
    drawTextPicture(pdf, text, position, { isBold, fontSize, color: 'black' });
  }
  pdf.setFont(FONT, 'normal');
}

function fittedLogo(pdf: jsPDF) {
  const { width, height } = pdf.getImageProperties(logo);
  const scale = Math.min(LOGO_BOX.width / width, LOGO_BOX.height / height);
  return { width: width * scale, height: height * scale };
}
