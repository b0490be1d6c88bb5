import { GraphQLError } from 'graphql';
import { EVENT_STATUS } from '../../../renderer/domain/rules/domainConstants';
import {
  PUBLICATION_KINDS,
  type PublicationKind,
  type PublicListKind,
} from '../../../renderer/domain/contracts/publicLists';
import { raceTokensOf } from '../../../renderer/domain/rules/teamCup';
import type { Accounts } from '../../accounts/accounts';
import type { Log } from '../../log';
import type { packLists, PodiumChoice } from '../../readmodels/publicLists';
import type { ReadModels } from '../../readmodels/readModels';
import type { EventStore, FormerRecords, SaveListener } from '../../storage/eventStore';
import type { TimingDatabase } from '../../storage/timingDatabase';
import type { CloudClient } from '../cloudClient';
import { PublicationState, type KeptPublicationState, type PublicationSource } from './publicationState';
import { sendPublicEvent, sendPublicLists } from './publicCopy';
import { staleLists } from './staleLists';

const RECORD_KIND = 'publication';
const CHECK_INTERVAL_MS = 250;

type OfEachKind<Value> = Record<PublicationKind, Value>;
type KeptRecord = OfEachKind<KeptPublicationState> & {
  event_token: string;
  former_races?: [participant: string, races: string[]][];
};

interface Parts {
  accounts: Accounts;
  cloud: CloudClient;
  readModels: ReadModels;
  database: () => TimingDatabase;
  log: Log;
}

interface Followed {
  states: OfEachKind<PublicationState>;
  /** Null after a restart, until the event has been opened. */
  automatic: readonly PublicationKind[] | null;
  /** The former races of participants and of published team cups, by token. Public lists may still be based on them. */
  formerRaces: Map<string, string[]>;
}

export const isPublished = ({ event }: Pick<EventStore, 'event'>): boolean =>
  event.status === EVENT_STATUS.PUBLISHED;

function automaticKinds(store: Pick<EventStore, 'event'>): PublicationKind[] {
  const switches = store.event.publication_auto_update;
  return isPublished(store) && switches?.enabled ? PUBLICATION_KINDS.filter((kind) => switches[kind]) : [];
}

function teamCupsOver({ teamCups }: EventStore, races: readonly string[]): string[] {
  const cups = [...teamCups.values()].filter((cup) => raceTokensOf(cup).some((race) => races.includes(race)));
  return cups.map(({ id }) => id);
}

/** Automatic publication sends the team cups together with the results. */
function listsOver(store: EventStore, kind: PublicationKind, races: readonly string[]): string[] {
  return kind === 'results' ? [...races, ...teamCupsOver(store, races)] : [...races];
}

function ofEachKind<Value>(valueOf: (kind: PublicationKind) => Value): OfEachKind<Value> {
  return Object.fromEntries(PUBLICATION_KINDS.map((kind) => [kind, valueOf(kind)])) as OfEachKind<Value>;
}

/** Storing a reading never waits for a publication. */
export class Publications {
  readonly #parts: Parts;
  readonly #events = new Map<string, Followed>();
  readonly #timer = setInterval(() => this.#publishDueLists(), CHECK_INTERVAL_MS).unref();
  #isClosed = false;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Publishes the changes that the previous run of TVK did not publish. */
  resume(companyApiToken: string): void {
    for (const kept of this.#parts.database().companyRecords<KeptRecord>(companyApiToken, RECORD_KIND)) {
      const states = ofEachKind((kind) => new PublicationState(kept[kind]));
      this.#events.set(kept.event_token, {
        states,
        automatic: null,
        formerRaces: new Map(kept.former_races),
      });
    }
  }

  /** Must be called after every stored change. */
  onSave: SaveListener = (store, changes, former) => {
    if (!isPublished(store)) return;
    const followed = this.#follow(store);
    const automatic = automaticKinds(store);
    followed.automatic = automatic;
    const started = automatic.filter((kind) => !automaticKinds(former).includes(kind));
    for (const kind of started) this.#startAutomatic(store, kind, followed.states[kind]);
    let isChanged = changes.event !== undefined;
    for (const { kinds, races, reason, count } of staleLists(store, changes, former)) {
      const tokens = [...new Set(races)].filter((token) => typeof token === 'string');
      for (const kind of kinds) {
        const state = followed.states[kind];
        isChanged = state.mark(tokens, reason, count) || isChanged;
        // These changes are published even if the operator turns automatic publication off before they are due.
        // This does not apply to the change that turned it on, because that may have been a mistake.
        if (automatic.includes(kind) && !started.includes(kind)) state.owe(listsOver(store, kind, tokens));
      }
    }
    isChanged = this.#removeDeleted(store, followed, former) || isChanged;
    if (isChanged) this.#saveState(store);
  };

  /** If the operator turns it off again at once, lists that were never published stay private. */
  #startAutomatic(store: EventStore, kind: PublicationKind, state: PublicationState): void {
    state.owe(listsOver(store, kind, state.dirtyRaces).filter((list) => state.public.has(list)));
    state.mark([...store.races.keys()], 'settings', 1);
    state.postpone();
  }

  /**
   * Schedules the public lists that may contain deleted participants, even if these lists are only published manually.
   * Participants may have asked to be deleted, so their names must disappear. Returns whether there is anything to save.
   */
  #removeDeleted(store: EventStore, { states, formerRaces }: Followed, former: FormerRecords): boolean {
    const deletedFrom: string[] = [];
    let hasChanged = false;
    for (const { participant_token: token, race_token } of former.participants.values()) {
      const participant = store.participants.get(token);
      if (participant && (!race_token || participant.race_token === race_token)) continue;
      const races = [...(formerRaces.get(token) ?? []), ...(race_token ? [race_token] : [])];
      if (participant) formerRaces.set(token, races);
      else {
        formerRaces.delete(token);
        deletedFrom.push(...races);
      }
      hasChanged = true;
    }
    for (const cup of former.changedTeamCups) {
      if (!states.results.mayBePublic(cup.id)) continue;
      formerRaces.set(cup.id, [...new Set([...(formerRaces.get(cup.id) ?? []), ...raceTokensOf(cup)])]);
      hasChanged = true;
    }
    const hadRace = (cup: string) => formerRaces.get(cup)?.some((race) => deletedFrom.includes(race));
    const formerCups = [...store.teamCups.keys()].filter(hadRace);
    for (const kind of PUBLICATION_KINDS) {
      const lists = [...listsOver(store, kind, deletedFrom), ...formerCups];
      states[kind].owe(lists.filter((list) => states[kind].mayBePublic(list)));
    }
    return hasChanged;
  }

  statusOf(store: EventStore) {
    const { states } = this.#follow(store);
    const automatic = automaticKinds(store);
    const runtimes = ofEachKind((kind) => states[kind].runtime(automatic.includes(kind)));
    return { event_token: store.token, updated_at: new Date().toISOString(), ...runtimes };
  }

  /** Returns false if both the new lists and the public lists are empty. */
  async publishByHand(store: EventStore, kind: PublicationKind, races: string[], podium?: PodiumChoice) {
    // The operator cannot select deleted races, so they would stay marked forever.
    const deleted = this.#follow(store).states[kind].dirtyRaces.filter((race) => !store.races.has(race));
    return (await this.#publish(store, kind, 'MANUAL', [...races, ...deleted], podium)) !== null;
  }

  /** The cup uses the queue of the results, because automatic publication sends them together. */
  async publishTeamCup(store: EventStore, cupId: string): Promise<boolean> {
    const send = () => this.#sendTeamCups(store, 'MANUAL', [cupId]);
    return (await this.#run(store, 'results', 'MANUAL', [cupId], send)) !== null;
  }

  /**
   * Runs the reset of an event, after which the cloud deletes all of its public lists. If the operator publishes a list
   * during the reset, it is sent afterwards. Automatic publication also sends its lists again.
   */
  async duringReset(store: EventStore, reset: () => Promise<void>): Promise<void> {
    if (!isPublished(store)) return reset();
    const states = Object.values(this.#follow(store).states);
    // Lists that are still being sent would become public again after the reset.
    const isReset = Promise.all([reset(), ...states.map((state) => state.idle)]).then(() => {
      for (const state of states) state.withdraw([...store.races.keys()]);
    });
    for (const state of states) state.waitFor(isReset);
    await isReset;
    this.#saveState(store);
  }

  forget(deleted: EventStore): void {
    this.#events.delete(deleted.token);
    this.#parts.database().removeCompanyRecord(deleted.event.company_api_token, RECORD_KIND, deleted.token);
  }

  /** Lists that are still being sent stay marked as unpublished, so the next run sends them again. */
  close(): void {
    this.#isClosed = true;
    clearInterval(this.#timer);
  }

  #follow(store: EventStore): Followed {
    const followed = this.#events.get(store.token) ?? {
      states: ofEachKind(() => new PublicationState()),
      automatic: null,
      formerRaces: new Map(),
    };
    this.#events.set(store.token, followed);
    return followed;
  }

  #publishDueLists(): void {
    const { accounts, database, log } = this.#parts;
    // After a restart, the owner's token is unknown until their page has sent a request.
    if (!accounts.ownerToken) return;
    for (const [eventToken, followed] of this.#events) {
      for (const kind of PUBLICATION_KINDS) {
        const due = () => followed.states[kind].due(followed.automatic?.includes(kind) ?? true);
        if (due().length === 0) continue;
        const store = database().openEvent(eventToken);
        if (!store) {
          this.#events.delete(eventToken);
          break;
        }
        followed.automatic = automaticKinds(store);
        const subjects = due();
        if (subjects.length === 0) continue;
        this.#publish(store, kind, 'AUTO', subjects).catch((error: unknown) => {
          if (!(error instanceof GraphQLError)) log.error('publication failed', error);
        });
      }
    }
  }

  #publish(
    store: EventStore,
    kind: PublicationKind,
    source: PublicationSource,
    subjects: string[],
    podium?: PodiumChoice,
  ): Promise<number | null> {
    const { readModels } = this.#parts;
    // A manual publication of the results removes the marks that would otherwise have sent the cups later.
    const isAutomatic = automaticKinds(store).includes(kind);
    const lists = isAutomatic ? [...new Set(listsOver(store, kind, subjects))] : subjects;
    return this.#run(store, kind, source, lists, async () => {
      const cups = lists.filter((list) => store.teamCups.has(list));
      const race_tokens = lists.filter((list) => !store.teamCups.has(list));
      const answer = await readModels.query(store, 'publicLists', { kind, race_tokens, podium });
      const count = await this.#send(store, kind, source, race_tokens, answer);
      await this.#sendTeamCups(store, 'AUTO', cups);
      return count;
    });
  }

  async #sendTeamCups(store: EventStore, source: PublicationSource, team_cup_ids: string[]) {
    if (team_cup_ids.length === 0) return null;
    const { formerRaces } = this.#follow(store);
    const before = team_cup_ids.map((id) => [id, formerRaces.get(id)] as const);
    const answer = await this.#parts.readModels.query(store, 'publicStandings', { team_cup_ids });
    const count = await this.#send(store, 'team_cup', source, team_cup_ids, answer);
    // If a cup was changed in the meantime, the new standings may still be based on its former races.
    for (const [id, races] of before) if (formerRaces.get(id) === races) formerRaces.delete(id);
    return count;
  }

  async #send(
    store: EventStore,
    kind: PublicListKind,
    source: PublicationSource,
    subjects: readonly string[],
    answer: string,
  ) {
    const { count, filled, lists } = JSON.parse(answer) as ReturnType<typeof packLists>;
    const published = this.#follow(store).states[kind === 'team_cup' ? 'results' : kind].public;
    // An empty list must replace a published list, for example after a race was reset.
    if (count === 0 && source === 'MANUAL' && !subjects.some((subject) => published.has(subject)))
      return null;
    // The cloud may store the lists even if its response is lost or TVK ends in the meantime.
    for (const subject of filled) published.add(subject);
    this.#saveState(store);
    await this.#parts.database().flushed();
    await sendPublicLists(this.#parts.cloud, store, kind, lists);
    for (const subject of subjects) if (!filled.includes(subject)) published.delete(subject);
    return count;
  }

  async #run(
    store: EventStore,
    kind: PublicationKind,
    source: PublicationSource,
    subjects: string[],
    sendLists: () => Promise<number | null>,
  ): Promise<number | null> {
    const send = async () => {
      if (store.isDeleted) return null;
      // The event is small. If the cloud is unreachable, the large lists need not be built.
      await sendPublicEvent(this.#parts.cloud, store);
      return sendLists();
    };
    try {
      return await this.#follow(store).states[kind].run(source, subjects, send);
    } finally {
      this.#saveState(store);
    }
  }

  #saveState(store: EventStore): void {
    if (this.#isClosed || store.isDeleted) return;
    const { states, formerRaces } = this.#follow(store);
    const record: KeptRecord = {
      event_token: store.token,
      former_races: [...formerRaces],
      ...ofEachKind((kind) => states[kind].kept),
    };
    try {
      this.#parts
        .database()
        .putCompanyRecord(store.event.company_api_token, RECORD_KIND, store.token, record);
    } catch (error) {
      // The operator's change is stored, so it must not be reported as failed.
      this.#parts.log.error('the state of the publication was not stored', error);
    }
  }
}
