/*
 * Turns pointer drags, arrow keys and double-clicks into drawer widths between the given limits.
 * The parent owns the width: `onResize` reports each step, and `onResizeEnd` reports the final
 * value once a change is complete. Keyboard and double-click changes send both calls directly
 * after each other.
 */
import Box from '@mui/material/Box';
import Tooltip from '@mui/material/Tooltip';
import { useRef, useState, type KeyboardEvent, type PointerEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { clamp } from '../../domain/rules/clamp';

interface DrawerResizeHandleProps {
  width: number;
  minWidth: number;
  maxWidth: number;
  onResize: (width: number) => void;
  onResizeEnd: (width: number) => void;
}

/**
 * `pointerX` and `startWidth` stay fixed during a drag, while `width` is the latest clamped
 * result.
 */
interface Drag {
  pointerX: number;
  startWidth: number;
  width: number;
}

const STEP = 16;
const LARGE_STEP = 48;

/** The drawer's left edge. It can be dragged, or moved with the arrow keys. */
export function DrawerResizeHandle(props: DrawerResizeHandleProps) {
  const { width, minWidth, maxWidth, onResize, onResizeEnd } = props;
  const { t } = useTranslation();
  // A ref, so that moves and the end of the drag read the newest values without waiting for a
  // render. Null means that no drag is active.
  const drag = useRef<Drag>(null);
  const [isDragging, setDragging] = useState(false);

  function startDrag(event: PointerEvent<HTMLElement>): void {
    // Only the primary button starts a drag.
    if (event.button !== 0) return;
    // Capture keeps the move and up events coming to this thin handle after the pointer has left
    // it.
    event.currentTarget.setPointerCapture(event.pointerId);
    drag.current = { pointerX: event.clientX, startWidth: width, width };
    setDragging(true);
  }

  function continueDrag(event: PointerEvent): void {
    if (!drag.current) return;
    const { startWidth, pointerX } = drag.current;
    // The handle is on the left edge, so moving left widens the drawer. From width 400 at x 1000,
    // moving to x 950 gives 400 + 1000 - 950 = 450, before clamping.
    drag.current.width = clamp(startWidth + pointerX - event.clientX, minWidth, maxWidth);
    onResize(drag.current.width);
  }

  function endDrag(): void {
    if (!drag.current) return;
    onResizeEnd(drag.current.width);
    drag.current = null;
    setDragging(false);
  }

  function resizeTo(wanted: number): void {
    const next = clamp(wanted, minWidth, maxWidth);
    onResize(next);
    onResizeEnd(next);
  }

  function resizeByKey(event: KeyboardEvent): void {
    const step = event.shiftKey ? LARGE_STEP : STEP;
    // At width 400, ArrowLeft asks for 416, or 448 with Shift.
    const widths: Record<string, number | undefined> = {
      ArrowLeft: width + step,
      ArrowRight: width - step,
      Home: minWidth,
      End: maxWidth,
    };
    const wanted = widths[event.key];
    // Other keys, such as Tab, keep their normal behavior.
    if (wanted === undefined) return;
    event.preventDefault();
    resizeTo(wanted);
  }

  return (
    <Tooltip title={t('Drag to resize · Double-click to reset')} placement="left">
      <Box
        role="separator"
        tabIndex={0}
        aria-orientation="vertical"
        aria-label={t('Resize participant drawer')}
        aria-valuenow={Math.round(width)}
        aria-valuemin={minWidth}
        aria-valuemax={maxWidth}
        onPointerDown={startDrag}
        onPointerMove={continueDrag}
        onPointerUp={endDrag}
        onPointerCancel={endDrag}
        onDoubleClick={() => resizeTo(maxWidth)}
        onKeyDown={resizeByKey}
        sx={{
          position: 'absolute',
          insetBlock: 0,
          left: -6,
          width: 12,
          zIndex: 1,
          cursor: 'ew-resize',
          touchAction: 'none',
          userSelect: 'none',
          outline: 'none',
          '&::after': {
            content: '""',
            position: 'absolute',
            insetBlock: 0,
            left: 5,
            width: 2,
            bgcolor: isDragging ? 'primary.main' : undefined,
          },
          '&:hover::after, &:focus-visible::after': { bgcolor: 'primary.main' },
        }}
      />
    </Tooltip>
  );
}
