const CHARACTERS: Partial<Record<string, string>> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#39;': "'",
};

export const rowIdAt = (target: EventTarget) => idAt(target, '.ag-row', 'row-id');

export const headerFieldAt = (target: EventTarget) => idAt(target, '.ag-header-cell', 'col-id');

/** The library escapes characters in ids, such as the apostrophe in "St. John's AC", so they are converted back. */
function idAt(target: EventTarget, selector: string, attribute: string): string | null {
  const id = (target as Element).closest(selector)?.getAttribute(attribute) ?? null;
  return id && id.replace(/&(?:amp|lt|gt|quot|#39);/g, (entity) => CHARACTERS[entity] ?? entity);
}
