import { useEffect, useRef, useState } from 'react';

const PEEK = 3000;

/** A menu that opens by itself for a moment whenever another event is open. */
export function usePeekingMenu(eventToken: string | undefined) {
  const [open, setOpen] = useState(true);
  const [byOperator, setByOperator] = useState(false);
  const pendingClose = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => {
    setOpen(true);
    setByOperator(false);
    pendingClose.current = setTimeout(() => setOpen(false), PEEK);
    return () => clearTimeout(pendingClose.current);
  }, [eventToken]);

  return {
    open,
    /** The operator opened it, so the keyboard may move into it. */
    byOperator,
    toggle: () => {
      clearTimeout(pendingClose.current);
      setByOperator(!open);
      setOpen(!open);
    },
    /** It does not fold up beneath a pointer on its way to an entry. */
    keepOpen: () => clearTimeout(pendingClose.current),
    close: () => setOpen(false),
  };
}
