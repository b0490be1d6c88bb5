/** Files and readers use upper and lower case for the same chip. */
export const chipKey = (chip: string | null | undefined): string => (chip ?? '').trim().toUpperCase();
