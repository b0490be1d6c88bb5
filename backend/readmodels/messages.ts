import type { QUESTIONS } from './questions';

export type QuestionName = keyof typeof QUESTIONS;
export type OptionsOf<Name extends QuestionName> = Parameters<(typeof QUESTIONS)[Name]>[1];

interface OfEvent {
  event_token: string;
  /** The event's, at the time that is told of. */
  revision: number;
}

export interface Question extends OfEvent {
  id: number;
  question: QuestionName;
  options: unknown;
}

/** Tells which records of an event came, were replaced or went; they are read from the disk. */
export interface ChangeNotice extends OfEvent {
  hasSettings: boolean;
  keys: ReadonlyMap<string, readonly string[]>;
  /** The next answer may still leave it out. */
  mayWait: boolean;
  /** Somebody follows the event's dashboards. */
  isWatched: boolean;
}

/** What comes back from the thread of the read models. */
export type Reply =
  /** JSON text. */
  | { id: number; answer: string }
  | { id?: number; failure: string }
  /** News for the dashboards: of one race, or with an empty token only of the event. */
  | (OfEvent & { race_token: string; state: string });
