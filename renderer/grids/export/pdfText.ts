import type { jsPDF } from 'jspdf';

/** Text in right-to-left scripts, which the PDF library does not support. */
const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;
/** In image pixels per point. Images of text then look as sharp as normal text when printed. */
const SHARPNESS = 4;

export interface PdfTextStyle {
  isBold: boolean;
  fontSize: number;
  color: string;
}

interface EmbeddedFont {
  metadata: { characterToGlyph: (code: number) => number };
}

/** The embedded font lacks, for example, emoji and East Asian scripts. */
export function isPrintable(pdf: jsPDF, text: string): boolean {
  const { metadata } = pdf.getFont() as unknown as EmbeddedFont;
  for (let index = 0; index < text.length; index++) {
    const code = text.charCodeAt(index);
    if (code >= 32 && metadata.characterToGlyph(code) === 0) return false;
  }
  return !RIGHT_TO_LEFT.test(text);
}

export function textWidth(pdf: jsPDF, text: string, style: PdfTextStyle): number {
  if (isPrintable(pdf, text)) return pdf.getTextWidth(text);
  return canvasFor(style).measureText(text).width / SHARPNESS;
}

/**
 * Uses the fonts that are installed on this computer. The PDF library would cut off the text at the first character
 * that the embedded font lacks.
 */
export function drawTextAsImage(
  pdf: jsPDF,
  text: string,
  position: { x: number; top: number; maxWidth?: number },
  style: PdfTextStyle,
): void {
  const measured = canvasFor(style).measureText(text).width;
  if (measured === 0) return;
  const height = style.fontSize * 1.3;
  const context = canvasFor(style, { width: Math.ceil(measured), height: Math.ceil(height * SHARPNESS) });
  context.fillText(text, 0, style.fontSize * SHARPNESS);

  const width = Math.min(measured / SHARPNESS, position.maxWidth ?? Infinity);
  const picture = context.canvas.toDataURL('image/png');
  pdf.addImage(picture, 'PNG', position.x, position.top, width, height, undefined, 'FAST');
}

function canvasFor(
  { isBold, fontSize, color }: PdfTextStyle,
  size = { width: 1, height: 1 },
): CanvasRenderingContext2D {
  const canvas = Object.assign(document.createElement('canvas'), size);
  const context = canvas.getContext('2d')!;
  context.font = `${isBold ? 'bold ' : ''}${fontSize * SHARPNESS}px sans-serif`;
  context.fillStyle = color;
  return context;
}
