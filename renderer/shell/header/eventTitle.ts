/**
 * Joins the trimmed name and edition, skipping blank parts; a null event gives an empty string.
 */
export function eventTitle(event: { name?: string | null; edition?: string | null } | null): string {
  return [event?.name, event?.edition]
    .map((part) => part?.trim())
    .filter(Boolean)
    .join(' ');
}
