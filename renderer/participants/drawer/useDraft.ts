import { useState } from 'react';

/** What is typed over a stored text, until somebody stores another one. */
export function useDraft(stored: string): [draft: string, setDraft: (text: string) => void] {
  const [typed, setTyped] = useState({ over: stored, text: stored });
  const draft = typed.over === stored ? typed.text : stored;
  return [draft, (text) => setTyped({ over: stored, text })];
}
