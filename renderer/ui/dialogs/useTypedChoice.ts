import { useState } from 'react';

/**
 * Returns properties for an `Autocomplete`. When the field loses the focus, the typed choice is selected, even if the
 * operator did not press Enter.
 */
export function useTypedChoice() {
  const [isTyped, setTyped] = useState(false);
  return {
    // If the operator has typed nothing, leaving the field must not select the first option.
    autoSelect: isTyped,
    onInputChange: (_event: unknown, text: string, reason: string) =>
      setTyped(reason === 'input' && text.trim() !== ''),
    // Clears the selection of the page. Otherwise, the browser would not select the whole text on the next click, and
    // typing would not replace it.
    onBlur: () => document.getSelection()?.removeAllRanges(),
  };
}
