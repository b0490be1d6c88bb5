/** The lists of a race that are published, by hand or by themselves. */
export const PUBLICATION_KINDS = ['participants', 'progress', 'results'] as const;
export type PublicationKind = (typeof PUBLICATION_KINDS)[number];

export type PublicListKind = PublicationKind | 'team_cup';

/** What the public sees of an event beside its lists. */
export interface PublicEvent {
  name: string;
  edition: string | null;
  location: string | null;
  start_date: string | null;
  /** Its races and team cups; the lists of any other are taken off the public page. */
  subjects: { token: string; name: string }[];
}

/** Ready to be read: nothing is computed or formatted after it has left the backend. */
export interface PublicTable {
  title: string;
  columns: string[];
  rows: string[][];
  /** Explains the rows. */
  note?: string;
}

/** What is published of one race or team cup. Without tables it takes the earlier list off the public page. */
export interface PublicList {
  subject: string;
  tables: PublicTable[];
}
