const CHARACTERS: Partial<Record<string, string>> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#39;': "'",
};

/** The id of the row or group that an event happened in. */
export const rowIdAt = (target: EventTarget) => idAt(target, '.ag-row', 'row-id');

/** The field of the column whose header an event happened in. */
export const headerFieldAt = (target: EventTarget) => idAt(target, '.ag-header-cell', 'col-id');

/** The library writes some characters of an id as HTML entities, such as the apostrophe of "St. John's AC". */
function idAt(target: EventTarget, selector: string, attribute: string): string | null {
  const id = (target as Element).closest(selector)?.getAttribute(attribute) ?? null;
  return id && id.replace(/&(?:amp|lt|gt|quot|#39);/g, (entity) => CHARACTERS[entity] ?? entity);
}
