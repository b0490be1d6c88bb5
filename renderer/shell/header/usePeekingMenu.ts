import { useEffect, useRef, useState } from 'react';

const PEEK = 3000;

/** State of a menu that opens for a few seconds whenever another event is opened. */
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
    /** The menu takes the keyboard focus only if the operator opened it. */
    byOperator,
    toggle: () => {
      clearTimeout(pendingClose.current);
      setByOperator(!open);
      setOpen(!open);
    },
    /** Keeps the menu open while the pointer moves towards an entry. */
    keepOpen: () => clearTimeout(pendingClose.current),
    close: () => setOpen(false),
  };
}
