import type { EventForRace } from '../../renderer/domain/results/builderPrimitives';
import { isValidPassingStatus } from '../../renderer/domain/results/builderPrimitives';
import { isSameList } from '../../renderer/domain/results/contenders';
import { groupRowsByKey } from '../../renderer/domain/results/resultRows';
import type { EventStore } from '../storage/eventStore';
import type { StoredRace } from '../storage/records';
import { RaceModel } from './raceModel';

/** What read models see of an event. */
export type EventData = Pick<
  EventStore,
  | 'token'
  | 'revision'
  | 'event'
  | 'races'
  | 'checkpoints'
  | 'segments'
  | 'groups'
  | 'participants'
  | 'devices'
  | 'passings'
  | 'newestPassings'
  | 'value'
>;

/** The models of an event's races, brought up to date when they are asked for. */
export class EventModel {
  readonly #races = new Map<string, RaceModel>();
  readonly #settings = new Map<string, { parts: unknown[]; event: EventForRace }>();
  #revision = -1;

  constructor(readonly data: EventData) {}

  get races(): RaceModel[] {
    this.#refresh();
    return [...this.data.races.keys()].map((token) => this.#races.get(token) as RaceModel);
  }

  race(raceToken: string): RaceModel | undefined {
    this.#refresh();
    return this.#races.get(raceToken);
  }

  #refresh() {
    const { revision, races, participants, passings } = this.data;
    if (revision === this.#revision) return;
    this.#revision = revision;

    const participantsOf = groupRowsByKey([...participants.values()], 'race_token');
    const counted = [...passings.values()].filter(({ status }) => isValidPassingStatus(status));
    const passingsOf = groupRowsByKey(counted, 'race_token');
    for (const race of races.values()) {
      const inputs = {
        race,
        event: this.#eventFor(race),
        participants: participantsOf.get(race.race_token) ?? [],
        passings: passingsOf.get(race.race_token) ?? [],
      };
      const model = this.#races.get(race.race_token);
      if (model) model.update(inputs, revision);
      else this.#races.set(race.race_token, new RaceModel(inputs, revision));
    }
    for (const token of this.#races.keys()) if (!races.has(token)) this.#races.delete(token);
  }

  /** The same record as long as none of the race's settings changes. */
  #eventFor(race: StoredRace): EventForRace {
    const { event, checkpoints, groups, segments } = this.data;
    const lists = {
      races: [race],
      checkpoints: [...checkpoints.values()],
      groups: [...groups.values()],
      segments: [...segments.values()].filter(({ race_token }) => race_token === race.race_token),
    };
    const parts = [event, ...Object.values(lists).flat()];
    const known = this.#settings.get(race.race_token);
    if (known && isSameList(known.parts, parts)) return known.event;
    const settings = { ...event, ...lists };
    this.#settings.set(race.race_token, { parts, event: settings });
    return settings;
  }
}
