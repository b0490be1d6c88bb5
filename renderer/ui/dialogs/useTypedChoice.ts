import { useState } from 'react';

/** Properties for an `Autocomplete` that selects the typed choice when the field loses the focus. */
export function useTypedChoice() {
  const [isTyped, setTyped] = useState(false);
  return {
    // If the operator has typed nothing, leaving the field must not select the first option.
    autoSelect: isTyped,
    onInputChange: (_event: unknown, text: string, reason: string) =>
      setTyped(reason === 'input' && text.trim() !== ''),
    // Selecting exactly the typed name does not change the text, so `onInputChange` is not called.
    onClose: (_event: unknown, reason: string) => {
      if (reason === 'selectOption' || reason === 'blur') setTyped(false);
    },
    // Otherwise, the next click would not select the whole text.
    onBlur: () => document.getSelection()?.removeAllRanges(),
  };
}
