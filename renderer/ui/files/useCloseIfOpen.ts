import { useEffect, useRef } from 'react';

/**
 * Closes a dialog after a long operation, unless the operator has already closed it. Another dialog may be open by
 * then.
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
