import {
  DEVICE_TOKEN,
  PASSING_STATUS,
  PASSING_TYPE,
  RACE_TIMING_FORMAT,
} from '../../renderer/domain/rules/domainConstants';
import { chipKey, readingKeys, type EventChanges, type EventStore } from '../storage/eventStore';
import type { StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { awaitsFlag, findCheckeredFlag, type Lapper } from './checkeredFlag';
import { classifyParticipant, isOfficialStatus, withoutParticipant } from './classifyParticipant';
import type { SyntheticStart } from './classicalCourse';
import { isClosedTo } from './switches';

/** What a stored step of work did, for those who have to hear of it. */
export interface TimingOutcome {
  /** Passings that did not exist before. */
  added: StoredPassing[];
  /** Passings that count otherwise than before. */
  changed: StoredPassing[];
  removed: StoredPassing[];
  races: StoredRace[];
  /** Races whose flag went up by itself. */
  flagged: StoredRace[];
}

const nothing = (): TimingOutcome => ({ added: [], changed: [], removed: [], races: [], flagged: [] });

/**
 * One step of work on an event's timing. Changes are put into the draft, `save` decides anew about everyone whom they
 * concern and stores all of it together.
 */
export class TimingDraft {
  readonly store: EventStore;
  readonly #passings = new Map<string, StoredPassing | null>();
  readonly #passingsByOwner = new Map<string | null, Map<string, StoredPassing>>();
  readonly #readings = new Map<string, string>();
  readonly #participants = new Map<string, StoredParticipant>();
  /** Who carries a bib or chip since this draft. */
  readonly #bibs = new Map<string, string>();
  readonly #chips = new Map<string, string>();
  readonly #races = new Map<string, StoredRace>();
  readonly #flagged = new Set<string>();
  /** Participants to decide about. */
  #concerned = new Set<string>();

  constructor(store: EventStore) {
    this.store = store;
  }

  participant(token: string | null | undefined): StoredParticipant | undefined {
    return token ? (this.#participants.get(token) ?? this.store.participants.get(token)) : undefined;
  }

  participantByBib(bib: string | null | undefined): StoredParticipant | undefined {
    if (!bib) return undefined;
    const token = this.#bibs.get(bib) ?? this.store.participantByBib(bib)?.participant_token;
    const participant = this.participant(token);
    return participant?.bib === bib ? participant : undefined;
  }

  participantByChip(chip: string | null | undefined): StoredParticipant | undefined {
    const key = chipKey(chip);
    if (!key) return undefined;
    const token = this.#chips.get(key) ?? this.store.participantByChip(key)?.participant_token;
    const participant = this.participant(token);
    return chipKey(participant?.chip) === key ? participant : undefined;
  }

  race(token: string | null | undefined): StoredRace | undefined {
    return token ? (this.#races.get(token) ?? this.store.races.get(token)) : undefined;
  }

  passing(token: string): StoredPassing | undefined {
    const drafted = this.#passings.get(token);
    return drafted === undefined ? this.store.passings.get(token) : (drafted ?? undefined);
  }

  passingsOf(participantToken: string | null): StoredPassing[] {
    const passings = [];
    for (const passing of this.store.passingsOf(participantToken).values()) {
      if (!this.#passings.has(passing.passing_token)) passings.push(passing);
    }
    const drafted = this.#passingsByOwner.get(participantToken);
    return drafted ? [...passings, ...drafted.values()] : passings;
  }

  passingOfReading(passing: StoredPassing): StoredPassing | undefined {
    for (const key of readingKeys(passing)) {
      const drafted = this.#passings.get(this.#readings.get(key) ?? '');
      if (drafted) return drafted;
    }
    const stored = this.store.passingOfReading(passing);
    return stored && this.passing(stored.passing_token);
  }

  *participantsOf(raceToken: string): Generator<StoredParticipant> {
    for (const participant of this.store.participants.values()) {
      const isDrafted = this.#participants.has(participant.participant_token);
      if (!isDrafted && participant.race_token === raceToken) yield participant;
    }
    for (const participant of [...this.#participants.values()]) {
      if (participant.race_token === raceToken) yield participant;
    }
  }

  /** A new passing or the new state of one; its old and its new owner are decided about again. */
  putPassing(passing: StoredPassing): void {
    this.#forget(passing.passing_token);
    for (const key of readingKeys(passing)) this.#readings.set(key, passing.passing_token);
    if (passing.participant_token) {
      this.#write(passing);
      this.#concerned.add(passing.participant_token);
      return;
    }
    this.#write(withoutParticipant(passing));
  }

  removePassing(passingToken: string): void {
    this.#forget(passingToken);
    this.#passings.set(passingToken, null);
  }

  putParticipant(participant: StoredParticipant): void {
    const { participant_token, bib, chip } = participant;
    this.#participants.set(participant_token, participant);
    this.#concerned.add(participant_token);
    if (bib) this.#bibs.set(bib, participant_token);
    if (chip) this.#chips.set(chipKey(chip), participant_token);
  }

  /** Everyone in the race is decided about again, unless nothing changes for them. */
  putRace(race: StoredRace, changesTiming = true): void {
    this.#races.set(race.race_token, race);
    if (!changesTiming) return;
    for (const { participant_token } of this.participantsOf(race.race_token))
      this.#concerned.add(participant_token);
  }

  classifyAgain(participantToken: string): void {
    this.#concerned.add(participantToken);
  }

  /** Returns when all of it is on the disk; `further` changes go with it or not at all. */
  save(further: EventChanges = {}): TimingOutcome {
    this.#classify();
    const outcome = this.#outcome();
    const put = {
      ...further.put,
      passings: [...outcome.added, ...outcome.changed],
      participants: [...this.#participants.values()],
      races: outcome.races,
    };
    const remove = { ...further.remove, passings: outcome.removed.map(({ passing_token }) => passing_token) };
    const isChanged = [put, remove].some((lists) => Object.values(lists).some((list) => list.length > 0));
    if (!isChanged && !further.event && !further.values) return outcome;
    this.store.save({ ...further, put, remove });
    return outcome;
  }

  #write(passing: StoredPassing) {
    const owner = passing.participant_token;
    this.#passings.set(passing.passing_token, passing);
    const drafted = this.#passingsByOwner.get(owner);
    if (drafted) drafted.set(passing.passing_token, passing);
    else this.#passingsByOwner.set(owner, new Map([[passing.passing_token, passing]]));
  }

  #forget(passingToken: string) {
    const old = this.passing(passingToken);
    if (!old) return;
    this.#passingsByOwner.get(old.participant_token)?.delete(passingToken);
    if (old.participant_token) this.#concerned.add(old.participant_token);
  }

  #classify() {
    while (this.#concerned.size > 0) {
      const concerned = this.#concerned;
      this.#concerned = new Set();
      const lapsRaces = new Map<StoredRace, Lapper[]>();
      for (const token of concerned) {
        const participant = this.participant(token);
        if (!participant) continue;
        const race = this.race(participant.race_token);
        this.#classifyOne(participant, race);
        if (race?.timing_format !== RACE_TIMING_FORMAT.TIME_TRIAL || !awaitsFlag(race)) continue;
        const lappers = lapsRaces.get(race) ?? [];
        lappers.push(this.#lapper(participant));
        lapsRaces.set(race, lappers);
      }
      for (const [race, lappers] of lapsRaces) this.#raiseFlag(race, lappers);
    }
  }

  #classifyOne(participant: StoredParticipant, race: StoredRace | undefined) {
    const groupOffsetSeconds = this.store.groups.get(participant.group_id ?? '')?.time_difference ?? 0;
    const passings = this.passingsOf(participant.participant_token).map((each) => throughGateOf(race, each));
    const { checkpoints, devices } = this.store;
    const classification = classifyParticipant({
      participant,
      race,
      passings,
      checkpoints,
      devices,
      groupOffsetSeconds,
    });
    for (const passing of classification.changed) this.#write(passing);
    if (classification.missingStart) {
      this.#write(this.#startPassing(participant, classification.missingStart));
    }
    const status = classification.participantStatus;
    if (participant.status === status && participant.participant_status === status) return;
    this.#participants.set(participant.participant_token, {
      ...participant,
      status,
      participant_status: status,
    });
  }

  #startPassing(participant: StoredParticipant, start: SyntheticStart): StoredPassing {
    return {
      passing_token: this.store.nextPassingToken(),
      participant_token: participant.participant_token,
      race_token: participant.race_token ?? null,
      ...start,
      lap_id: 0,
      device_token: DEVICE_TOKEN.SYSTEM,
      type: PASSING_TYPE.SYSTEM,
      bib: participant.bib ?? null,
      chip: null,
    };
  }

  #lapper(participant: StoredParticipant): Lapper {
    const isOut = isOfficialStatus(participant.status);
    return { participant, passings: isOut ? [] : this.passingsOf(participant.participant_token) };
  }

  #raiseFlag(race: StoredRace, lappers: Lapper[]) {
    const everyone = function* (this: TimingDraft) {
      for (const participant of this.participantsOf(race.race_token)) yield this.#lapper(participant);
    }.bind(this);
    const flag = findCheckeredFlag(race, lappers, this.store.checkpoints, everyone);
    if (!flag) return;
    this.#flagged.add(race.race_token);
    this.putRace({ ...race, ...flag });
  }

  #outcome(): TimingOutcome {
    const outcome = nothing();
    for (const [token, passing] of this.#passings) {
      const stored = this.store.passings.get(token);
      if (!stored && passing) outcome.added.push(passing);
      if (stored && passing && passing !== stored) outcome.changed.push(passing);
      if (stored && !passing) outcome.removed.push(stored);
    }
    outcome.races = [...this.#races.values()];
    outcome.flagged = outcome.races.filter(({ race_token }) => this.#flagged.has(race_token));
    return outcome;
  }
}

/** A passing that comes into another race is tested at its gate; else the first test stands. */
function throughGateOf(race: StoredRace | undefined, passing: StoredPassing): StoredPassing {
  if (!race || passing.race_token === race.race_token || passing.status === PASSING_STATUS.RE_PROCESSED) {
    return passing;
  }
  const others = (passing.closed_gates ?? []).filter((token) => token !== passing.race_token);
  const closed = isClosedTo(race, passing.timestamp) ? [...others, race.race_token] : others;
  return { ...passing, closed_gates: closed.length > 0 ? closed : undefined };
}
