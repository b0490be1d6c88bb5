import { searchText } from '../../domain/formats/searchText';
import type { AgeGroup, Race } from '../../domain/generated/records';

/** A choice from a list, or a name typed anew. */
export interface CodeEntry {
  code: string;
  label: string;
}

/** Names as choices, each once. */
export function codeEntries(codes: readonly (string | null | undefined)[] | null | undefined): CodeEntry[] {
  const named = (codes ?? []).filter((code): code is string => Boolean(code));
  return [...new Set(named)].map((code) => ({ code, label: code }));
}

export function raceEntries(races: readonly Race[]): CodeEntry[] {
  return races.flatMap(({ race_token, name }) =>
    race_token && race_token !== 'all' ? { code: race_token, label: name ?? race_token } : [],
  );
}

/** Age groups by their code, with what it stands for. */
export function ageGroupEntries(ageGroups: readonly AgeGroup[]): CodeEntry[] {
  return ageGroups.flatMap(({ code, label, gender }) => {
    const meaning = [label, gender].filter(Boolean).join(' ');
    return code ? { code, label: meaning ? `${code} (${meaning})` : code } : [];
  });
}

/** Thousands of clubs would take long to draw; typing finds the others. */
const MOST_SHOWN = 100;

/** What a list offers for a typed text. Enter takes the first: for "malaga" rather the known "Málaga" than a new name. */
export function entriesForText(entries: readonly CodeEntry[], text: string, allowsNew: boolean): CodeEntry[] {
  const typed = text.trim();
  if (typed === '') return entries.slice(0, MOST_SHOWN);
  const sought = searchText(typed);
  const same =
    entries.find(({ label, code }) => label === typed || code === typed) ??
    entries.find(({ label }) => label.toLowerCase() === typed.toLowerCase());
  const first = same ?? entries.find(({ label }) => searchText(label) === sought);
  const added = allowsNew && !same ? { code: typed, label: typed } : [];
  const others = entries.filter((entry) => entry !== first && searchText(entry.label).includes(sought));
  return [first ?? [], added, others.slice(0, MOST_SHOWN)].flat();
}
