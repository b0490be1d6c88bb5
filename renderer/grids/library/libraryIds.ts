const CHARACTERS: Partial<Record<string, string>> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#39;': "'",
};

/** The id of the row or group that contains the target of an event. */
export const rowIdAt = (target: EventTarget) => idAt(target, '.ag-row', 'row-id');

/** The field of the column whose header contains the target of an event. */
export const headerFieldAt = (target: EventTarget) => idAt(target, '.ag-header-cell', 'col-id');

/** Decodes the HTML entities in the library's ids, such as the apostrophe in "St. John's AC". */
function idAt(target: EventTarget, selector: string, attribute: string): string | null {
  const id = (target as Element).closest(selector)?.getAttribute(attribute) ?? null;
  return id && id.replace(/&(?:amp|lt|gt|quot|#39);/g, (entity) => CHARACTERS[entity] ?? entity);
}
