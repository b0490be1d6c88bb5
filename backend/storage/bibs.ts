import type { StoredParticipant } from './records';

/** Bibs with the same key differ only in letter case. */
export const bibKey = (bib: string | null | undefined): string => (bib ?? '').toUpperCase();

/** Returns the participant with exactly this bib, or the only participant whose bib has the same key. */
export const withBib = (
  alike: readonly StoredParticipant[],
  bib: string | null | undefined,
): StoredParticipant | undefined =>
  alike.find((each) => each.bib === bib) ?? (alike.length === 1 ? alike[0] : undefined);
