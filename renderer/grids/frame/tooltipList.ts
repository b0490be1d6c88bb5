/** Returns a tooltip text that `GridTooltip` shows as a heading and a list of names and values. */
export function tooltipList(heading: string, entries: readonly (readonly [string, string])[]): string {
  return [heading, ...entries.map((entry) => entry.join('\t'))].join('\n');
}
