import type { Theme } from '@mui/material/styles';

export interface TooltipLine {
  text: string;
  isBold?: boolean;
  /** If missing, there is no dot before the text. */
  color?: string;
}

export function tooltipStyle({ palette }: Theme) {
  return {
    appendTo: 'body',
    transitionDuration: 0,
    backgroundColor: palette.custom.menuBackground,
    borderColor: palette.divider,
    textStyle: { color: palette.text.primary, fontSize: 13 },
    extraCssText: 'max-width: 340px; white-space: normal;',
  };
}

/** An element instead of an HTML string, because names that people typed could contain HTML. */
export function tooltipElement(lines: readonly TooltipLine[]): HTMLElement {
  const box = document.createElement('div');
  for (const { text, isBold, color } of lines) {
    const line = box.appendChild(document.createElement('div'));
    line.style.fontWeight = isBold ? '700' : '400';
    if (color) {
      const dot = line.appendChild(document.createElement('span'));
      dot.style.color = color;
      dot.textContent = '● ';
    }
    line.append(text);
  }
  return box;
}
