import { useState } from 'react';

/** Properties for an `Autocomplete` that also accepts a typed choice when the field loses focus without Enter. */
export function useTypedChoice() {
  const [isTyped, setTyped] = useState(false);
  return {
    // Leaving a list that was only opened must not select its first option.
    autoSelect: isTyped,
    onInputChange: (_event: unknown, text: string, reason: string) =>
      setTyped(reason === 'input' && text.trim() !== ''),
    // A click selects the whole text, so that typing replaces it. The browser does this only if nothing else is
    // selected.
    onBlur: () => document.getSelection()?.removeAllRanges(),
  };
}
