export interface Point {
  x: number;
  y: number;
}

export interface DragData extends Point {
  node: HTMLElement;
  deltaX: number;
  deltaY: number;
  lastX: number;
  lastY: number;
}

/** If the callback returns a position at the end of a drag, the node is moved there. */
export type DragCallback = (event: MouseEvent, data: DragData) => Point | void;

export interface ManualDragOptions {
  handle?: string;
  cancel?: string;
  onStart?: DragCallback;
  onStop?: DragCallback;
}

export function placeAt(node: HTMLElement, { x, y }: Point): void {
  node.style.transform = `translate3d(${x}px, ${y}px, 0)`;
}

/**
 * Lets the operator drag `node` by its handle. Returns a function that removes the listeners and cancels a drag in
 * progress.
 */
export function listenForDrags(
  node: HTMLElement,
  committed: { current: Point },
  { handle, cancel, onStart, onStop }: ManualDragOptions,
): () => void {
  let dropDrag = () => {};

  function startsDrag(event: MouseEvent): boolean {
    const { target } = event;
    if (event.button !== 0 || !(target instanceof Element)) return false;
    if (cancel && target.closest(cancel)) return false;
    return !handle || node.contains(target.closest(handle));
  }

  function start(press: MouseEvent): void {
    if (!startsDrag(press)) return;
    dropDrag();

    const origin = committed.current;
    const savedUserSelect = document.body.style.userSelect;
    let live = origin;
    let frame = 0;

    function move(event: MouseEvent): void {
      live = {
        x: origin.x + event.clientX - press.clientX,
        y: origin.y + event.clientY - press.clientY,
      };
      frame ||= requestAnimationFrame(() => {
        frame = 0;
        placeAt(node, live);
      });
    }

    function stop(event: MouseEvent): void {
      dropDrag();
      committed.current = onStop?.(event, dragData(node, live, origin)) ?? live;
      placeAt(node, committed.current);
    }

    dropDrag = () => {
      dropDrag = () => {};
      window.removeEventListener('mousemove', move);
      window.removeEventListener('mouseup', stop);
      cancelAnimationFrame(frame);
      document.body.style.userSelect = savedUserSelect;
    };

    document.body.style.userSelect = 'none';
    onStart?.(press, dragData(node, origin, origin));
    window.addEventListener('mousemove', move, { passive: true });
    window.addEventListener('mouseup', stop, { passive: true });
    press.preventDefault();
  }

  node.addEventListener('mousedown', start);
  return () => {
    node.removeEventListener('mousedown', start);
    dropDrag();
  };
}

function dragData(node: HTMLElement, position: Point, origin: Point): DragData {
  return {
    node,
    ...position,
    deltaX: position.x - origin.x,
    deltaY: position.y - origin.y,
    lastX: origin.x,
    lastY: origin.y,
  };
}
