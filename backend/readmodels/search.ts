import { bibCloseness, searchText } from '../../renderer/domain/formats/searchText';

interface Searchable {
  bib?: string | null;
  chip?: string | null;
  name?: string | null;
  lastname?: string | null;
}

/** Matches if the bib, chip or name contains every word of the search text. */
export function matchesSearch(search: string | null | undefined): (record: Searchable) => boolean {
  const words = searchText(search ?? '')
    .split(/\s+/)
    .filter(Boolean);
  if (words.length === 0) return () => true;
  return ({ bib, chip, name, lastname }) => {
    const text = searchText([bib, chip, name, lastname].join(' '));
    return words.every((word) => text.includes(word));
  };
}

/** Puts the exact bib first, then bibs that start with the search text. The other rows keep their order. */
export function closestBibFirst<Row extends Searchable>(
  rows: readonly Row[],
  search: string | null | undefined,
): readonly Row[] {
  if (!search) return rows;
  return [2, 1, 0].flatMap((closeness) => rows.filter((row) => bibCloseness(row, search) === closeness));
}

export const searchRows = <Row extends Searchable>(
  rows: readonly Row[],
  search: string | null | undefined,
): readonly Row[] => closestBibFirst(rows.filter(matchesSearch(search)), search);
