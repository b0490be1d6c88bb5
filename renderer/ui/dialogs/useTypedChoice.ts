import { useState } from 'react';

/** Properties of a list of choices: what was typed also counts when the field is left without Enter. */
export function useTypedChoice() {
  const [isTyped, setTyped] = useState(false);
  return {
    // A list that was only opened must not choose its first entry.
    autoSelect: isTyped,
    onInputChange: (_event: unknown, text: string, reason: string) =>
      setTyped(reason === 'input' && text.trim() !== ''),
    // A click selects the whole text, so that typing replaces it, but not while the browser still keeps a selection.
    onBlur: () => document.getSelection()?.removeAllRanges(),
  };
}
