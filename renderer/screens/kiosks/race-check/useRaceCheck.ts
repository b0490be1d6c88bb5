import { useCallback, useEffect, useState } from 'react';
import type { RaceCheckEntry, RaceCheckView } from '../../../domain/results/screenViews';
import { useBibInput } from '../useBibInput';
import { findEntries, isEmptyView } from './raceCheckModel';

const MODE_NOTE_MS = 9000;

export function useRaceCheck(view: RaceCheckView | null | undefined) {
  const input = useBibInput();
  const [results, setResults] = useState<RaceCheckEntry[]>([]);
  const [selected, select] = useState<RaceCheckEntry>();
  const [isPresenting, setIsPresenting] = useState(false);
  const [hasModeNote, setHasModeNote] = useState(true);

  useEffect(() => {
    const timer = setTimeout(() => setHasModeNote(false), MODE_NOTE_MS);
    return () => clearTimeout(timer);
  }, []);

  function show(found: RaceCheckEntry[], errorKey?: string): void {
    setResults(found);
    select(found[0]);
    setIsPresenting(false);
    input.setError(errorKey && found.length === 0 ? { key: errorKey, bib: input.bib } : null);
  }

  function search(): void {
    if (!input.bib) return show([], 'Enter a bib number.');
    if (isEmptyView(view)) return show([], 'Waiting for the latest live results snapshot.');
    try {
      show(findEntries(view, input.bib), 'No race result found for bib #{{bib}}.');
    } catch {
      show([], 'Unable to load race results. Try again.');
    }
  }

  function clear(): void {
    input.type('');
    show([]);
  }

  const present = () => setIsPresenting(true);
  const endPresentation = useCallback(() => setIsPresenting(false), []);
  return {
    input,
    results,
    selected,
    select,
    search,
    clear,
    hasModeNote,
    isPresenting,
    present,
    endPresentation,
  };
}
