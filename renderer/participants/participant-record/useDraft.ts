import { useState } from 'react';

/** What is typed over a stored text. */
export interface Draft {
  text: string;
  /** Somebody else has stored another text since the typing began: saved, the draft would replace it. */
  isOvertaken: boolean;
  type: (text: string) => void;
  drop: () => void;
  /** For an editor that opens: what was typed over an older text is out of date. */
  open: () => void;
}

/** A text that follows the stored one until somebody types. What is typed stays until it is dropped. */
export function useDraft(stored: string): Draft {
  const [typed, setTyped] = useState<{ over: string; text: string } | null>(null);
  const isOutOfDate = typed !== null && typed.over !== stored;
  return {
    text: typed?.text ?? stored,
    isOvertaken: isOutOfDate && typed.text !== stored,
    type: (text) => setTyped({ over: typed?.over ?? stored, text }),
    drop: () => setTyped(null),
    open: () => isOutOfDate && setTyped(null),
  };
}
