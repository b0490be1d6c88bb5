import { jsPDF } from 'jspdf';
import { autoTable, type Cell, type CellHookData, type Color, type Styles } from 'jspdf-autotable';
import logo from '../../../assets/brandLogoOnPaper.png?inline';
import type { ExportHeader, ExportRow } from './gridExportData';
import {
  columnsByPage,
  sharedWidths,
  widthsFor,
  type PdfAdditionalTable,
  type PdfCellStyle,
  type PdfSection,
} from './pdfModel';
import { drawTextAsImage, isPrintable, textWidth } from './pdfText';

/** All lengths in this file are in points. */
const PDF_PAGE_MARGIN = 30;
const FIRST_TABLE_TOP = 76;
const LOGO_BOX = { width: 75, height: 24 };
const FONT = 'DejaVuSansCondensed';
const FONT_SIZE = 9;
const SUBTITLE_LINE_HEIGHT = 12;
const CELL_PADDING = 5;
/** In characters. Longer lines wrap, and longer words are broken. */
const MAX_LINE_LENGTH = 40;
const MAX_WORD_LENGTH = 24;
/** Measuring text is slow. Text is measured only if its length is at least this share of the longest text's length. */
const MEASURED_SHARE = 0.6;
/** Text must be legible on a notice board. */
const MIN_SCALE = 0.75;
/** These columns are repeated when the columns of a wide table continue on another page. */
const REPEATED_FIELDS = ['bib', 'name', 'full_name'];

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

const PDF_RANK_FIELDS = ['global_rank', 'age_group_rank', 'gender_rank', 'rank'];
const RANK_FILLS: Record<string, [number, number, number] | undefined> = {
  1: [255, 246, 181],
  2: [230, 234, 240],
  3: [243, 224, 204],
};

export interface PdfReport {
  title: string;
  subtitle: string;
  layout: string;
  footer: string;
  pageLabel: string;
  columns: readonly ExportHeader[];
  sections: readonly PdfSection[];
  /**
   * Moves a section to the next page if it does not fit on the current page. Only for short sections, such as podiums.
   */
  keepSectionsWhole?: boolean;
  additionalTables: readonly PdfAdditionalTable[];
  rowStyleResolver?: (row: ExportRow) => PdfCellStyle | null | undefined;
  cellStyleResolver?: (
    row: ExportRow,
    column: ExportHeader,
    cell: unknown,
  ) => PdfCellStyle | null | undefined;
}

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
  for (const [page, layout] of layoutsOf(pdf, report.columns, allRows, COLUMN_STYLES).entries()) {
    if (page > 0) top = newPage(pdf);
    for (const [index, section] of report.sections.entries()) {
      if (index > 0) top = nextTableTop(pdf, top, 80);
      top = drawTable(pdf, top, report, { ...section, layout, isMain: true });
    }
  }
  for (const { title = '', columns, body } of report.additionalTables) {
    if (!Array.isArray(columns) || !Array.isArray(body)) continue;
    for (const layout of layoutsOf(pdf, columns, body)) {
      const table = { title, rows: body, layout, isMain: false };
      top = drawTable(pdf, nextTableTop(pdf, top, 120), report, table);
    }
  }
  drawPageFrames(pdf, report);
  return pdf;
}

function embedFont(pdf: jsPDF, style: 'normal' | 'bold', dataUrl: string) {
  const fileName = `${FONT}-${style}.ttf`;
  pdf.addFileToVFS(fileName, dataUrl.slice(dataUrl.indexOf(',') + 1));
  pdf.addFont(fileName, FONT, style);
}

/** Starts a new page if there is not enough space left for a table. Returns the top of the table. */
function nextTableTop(pdf: jsPDF, top: number, footSpace: number): number {
  return top <= pdf.internal.pageSize.getHeight() - footSpace ? top : newPage(pdf);
}

function newPage(pdf: jsPDF): number {
  pdf.addPage();
  return FIRST_TABLE_TOP;
}

/** The columns of a table that fit next to each other on one page. */
interface TableLayout {
  columns: readonly ExportHeader[];
  styles: ColumnStyles;
  /** Below 1 if the columns do not fit at full size. */
  scale: number;
}

interface DrawnTable extends PdfSection {
  layout: TableLayout;
  isMain: boolean;
}

function drawTable(pdf: jsPDF, top: number, report: PdfReport, table: DrawnTable): number {
  const { columns, styles, scale } = table.layout;
  autoTable(pdf, {
    columns: [...columns],
    body: [...table.rows],
    startY: top,
    pageBreak: report.keepSectionsWhole && top > FIRST_TABLE_TOP ? 'avoid' : 'auto',
    rowPageBreak: 'avoid',
    willDrawPage: ({ pageNumber, cursor }) => {
      if (!table.title || pageNumber > 1) return;
      drawLine(pdf.setTextColor(0), table.title, (cursor?.y ?? top) - 6, { isBold: true, fontSize: 11 });
    },
    margin: { top: FIRST_TABLE_TOP, bottom: 30, left: PDF_PAGE_MARGIN, right: PDF_PAGE_MARGIN },
    styles: { font: FONT, fontSize: FONT_SIZE, cellPadding: CELL_PADDING * scale, overflow: 'linebreak' },
    headStyles: { fontStyle: 'bold' },
    columnStyles: styles,
    didParseCell: (hook) => {
      if (hook.section === 'body') Object.assign(hook.cell.styles, cellStyle(hook, report, table.isMain));
      hook.cell.styles.fontSize *= scale;
    },
    ...foreignTextHooks(pdf),
  });
  const { finalY } = (pdf as jsPDF & { lastAutoTable?: { finalY?: number } }).lastAutoTable ?? {};
  return (finalY ?? FIRST_TABLE_TOP) + 24;
}

/** Every section has the same column widths. If the columns do not fit on one page, returns a layout for each page. */
function layoutsOf(
  pdf: jsPDF,
  columns: readonly ExportHeader[],
  rows: readonly ExportRow[],
  styles: ColumnStyles = {},
): TableLayout[] {
  const available = pdf.internal.pageSize.getWidth() - 2 * PDF_PAGE_MARGIN;
  const needs = columns.map((column) => columnNeeds(pdf, column, rows, styles[column.dataKey]?.fontSize));
  const needed = needs.reduce((sum, { width }) => sum + width, 0);
  const scale = Math.min(1, available / needed);
  const isReadable = scale >= MIN_SCALE;
  return (isReadable ? [needs] : columnsByPage(needs, available)).map((page) => {
    const usedScale = isReadable ? scale : 1;
    const options = [0, 1, 2].map((option) => page.map(({ widths }) => widths[option]! * usedScale));
    // The tolerance is for rounding errors. Without it, columns that fit exactly would be treated as too wide.
    const widths = widthsFor(options, available + 0.01) ?? sharedWidths(options[0]!, available);
    return {
      columns: page.map(({ column }) => column),
      styles: Object.fromEntries(
        page.map(({ column: { dataKey } }, index) => [
          dataKey,
          { ...styles[dataKey], cellWidth: widths[index]! },
        ]),
      ),
      scale: usedScale,
    };
  });
}

/**
 * Measures the width at which no word is broken, the width at which no cell wraps, and the width at which the header
 * does not wrap either.
 */
function columnNeeds(
  pdf: jsPDF,
  column: ExportHeader,
  rows: readonly ExportRow[],
  fontSize: number = FONT_SIZE,
) {
  const widest = (texts: readonly string[], size: number) => {
    const style = { isBold: true, fontSize: size, color: '' };
    pdf.setFont(FONT, 'bold').setFontSize(size);
    const longest = Math.max(0, ...texts.map(({ length }) => length));
    const candidates = new Set(texts.filter(({ length }) => length >= longest * MEASURED_SHARE));
    const width = Math.max(0, ...[...candidates].map((text) => textWidth(pdf, text, style)));
    pdf.setFont(FONT, 'normal');
    return width + 2 * CELL_PADDING + 2;
  };
  const texts = [...new Set(rows.map((row) => row[column.dataKey] ?? ''))];
  const wordsOf = (text: string) => text.split(/\s+/).map((word) => word.slice(0, MAX_WORD_LENGTH));
  const word = Math.max(widest(texts.flatMap(wordsOf), fontSize), widest(wordsOf(column.header), FONT_SIZE));
  const lines = texts.flatMap((text) => text.split('\n')).map((line) => line.slice(0, MAX_LINE_LENGTH));
  const line = Math.max(word, widest(lines, fontSize));
  const header = Math.max(line, widest([column.header], FONT_SIZE));
  return {
    column,
    width: word,
    isRepeated: REPEATED_FIELDS.includes(column.dataKey),
    widths: [word, line, header],
  };
}

/** Renders text as an image if the font lacks some of its characters. */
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
      const padding = cell.padding('left');
      const maxWidth = cell.width - 2 * padding;
      foreignTexts.get(cell)?.forEach((line, index) => {
        const top = cell.y + padding + index * fontSize * pdf.getLineHeightFactor();
        drawTextAsImage(pdf, line, { x: cell.x + padding, top, maxWidth }, style);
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
    isMain && PDF_RANK_FIELDS.includes(header.dataKey) && RANK_FILLS[Number(record[header.dataKey])];
  if (!rankFill) return style;
  return { ...style, fontStyle: 'bold', fontSize: 11, textColor: [0, 0, 0], fillColor: rankFill };
}

/** If the style function fails, the row or cell is printed without this style. */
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
  const right = width - PDF_PAGE_MARGIN;
  const pages = pdf.getNumberOfPages();
  const logoSize = fittedLogo(pdf);

  for (let page = 1; page <= pages; page++) {
    pdf.setPage(page).setFont(FONT, 'normal').setTextColor(0);
    drawLine(pdf, title, 32, { fontSize: 18, reserved: LOGO_BOX.width + 10 });
    for (const [index, line] of subtitle.split('\n').entries()) {
      if (line) drawLine(pdf, line, 50 + index * SUBTITLE_LINE_HEIGHT, { fontSize: 10 });
    }
    pdf.addImage(logo, 'PNG', right - logoSize.width, 16, logoSize.width, logoSize.height);
    pdf.setFontSize(9).text(footer, PDF_PAGE_MARGIN, foot);
    pdf.text(`${pageLabel} ${page} / ${pages}`, right, foot, { align: 'right' });
  }
}

/** Prints one line of text, in a smaller font if it is too long. */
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
  const room = pdf.internal.pageSize.getWidth() - 2 * PDF_PAGE_MARGIN - reserved;
  const needed = textWidth(pdf, text, { isBold, fontSize: fullSize, color: '' });
  const fontSize = fullSize * Math.min(1, room / needed);
  pdf.setFontSize(fontSize);
  if (isPrintable(pdf, text)) pdf.text(text, PDF_PAGE_MARGIN, baseline);
  else {
    const position = { x: PDF_PAGE_MARGIN, top: baseline - fontSize };
    drawTextAsImage(pdf, text, position, { isBold, fontSize, color: 'black' });
  }
  pdf.setFont(FONT, 'normal');
}

function fittedLogo(pdf: jsPDF) {
  const { width, height } = pdf.getImageProperties(logo);
  const scale = Math.min(LOGO_BOX.width / width, LOGO_BOX.height / height);
  return { width: width * scale, height: height * scale };
}
