import type { ChangedRecords } from './changedRecords';
import type { QUERIES } from './queries';

export type QueryName = keyof typeof QUERIES;
export type OptionsOf<Name extends QueryName> = Parameters<(typeof QUERIES)[Name]>[1];

export interface Query {
  id: number;
  event_token: string;
  revision: number;
  query: QueryName;
  options: unknown;
}

export interface ChangeNotice {
  event_token: string;
  changes: ChangedRecords;
  isWatched: boolean;
}

export interface QueryResult {
  answer: string;
  /** The revision that the result is based on. The latest readings may still be missing. */
  revision: number;
}

export type Reply =
  | ({ id: number } & QueryResult)
  | { id?: number; failure: string }
  /** An empty race token means that the state contains only the event's counters. */
  | { event_token: string; race_token: string; revision: number; state: string };
