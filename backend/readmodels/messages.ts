import type { ChangedRecords } from './changedRecords';
import type { QUERIES } from './queries';

export type QueryName = keyof typeof QUERIES;
export type OptionsOf<Name extends QueryName> = Parameters<(typeof QUERIES)[Name]>[1];

export interface Query {
  id: number;
  event_token: string;
  /** The event's current revision. */
  revision: number;
  query: QueryName;
  options: unknown;
}

export interface ChangeNotice {
  event_token: string;
  changes: ChangedRecords;
  /** Whether any dashboard subscribes to the event. */
  isWatched: boolean;
}

export interface QueryResult {
  /** JSON text. */
  answer: string;
  /** The revision that the result is based on. The latest readings may still be missing. */
  revision: number;
}

/** A message from the read model thread. */
export type Reply =
  | ({ id: number } & QueryResult)
  | { id?: number; failure: string }
  /** New state for the dashboards. An empty race token means that it contains only the event's counters. */
  | { event_token: string; race_token: string; revision: number; state: string };
