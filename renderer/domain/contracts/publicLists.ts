export const PUBLICATION_KINDS = ['participants', 'progress', 'results'] as const;
export type PublicationKind = (typeof PUBLICATION_KINDS)[number];

export type PublicListKind = PublicationKind | 'team_cup';

export interface PublicEvent {
  name: string;
  edition: string | null;
  location: string | null;
  start_date: string | null;
  /** The public page removes the lists of all other races and team cups. */
  subjects: { token: string; name: string }[];
}

/** All values are calculated and formatted by the backend. */
export interface PublicTable {
  title: string;
  columns: string[];
  rows: string[][];
  note?: string;
}

/** If there are no tables, the public page removes the previous list. */
export interface PublicList {
  subject: string;
  tables: PublicTable[];
}
