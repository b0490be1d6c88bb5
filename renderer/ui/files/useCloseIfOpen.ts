import { useEffect, useRef } from 'react';

/** A dialog's `onClose` for the end of long work: once it was closed, the end must not close its successor. */
export function useCloseIfOpen(onClose: () => void): () => void {
  const isOpen = useRef(false);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  return () => {
    if (isOpen.current) onClose();
  };
}
