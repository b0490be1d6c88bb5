/** Normalizes a chip code for comparison, because files and readers use upper and lower case. */
export const chipKey = (chip: string | null | undefined): string => (chip ?? '').trim().toUpperCase();
