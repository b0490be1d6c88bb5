/** A chip as it is compared: files and readers write its letters in either case. */
export const chipKey = (chip: string | null | undefined): string => (chip ?? '').trim().toUpperCase();
