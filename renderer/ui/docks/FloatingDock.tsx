import type { PaperProps } from '@mui/material/Paper';
import Portal from '@mui/material/Portal';
import type { Theme } from '@mui/material/styles';
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { setDockDragging } from '../../domain/stores/dockInteraction';
import { DraggableDialogPaper } from '../dialogs/DraggableDialogPaper';
import type { DragData, Point } from '../dialogs/manualDrag';

interface FloatingDockProps extends Omit<PaperProps, 'onDrop'> {
  dockId: string;
  label: string;
  /** The top left corner. If omitted, `sx` sets the position. */
  position?: Point;
  /**
   * The edge of the window to which the dock is attached. If omitted, the dock floats above dialogs and can be dragged.
   */
  attachedTo?: 'right' | 'bottom';
  /** If the caller does not update `position`, the dock moves back. */
  onDrop?: (position: Point) => void;
  /** Not called during a drag, because the pointer may briefly leave the moving dock. */
  onHoverChange?: (isHovered: boolean) => void;
}

const CORNERS = { right: '10px 0 0 10px', bottom: '10px 10px 0 0', none: '10px' };

/** A panel that stays visible above the workspace. Its content stays mounted when the dock is moved or detached. */
export function FloatingDock(props: FloatingDockProps) {
  const { dockId, label, position, attachedTo, onDrop, onHoverChange, sx, ...paper } = props;
  const { isDragging, onStart, onStop } = useDockDrag(dockId, position, onDrop);
  const hover = (isHovered: boolean) => (isDragging ? undefined : () => onHoverChange?.(isHovered));

  const frame = {
    position: 'fixed',
    ...(position && { top: 0, left: 0 }),
    zIndex: ({ zIndex }: Theme) => (attachedTo ? zIndex.drawer + 1 : zIndex.modal + 1),
    boxSizing: 'border-box',
    display: 'flex',
    flexDirection: 'column',
    overflow: 'hidden',
    border: 1,
    borderColor: 'divider',
    borderRadius: CORNERS[attachedTo ?? 'none'],
    bgcolor: 'custom.modalBackground',
    backgroundImage: 'none',
    '& [data-dock-handle]': { cursor: attachedTo ? undefined : 'move' },
  };
  return (
    <Portal>
      <DraggableDialogPaper
        role="region"
        aria-label={label}
        elevation={attachedTo ? 6 : 16}
        onMouseEnter={hover(true)}
        onMouseLeave={hover(false)}
        draggableProps={{
          mode: 'manual',
          defaultPosition: position,
          handle: attachedTo ? ':not(*)' : '[data-dock-handle]',
          onStart,
          onStop,
        }}
        sx={[frame, ...[sx ?? false].flat(), isDragging && plainWhileDragged]}
        {...paper}
      />
    </Portal>
  );
}

const plainWhileDragged = { boxShadow: 'none', backdropFilter: 'none', transition: 'none' };

/** The callbacks stay the same on every render, because new callbacks would end a drag in progress. */
function useDockDrag(dockId: string, position: Point | undefined, onDrop: FloatingDockProps['onDrop']) {
  const [isDragging, setIsDragging] = useState(false);
  const latest = useRef({ position, onDrop });
  useLayoutEffect(() => {
    latest.current = { position, onDrop };
  });

  useEffect(() => {
    if (!isDragging) return;
    setDockDragging(dockId, true);
    return () => setDockDragging(dockId, false);
  }, [dockId, isDragging]);

  const onStart = useCallback(() => setIsDragging(true), []);
  const onStop = useCallback((_event: MouseEvent, { x, y }: DragData) => {
    setIsDragging(false);
    latest.current.onDrop?.({ x, y });
    return latest.current.position;
  }, []);
  return { isDragging, onStart, onStop };
}
