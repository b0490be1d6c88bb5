import { useState } from 'react';

export interface Draft {
  text: string;
  /**
   * Whether the stored value has changed since the operator started typing. Saving would then overwrite the new value.
   */
  hasConflict: boolean;
  type: (text: string) => void;
  drop: () => void;
  /** Clears an old draft if the stored value has changed since then. */
  open: () => void;
}

/** The draft's text is the stored value until the operator types, and again after `drop`. */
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
