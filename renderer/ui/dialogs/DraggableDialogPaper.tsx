import Paper, { type PaperProps } from '@mui/material/Paper';
import { useEffect, useLayoutEffect, useRef } from 'react';
import Draggable, { type DraggableProps } from 'react-draggable';
import { listenForDrags, placeAt, type DragCallback } from './manualDrag';

const DEFAULT_HANDLE = '#draggable-dialog-title';
const DEFAULT_CANCEL = '.draggable-cancel, .draggable-cancel *';

type LibraryOptions = Partial<Omit<DraggableProps, 'defaultPosition' | 'onStart' | 'onStop' | 'children'>>;

interface PaperDragOptions extends LibraryOptions {
  /** "library" starts in the centre of the window. Docks use "manual", because they set their own position. */
  mode?: 'library' | 'manual';
  /** Used only in the mode "manual", as are `onStart` and `onStop`. */
  defaultPosition?: { x: unknown; y: unknown };
  onStart?: DragCallback;
  onStop?: DragCallback;
}

export interface DraggableDialogPaperProps extends PaperProps {
  draggableProps?: PaperDragOptions;
}

export function DraggableDialogPaper({ draggableProps = {}, ...paperProps }: DraggableDialogPaperProps) {
  const { mode, defaultPosition: _position, onStart: _start, onStop: _stop, ...options } = draggableProps;
  if (mode === 'manual') {
    return <ManualPaper draggableProps={draggableProps} {...paperProps} />;
  }
  return <LibraryPaper draggableProps={options} {...paperProps} />;
}

function LibraryPaper({ draggableProps, ...paperProps }: PaperProps & { draggableProps: LibraryOptions }) {
  const paper = useRef<HTMLDivElement>(null);
  return (
    <Draggable nodeRef={paper} handle={DEFAULT_HANDLE} cancel={DEFAULT_CANCEL} {...draggableProps}>
      <Paper ref={paper} {...paperProps} />
    </Draggable>
  );
}

function ManualPaper({ draggableProps, ...paperProps }: PaperProps & { draggableProps: PaperDragOptions }) {
  const {
    handle = DEFAULT_HANDLE,
    cancel = DEFAULT_CANCEL,
    defaultPosition,
    onStart,
    onStop,
  } = draggableProps;
  const paper = useRef<HTMLDivElement>(null);
  const committed = useRef({ x: 0, y: 0 });
  const x = finiteOrZero(defaultPosition?.x);
  const y = finiteOrZero(defaultPosition?.y);

  useLayoutEffect(() => {
    committed.current = { x, y };
    placeAt(paper.current!, committed.current);
  }, [x, y]);

  useEffect(
    () => listenForDrags(paper.current!, committed, { handle, cancel, onStart, onStop }),
    [handle, cancel, onStart, onStop],
  );

  return <Paper ref={paper} {...paperProps} />;
}

function finiteOrZero(value: unknown): number {
  return typeof value === 'number' && Number.isFinite(value) ? value : 0;
}
