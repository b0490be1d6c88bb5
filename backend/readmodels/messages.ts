import type { ChangedRecords } from './changedRecords';
import type { QUESTIONS } from './questions';

export type QuestionName = keyof typeof QUESTIONS;
export type OptionsOf<Name extends QuestionName> = Parameters<(typeof QUESTIONS)[Name]>[1];

export interface Question {
  id: number;
  event_token: string;
  /** The event's present one. */
  revision: number;
  question: QuestionName;
  options: unknown;
}

export interface ChangeNotice {
  event_token: string;
  changes: ChangedRecords;
  /** Somebody follows the event's dashboards. */
  isWatched: boolean;
}

export interface Answer {
  /** JSON text. */
  answer: string;
  /** Of the event as the answer shows it: readings that came just now may still be missing. */
  revision: number;
}

/** What comes back from the thread of the read models. */
export type Reply =
  | ({ id: number } & Answer)
  | { id?: number; failure: string }
  /** News for the dashboards: of one race, or with an empty token only of the event. */
  | { event_token: string; race_token: string; revision: number; state: string };
