import { useEffect, useRef, useState } from 'react';

const CLOSE_DELAY = 180;

/** State of a panel that opens on hover while it is `available`, and closes shortly after the pointer has left it. */
export function useHoverPanel(available: boolean) {
  const [requested, setRequested] = useState(false);
  const pendingClose = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(pendingClose.current), []);

  function request(open: boolean): void {
    clearTimeout(pendingClose.current);
    setRequested(open);
  }

  const enter = () => {
    if (available) request(true);
  };
  const leave = () => {
    clearTimeout(pendingClose.current);
    pendingClose.current = setTimeout(() => setRequested(false), CLOSE_DELAY);
  };

  return {
    open: requested && available,
    request,
    toggle: () => {
      if (available) request(!requested);
    },
    enter,
    leave,
  };
}
