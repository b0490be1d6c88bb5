import { searchText } from '../../domain/formats/searchText';
import type { AgeGroup, Race } from '../../domain/generated/records';

/** An existing option, or a new name that the operator typed. */
export interface CodeEntry {
  code: string;
  label: string;
}

export function codeEntries(codes: readonly (string | null | undefined)[] | null | undefined): CodeEntry[] {
  const named = (codes ?? []).filter((code): code is string => Boolean(code));
  return [...new Set(named)].map((code) => ({ code, label: code }));
}

export function raceEntries(races: readonly Race[]): CodeEntry[] {
  return races.flatMap(({ race_token, name }) =>
    race_token && race_token !== 'all' ? { code: race_token, label: name ?? race_token } : [],
  );
}

export function ageGroupEntries(ageGroups: readonly AgeGroup[]): CodeEntry[] {
  return ageGroups.flatMap(({ code, label, gender }) => {
    const meaning = [label, gender].filter(Boolean).join(' ');
    return code ? { code, label: meaning ? `${code} (${meaning})` : code } : [];
  });
}

/** Rendering thousands of clubs would be slow. */
const MAX_SHOWN = 100;

/**
 * Enter selects the first option, so the existing "Málaga" comes before a new "malaga". If the chosen entry is in the
 * list, Enter keeps it. It is therefore always in the whole list, and left out if another one has the typed name.
 */
export function entriesForText(
  entries: readonly CodeEntry[],
  text: string,
  { allowsNew, chosen }: { allowsNew: boolean; chosen: CodeEntry | null },
): CodeEntry[] {
  const typed = text.trim();
  const isChosen = ({ code }: CodeEntry) => code === chosen?.code;
  if (typed === '') {
    const shown = entries.slice(0, MAX_SHOWN);
    return chosen && !shown.some(isChosen) ? [chosen, ...shown] : shown;
  }
  const searched = searchText(typed);
  const same =
    entries.find(({ label, code }) => label === typed || code === typed) ??
    entries.find(({ label }) => label.toLowerCase() === typed.toLowerCase());
  const first = same ?? entries.find(({ label }) => searchText(label) === searched);
  const added = allowsNew && !same ? { code: typed, label: typed } : [];
  const named = [first ?? [], added].flat();
  const others = entries.filter(
    (entry) =>
      entry !== first &&
      searchText(entry.label).includes(searched) &&
      (named.length === 0 || !isChosen(entry)),
  );
  return [...named, ...others.slice(0, MAX_SHOWN)];
}
