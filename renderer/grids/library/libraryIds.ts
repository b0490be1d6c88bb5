const CHARACTERS: Partial<Record<string, string>> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#39;': "'",
};

/** Returns the id of the row or group in which an event happened. */
export const rowIdAt = (target: EventTarget) => idAt(target, '.ag-row', 'row-id');

/** Returns the `field` of the column whose header received an event. */
export const headerFieldAt = (target: EventTarget) => idAt(target, '.ag-header-cell', 'col-id');

/**
 * Returns an id from the library's HTML. The library escapes characters in ids, such as the apostrophe in "St. John's
 * AC", so they are converted back.
 */
function idAt(target: EventTarget, selector: string, attribute: string): string | null {
  const id = (target as Element).closest(selector)?.getAttribute(attribute) ?? null;
  return id && id.replace(/&(?:amp|lt|gt|quot|#39);/g, (entity) => CHARACTERS[entity] ?? entity);
}
