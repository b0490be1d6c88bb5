/** The lists of a race that can be published, manually or automatically. */
export const PUBLICATION_KINDS = ['participants', 'progress', 'results'] as const;
export type PublicationKind = (typeof PUBLICATION_KINDS)[number];

export type PublicListKind = PublicationKind | 'team_cup';

/** The public data of an event, without its lists. */
export interface PublicEvent {
  name: string;
  edition: string | null;
  location: string | null;
  start_date: string | null;
  /** The event's current races and team cups. The public page removes the lists of any other race or team cup. */
  subjects: { token: string; name: string }[];
}

/** A table that is ready to display. All values are calculated and formatted by the backend. */
export interface PublicTable {
  title: string;
  columns: string[];
  rows: string[][];
  /** A text that explains the rows. */
  note?: string;
}

/** The published tables of one race or team cup. If there are no tables, the public page removes the previous list. */
export interface PublicList {
  subject: string;
  tables: PublicTable[];
}
