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
