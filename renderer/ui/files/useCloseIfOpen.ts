import { useEffect, useRef } from 'react';

/**
 * Wraps a dialog's `onClose` for the end of a long operation. If the operator has closed the dialog by then, the call
 * must not close the next dialog.
 */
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
