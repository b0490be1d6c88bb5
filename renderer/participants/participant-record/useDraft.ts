import { useState } from 'react';

/** A text that the operator is typing to replace a stored value. */
export interface Draft {
  text: string;
  /**
   * Whether the stored value has changed since the operator started typing. If so, saving the draft would overwrite the
   * new value.
   */
  hasConflict: boolean;
  type: (text: string) => void;
  drop: () => void;
  /** Called when the editor opens. Clears an old draft if the stored value has changed since then. */
  open: () => void;
}

/** Returns the stored value until the operator types. Then returns the typed text until `drop` is called. */
export function useDraft(stored: string): Draft {
  const [typed, setTyped] = useState<{ over: string; text: string } | null>(null);
  const isOutOfDate = typed !== null && typed.over !== stored;
  return {
    text: typed?.text ?? stored,
    hasConflict: isOutOfDate && typed.text !== stored,
    type: (text) => setTyped({ over: typed?.over ?? stored, text }),
    drop: () => setTyped(null),
    open: () => isOutOfDate && setTyped(null),
  };
}
