import { Tooltip } from '@mui/material';
import { useEffect, useState, type ReactNode, type RefObject } from 'react';
import { cellTooltips } from '../library/cellTooltips';

interface TooltipTarget {
  element: Element;
  content: ReactNode;
  isPanel?: boolean;
}

const PANEL = { maxWidth: 320, color: 'common.white', bgcolor: 'rgba(0, 0, 0, 0.88)' };

function tooltipTargetAt(target: Element): TooltipTarget | null {
  const element = target.closest<HTMLElement>('[data-tooltip]');
  if (element) return { element, content: <TooltipText text={element.dataset.tooltip!} /> };
  const cell = target.closest('.tvk-part');
  const content = cell && cellTooltips.get(cell)?.();
  return cell && content ? { element: cell, content, isPanel: true } : truncatedText(target);
}

/** Returns the full text of an element if the text is cut off on screen. */
function truncatedText(target: Element): TooltipTarget | null {
  const element = target.closest('.ag-cell .tvk-ellipsis, .ag-cell .tvk-part, .ag-cell');
  const isTruncated = element && element.scrollWidth > element.clientWidth;
  return isTruncated ? { element, content: element.textContent } : null;
}

function TooltipText({ text }: { text: string }) {
  const [heading, ...entries] = text.split('\n');
  if (!text.includes('\t')) return text;
  return (
    <div className="tvk-tooltip-list">
      <strong>{heading}</strong>
      {entries.map((entry, index) => {
        const [name, value] = entry.split('\t');
        return (
          <div key={index}>
            <span>{name}</span>
            <strong>{value}</strong>
          </div>
        );
      })}
    </div>
  );
}

/**
 * All elements with `data-tooltip` share this tooltip, because rendering a tooltip for each element would double the
 * time to render a row.
 */
export function GridTooltip({ rootRef }: { rootRef: RefObject<HTMLElement | null> }) {
  const [part, setPart] = useState<TooltipTarget | null>(null);

  useEffect(() => {
    const root = rootRef.current;
    if (!root) return;
    const point = ({ target }: Event) => setPart(tooltipTargetAt(target as Element));
    const leave = () => setPart(null);
    root.addEventListener('mouseover', point);
    root.addEventListener('focusin', point);
    root.addEventListener('mouseleave', leave);
    root.addEventListener('scroll', leave, true);
    return () => {
      root.removeEventListener('mouseover', point);
      root.removeEventListener('focusin', point);
      root.removeEventListener('mouseleave', leave);
      root.removeEventListener('scroll', leave, true);
    };
  }, [rootRef]);

  if (!part) return null;
  return (
    <Tooltip
      open
      arrow
      title={part.content}
      placement={part.isPanel ? 'right' : 'bottom'}
      slotProps={{ popper: { anchorEl: part.element }, tooltip: { sx: part.isPanel ? PANEL : undefined } }}
    >
      <span />
    </Tooltip>
  );
}
