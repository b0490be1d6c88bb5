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
import { drawTextPicture, isPrintable, textWidth } from './pdfText';

/** Left and right margin, and the left edge of every text; all measures are points. */
const PAGE_MARGIN = 30;
const FIRST_TABLE_TOP = 76;
const LOGO_BOX = { width: 75, height: 24 };
const FONT = 'DejaVuSansCondensed';
const FONT_SIZE = 9;
const SUBTITLE_LINE_HEIGHT = 12;
const CELL_PADDING = 5;
/** Longer texts ask for no wider column; they are wrapped, and such words broken. */
const LONGEST_LINE = 40;
const LONGEST_WORD = 24;
/** Of two texts the one with fewer letters can be wider, but hardly with so many fewer. */
const FULLEST_SHARE = 0.6;
/** Smaller letters cannot be read on a board. */
const SMALLEST_SCALE = 0.75;
/** They are repeated where a table goes on beside itself. */
const ROW_NAMES = ['bib', 'name', 'full_name'];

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

/** A table that would begin too near the foot begins on a new page. */
function nextTableTop(pdf: jsPDF, top: number, footSpace: number): number {
  return top <= pdf.internal.pageSize.getHeight() - footSpace ? top : newPage(pdf);
}

function newPage(pdf: jsPDF): number {
  pdf.addPage();
  return FIRST_TABLE_TOP;
}

/** The columns that stand beside each other on a page. */
interface TableLayout {
  columns: readonly ExportHeader[];
  styles: ColumnStyles;
  /** Of letters and paddings: below 1 where the columns would not fit otherwise. */
  scale: number;
}

interface DrawnTable extends PdfSection {
  layout: TableLayout;
  /** The grid's own rows, not an additional table. */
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
    margin: { top: FIRST_TABLE_TOP, bottom: 30, left: PAGE_MARGIN, right: PAGE_MARGIN },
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

/** Widths by what the columns hold, the same in every section. Columns that do not fit go on further pages. */
function layoutsOf(
  pdf: jsPDF,
  columns: readonly ExportHeader[],
  rows: readonly ExportRow[],
  styles: ColumnStyles = {},
): TableLayout[] {
  const available = pdf.internal.pageSize.getWidth() - 2 * PAGE_MARGIN;
  const needs = columns.map((column) => columnNeeds(pdf, column, rows, styles[column.dataKey]?.fontSize));
  const needed = needs.reduce((sum, { width }) => sum + width, 0);
  const scale = Math.min(1, available / needed);
  const isReadable = scale >= SMALLEST_SCALE;
  return (isReadable ? [needs] : columnsByPage(needs, available)).map((page) => {
    const usedScale = isReadable ? scale : 1;
    const wishes = [0, 1, 2].map((wish) => page.map(({ wishes }) => wishes[wish]! * usedScale));
    // Rounding must not cost the last column its place.
    const widths = widthsFor(wishes, available + 0.01) ?? sharedWidths(wishes[0]!, available);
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

/** The widths with which no word breaks, no text does, and not even the header. */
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
    const candidates = new Set(texts.filter(({ length }) => length >= longest * FULLEST_SHARE));
    const width = Math.max(0, ...[...candidates].map((text) => textWidth(pdf, text, style)));
    pdf.setFont(FONT, 'normal');
    return width + 2 * CELL_PADDING + 2;
  };
  const texts = [...new Set(rows.map((row) => row[column.dataKey] ?? ''))];
  const wordsOf = (text: string) => text.split(/\s+/).map((word) => word.slice(0, LONGEST_WORD));
  const word = Math.max(widest(texts.flatMap(wordsOf), fontSize), widest(wordsOf(column.header), FONT_SIZE));
  const lines = texts.flatMap((text) => text.split('\n')).map((line) => line.slice(0, LONGEST_LINE));
  const line = Math.max(word, widest(lines, fontSize));
  const header = Math.max(line, widest([column.header], FONT_SIZE));
  return {
    column,
    width: word,
    namesRow: ROW_NAMES.includes(column.dataKey),
    wishes: [word, line, header],
  };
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
      const padding = cell.padding('left');
      const maxWidth = cell.width - 2 * padding;
      foreignTexts.get(cell)?.forEach((line, index) => {
        const top = cell.y + padding + index * fontSize * pdf.getLineHeightFactor();
        drawTextPicture(pdf, line, { x: cell.x + padding, top, maxWidth }, style);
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
