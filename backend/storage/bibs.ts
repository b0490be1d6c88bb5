import type { StoredParticipant } from './records';

/** Bibs with the same key differ only in letter case. */
export const bibKey = (bib: string | null | undefined): string => (bib ?? '').toUpperCase();

/** Of participants whose bibs have the same key, returns the one with exactly this bib, or the only one. */
export const withBib = (
  alike: readonly StoredParticipant[],
  bib: string | null | undefined,
): StoredParticipant | undefined =>
  alike.find((each) => each.bib === bib) ?? (alike.length === 1 ? alike[0] : undefined);
