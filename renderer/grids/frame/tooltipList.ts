/** The text of a tooltip that lists names and their values below a heading. */
export function tooltipList(heading: string, entries: readonly (readonly [string, string])[]): string {
  return [heading, ...entries.map((entry) => entry.join('\t'))].join('\n');
}
