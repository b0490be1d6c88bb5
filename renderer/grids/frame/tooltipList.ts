/** `GridTooltip` shows this text as a heading above a list of names and values. */
export function tooltipList(heading: string, entries: readonly (readonly [string, string])[]): string {
  return [heading, ...entries.map((entry) => entry.join('\t'))].join('\n');
}
