/*
 * Keeps one RaceModel for each race of the copied event and gives it new inputs only when they
 * have changed. An update goes to the copy first, which returns the races whose participants or
 * passings differ. #updateRaces then skips a race that is not among them and whose settings object
 * is still the same one. That test works by identity, so it depends on #eventFor reusing its
 * object.
 */
import type { EventForRace } from '../../renderer/domain/results/builderPrimitives';
import { isSameList } from '../../renderer/domain/results/contenders';
import type { StoredRace } from '../storage/records';
import type { ChangedRecords } from './changedRecords';
import type { EventCopy } from './eventCopy';
import { RaceModel } from './raceModel';

export class EventModel {
  readonly #races = new Map<string, RaceModel>();
  readonly #settings = new Map<string, { inputs: unknown[]; event: EventForRace }>();

  constructor(readonly data: EventCopy) {
    // The empty set skips nothing here: no models exist yet, so one is created for each race.
    this.#updateRaces(new Set());
  }

  get races(): RaceModel[] {
    return [...this.data.races.keys()].map((token) => this.#races.get(token) as RaceModel);
  }

  race(raceToken: string): RaceModel | undefined {
    return this.#races.get(raceToken);
  }

  update(changes: ChangedRecords): void {
    this.#updateRaces(this.data.update(changes));
  }

  #updateRaces(changed: ReadonlySet<string>) {
    const { races, revision, participantsByRace, passingsByRace } = this.data;
    for (const race of races.values()) {
      const { race_token } = race;
      const model = this.#races.get(race_token);
      const event = this.#eventFor(race);
      if (model && event === model.event && !changed.has(race_token)) continue;
      const inputs = {
        race,
        event,
        participants: participantsByRace.of(race_token),
        passings: passingsByRace.of(race_token),
      };
      // An existing model is updated in place, because callers remember sent versions by model
      // object.
      if (model) model.update(inputs, revision);
      else this.#races.set(race_token, new RaceModel(inputs, revision));
    }
    for (const token of this.#races.keys()) if (!races.has(token)) this.#races.delete(token);
  }

  /** Returns the same object until the settings or the race change. */
  #eventFor(race: StoredRace): EventForRace {
    const { event, checkpoints, groups, segments } = this.data;
    const lists = {
      races: [race],
      checkpoints: [...checkpoints.values()],
      groups: [...groups.values()],
      segments: [...segments.values()].filter(({ race_token }) => race_token === race.race_token),
    };
    // The lists are new arrays on each call, so their records are compared instead.
    const inputs = [event, ...Object.values(lists).flat()];
    const known = this.#settings.get(race.race_token);
    if (known && isSameList(known.inputs, inputs)) return known.event;
    const settings = { ...event, ...lists };
    this.#settings.set(race.race_token, { inputs, event: settings });
    return settings;
  }
}
