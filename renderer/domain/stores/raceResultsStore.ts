/*
 * Holds the passings, participants and event of one race and builds its result rows from them on
 * request. syncInputs keeps the raw data in a private record object, while the snapshot carries
 * only the loading state, the race info and version counters. A write notifies the listeners,
 * which can then ask getDerivedResults for rows. Stores are looked up by event and race token, so
 * screens with the same pair share records and rows.
 */
import type { Participant, Passing, Race } from '../generated/records';
import type { EventForRace } from '../results/builderPrimitives';
import { RaceProgressBuilder } from '../results/classicalProgress';
import { RaceResultsBuilder } from '../results/classicalResults';
import { TimeTrialResultsBuilder } from '../results/timeTrialResults';
import { RACE_TIMING_FORMAT } from '../rules/domainConstants';
import { DerivedRows, NO_ROWS, type RaceRecords } from './derivedRows';
import { indexByToken } from './raceParticipants';
import { RaceStores } from './raceStores';
import { ObservableStore } from './storeProtocol';
import { useStoreSnapshot } from './useStoreSnapshot';

export type RaceResultsSnapshot = {
  raceToken: string | null;
  loading: boolean;
  error: Error | null;
  raceInfo: Race | null;
  passingsVersion: number;
  participantsVersion: number;
  raceInfoVersion: number;
  eventVersion: number;
};

export type RaceResultsInputs = Pick<RaceResultsSnapshot, 'raceToken' | 'loading' | 'error' | 'raceInfo'> & {
  passings: readonly Passing[];
  participants: readonly Participant[];
  eventForRace: EventForRace | null;
};

export type DerivedOptions = {
  includeResults?: boolean;
  includeProgress?: boolean;
  includeTimeTrialResults?: boolean;
};

function emptySnapshot(raceToken: string | null): RaceResultsSnapshot {
  return {
    raceToken,
    loading: false,
    error: null,
    raceInfo: null,
    passingsVersion: 0,
    participantsVersion: 0,
    raceInfoVersion: 0,
    eventVersion: 0,
  };
}

function noRecords(raceToken: string | null): RaceRecords {
  return {
    event: null,
    race_token: raceToken,
    passings: [],
    participants: [],
    participantsByToken: new Map(),
  };
}

/**
 * Each call creates new builders, which the closures keep for as long as the rows exist.
 */
function createDerivedRows() {
  const classical = new RaceResultsBuilder();
  const progress = new RaceProgressBuilder();
  const timeTrial = new TimeTrialResultsBuilder();
  return {
    results: new DerivedRows('buildRaceResults', (records) => classical.build(records)),
    progress: new DerivedRows('buildClassicalRaceProgress', (records) => progress.build(records)),
    timeTrial: new DerivedRows(
      'buildTTRaceResults',
      (records) => timeTrial.build(records).time_visualization ?? [],
    ),
  };
}

/** Shared by all screens of the race. Results are built on request, and only rebuilt after the records have changed. */
export class RaceResultsStore extends ObservableStore<RaceResultsSnapshot> {
  #records: RaceRecords;
  #derived = createDerivedRows();

  constructor(readonly raceToken: string | null) {
    super('RaceResultsStore', emptySnapshot(null));
    this.#records = noRecords(raceToken);
  }

  /**
   * Lists and records are compared by identity. Screens omit the inputs that they do not load, because another screen
   * of the race may load them.
   */
  syncInputs(inputs: Partial<RaceResultsInputs>): void {
    const before = this.getSnapshot();
    const known = this.#records;
    // An omitted list falls back to the known one, so it compares as unchanged below. The default
    // applies only to undefined: a null eventForRace does replace the known event.
    const {
      passings = known.passings,
      participants = known.participants,
      eventForRace = known.event,
      ...state
    } = inputs;
    // A counter rises by one when its input is a different object: passingsVersion 3 becomes 4
    // with a new array, even one with equal contents, and stays 3 with the same array.
    const changes: RaceResultsSnapshot = {
      ...before,
      ...state,
      passingsVersion: before.passingsVersion + Number(passings !== known.passings),
      participantsVersion: before.participantsVersion + Number(participants !== known.participants),
      raceInfoVersion:
        before.raceInfoVersion + Number(state.raceInfo !== undefined && state.raceInfo !== before.raceInfo),
      eventVersion: before.eventVersion + Number(eventForRace !== known.event),
    };
    const fields = Object.keys(changes) as (keyof RaceResultsSnapshot)[];
    // Without this check, a sync that changes nothing would still create a new snapshot and notify
    // the listeners.
    if (fields.every((field) => changes[field] === before[field])) return;

    // A change of loading, error or raceInfo alone keeps the records object, so rowsOf receives
    // the same object as before. The participant index is rebuilt only for a new list.
    if (passings !== known.passings || participants !== known.participants || eventForRace !== known.event) {
      const participantsByToken =
        participants === known.participants ? known.participantsByToken : indexByToken(participants);
      this.#records = {
        event: eventForRace,
        race_token: this.raceToken,
        passings,
        participants,
        participantsByToken,
      };
    }
    // Listeners run during this call and may ask for rows, so the new records must already be in
    // place.
    this.write(changes);
  }

  /**
   * A race gets either classical rows or time trial rows, and the other lists are NO_ROWS. Until
   * raceInfo is known, the race counts as classical.
   */
  getDerivedResults({
    includeResults = true,
    includeProgress = true,
    includeTimeTrialResults = true,
  }: DerivedOptions = {}) {
    const isTimeTrial = this.isTimeTrial();
    const { results, progress, timeTrial } = this.#derived;
    return {
      results: includeResults && !isTimeTrial ? results.rowsOf(this.#records) : NO_ROWS,
      classicalProgress: includeProgress && !isTimeTrial ? progress.rowsOf(this.#records) : NO_ROWS,
      timeTrialResults: includeTimeTrialResults && isTimeTrial ? timeTrial.rowsOf(this.#records) : NO_ROWS,
    };
  }

  isTimeTrial(): boolean {
    return isTimeTrialRace(this.getSnapshot().raceInfo);
  }

  /**
   * Records and rows are replaced before the write, because listeners that run during it must not
   * see the old data. The version counters return to 0.
   */
  clear(): void {
    this.#records = noRecords(this.raceToken);
    this.#derived = createDerivedRows();
    this.write(emptySnapshot(this.raceToken));
  }
}

/**
 * Ignores the case of timing_format. A null race or a missing format gives false.
 */
export function isTimeTrialRace(race: Race | null): boolean {
  return race?.timing_format?.toUpperCase() === RACE_TIMING_FORMAT.TIME_TRIAL;
}

const stores = new RaceStores((_eventToken, raceToken) => new RaceResultsStore(raceToken));

export function getRaceResultsStore(eventToken: string | null, raceToken: string | null): RaceResultsStore {
  return stores.get(eventToken, raceToken);
}

export function useRaceResultsStore(eventToken: string | null, raceToken: string | null) {
  const store = getRaceResultsStore(eventToken, raceToken);
  return { store, snapshot: useStoreSnapshot(store) };
}
