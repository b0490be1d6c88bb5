import { useState } from 'react';

/** Text that the operator types over a stored value. */
export interface Draft {
  text: string;
  /** The stored value has changed since the operator started typing. Saving the draft would replace it. */
  hasConflict: boolean;
  type: (text: string) => void;
  drop: () => void;
  /** Called when an editor opens. Drops text that was typed over an older value. */
  open: () => void;
}

/** Follows the stored value until the operator types. The typed text is kept until it is dropped. */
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
