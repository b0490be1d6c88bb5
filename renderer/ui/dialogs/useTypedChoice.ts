import { useState } from 'react';

/** Properties for an `Autocomplete` that accepts a typed choice when the field loses focus, even without Enter. */
export function useTypedChoice() {
  const [isTyped, setTyped] = useState(false);
  return {
    // If nothing was typed, leaving the field must not select the first option.
    autoSelect: isTyped,
    onInputChange: (_event: unknown, text: string, reason: string) =>
      setTyped(reason === 'input' && text.trim() !== ''),
    // A click selects the whole text, so that typing replaces it. The browser does this only if nothing else is
    // selected.
    onBlur: () => document.getSelection()?.removeAllRanges(),
  };
}
