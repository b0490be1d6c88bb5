import type { EventStore } from '../storage/eventStore';
import { EventModel } from './eventModel';
import { QUESTIONS } from './questions';

type Questions = typeof QUESTIONS;
export type QuestionName = keyof Questions;
export type OptionsOf<Name extends QuestionName> = Parameters<Questions[Name]>[1];
export type AnswerOf<Name extends QuestionName> = ReturnType<Questions[Name]>;

/** Answers that are computed from the results, each as JSON text. */
export class ReadModels {
  readonly #events = new WeakMap<EventStore, EventModel>();

  async ask<Name extends QuestionName>(
    store: EventStore,
    name: Name,
    options: OptionsOf<Name>,
  ): Promise<string> {
    const event = this.#events.get(store) ?? new EventModel(store);
    this.#events.set(store, event);
    const answer = QUESTIONS[name] as (event: EventModel, options: OptionsOf<Name>) => unknown;
    return JSON.stringify(answer(event, options));
  }
}
