import { useEffect, useRef } from 'react';

/**
 * Returns a function that closes a dialog after a long operation. Does nothing if the operator has already closed the
 * dialog, because another dialog may be open by then.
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
