import { chipKey } from '../../renderer/domain/rules/chipKey';
import {
  DEVICE_TOKEN,
  PASSING_STATUS,
  PASSING_TYPE,
  RACE_TIMING_FORMAT,
} from '../../renderer/domain/rules/domainConstants';
import { bibKey, withBib } from '../storage/bibs';
import type { EventStore } from '../storage/eventStore';
import { MOST_WEARERS } from '../storage/ranges';
import { valuesAfterDeletion } from '../storage/readerMemories';
import { ReadingIndex, readingKeys } from '../storage/readingIndex';
import type {
  EventChanges,
  EventRecords,
  FormerDevice,
  StoredCheckpoint,
  StoredDevice,
  StoredGroup,
  StoredParticipant,
  StoredPassing,
  StoredRace,
} from '../storage/records';
import type { FormerWearer } from '../storage/timingFacts';
import { awaitsFlag, NO_FLAG, type Lapper } from './checkeredFlag';
import type { SyntheticStart } from './classicalCourse';
import { classifyParticipant, withoutParticipant } from './classifyParticipant';
import { isCounted, isRefusedWhereItStands } from './course';
import { passingsOfCrossing } from './crossings';
import {
  lapperOf,
  lappersOf,
  racesWithDoubtfulFlag,
  racesWithLostLaps,
  withRaisedFlag,
  withReviewedFlag,
  type DraftedEvent,
} from './flagReview';
import { throughGateOf } from './gates';
import { flagShownAt } from './lapsCourse';

/** What a stored step of work did, for those who have to hear of it. */
export interface TimingOutcome {
  /** Passings that did not exist before. */
  added: StoredPassing[];
  /** Passings that count otherwise than before. */
  changed: StoredPassing[];
  removed: StoredPassing[];
  /** Those who were added or changed. */
  participants: StoredParticipant[];
  races: StoredRace[];
  /** Races whose flag went up, moved or went down by itself. */
  flagged: StoredRace[];
}

/** Lists that a draft has no methods for, and records to delete. */
export interface FurtherChanges extends Omit<EventChanges, 'put'> {
  put?: Omit<
    NonNullable<EventChanges['put']>,
    | 'passings'
    | 'participants'
    | 'races'
    | 'checkpoints'
    | 'devices'
    | 'groups'
    | 'chipReferences'
    | 'chipHistories'
  >;
}

/**
 * Raise it with every change of the rules that makes something else of stored passings. Each event is then decided anew
 * as a whole when it is opened, so that no ranking mixes two versions of a rule.
 */
export const RULES_VERSION: number = 12;
/** Under this name an event remembers the rules by which it was decided. */
export const DECIDED_BY = 'decided_by_rules';

/** So many participants are decided about in one go, before a reading has waited long. */
const MANY = 500;

type Reference = EventRecords['chipReferences'];

const nothing = (): TimingOutcome => ({
  added: [],
  changed: [],
  removed: [],
  participants: [],
  races: [],
  flagged: [],
});

/**
 * One step of work on an event's timing. Changes are put into the draft, `save` decides anew about everyone whom they
 * concern and stores all of it together.
 */
export class TimingDraft implements DraftedEvent {
  readonly store: EventStore;
  readonly #passings = new Map<string, StoredPassing | null>();
  /** Some of these are stored already. */
  #changesStored = false;
  /** Those in the draft, by participant and token. */
  readonly #passingsByOwner = new Map<string, Map<string, StoredPassing>>();
  /** Of the passings in the draft. */
  readonly #readings = new ReadingIndex();
  readonly #participants = new Map<string, StoredParticipant>();
  /** Who carries a bib since this draft, by `bibKey`. */
  readonly #bibs = new Map<string, Set<string>>();
  /** Who carries a chip since this draft. */
  readonly #chips = new Map<string, string>();
  readonly #removedParticipants = new Set<string>();
  /** What changes in the chip-to-bib table. */
  #references: { put: readonly Reference[]; remove: readonly Reference[] } = { put: [], remove: [] };
  /** The same by chip; null where the chip stands there no more. */
  readonly #referencesByChip = new Map<string, Reference | null>();
  readonly #chipHistories = new Map<string, readonly FormerWearer[]>();
  readonly #races = new Map<string, StoredRace>();
  readonly #removedRaces = new Set<string>();
  readonly #flagged = new Set<string>();
  readonly #checkpoints = new Map<string, StoredCheckpoint>();
  readonly #devices = new Map<string, StoredDevice>();
  readonly #storedDevices: ReadonlyMap<string, FormerDevice>;
  readonly #groups = new Map<string, StoredGroup>();
  /** Participants to decide about. */
  #concerned = new Set<string>();
  /** More has changed than passings: what the rules make of any lap may be otherwise. */
  #changesRules = false;

  constructor(store: EventStore) {
    this.store = store;
    const { devices, formerDevices } = store;
    this.#storedDevices = formerDevices.size > 0 ? new Map([...formerDevices, ...devices]) : devices;
  }

  participant(token: string | null | undefined): StoredParticipant | undefined {
    if (!token || this.#removedParticipants.has(token)) return undefined;
    return this.#participants.get(token) ?? this.store.participants.get(token);
  }

  participantByBib(bib: string | null | undefined): StoredParticipant | undefined {
    if (!bib || this.#isUntouched) return this.store.participantByBib(bib);
    const key = bibKey(bib);
    const stored = this.store.participantsWithBibLike(bib).map(({ participant_token }) => participant_token);
    const tokens = new Set([...(this.#bibs.get(key) ?? []), ...stored]);
    const present = [...tokens].flatMap((token) => this.participant(token) ?? []);
    return withBib(
      present.filter((each) => bibKey(each.bib) === key),
      bib,
    );
  }

  participantByChip(chip: string | null | undefined): StoredParticipant | undefined {
    const key = chipKey(chip);
    if (!key) return undefined;
    const stored = this.store.participantByChip(key);
    if (this.#isUntouched) return stored;
    const participant = this.participant(this.#chips.get(key) ?? stored?.participant_token);
    return chipKey(participant?.chip) === key ? participant : undefined;
  }

  /** All participants are as they are stored. */
  get #isUntouched(): boolean {
    return this.#participants.size === 0 && this.#removedParticipants.size === 0;
  }

  /** The chip-to-bib table's entry for a chip. */
  referenceOfChip(chip: string | null | undefined): Reference | undefined {
    if (this.#referencesByChip.size === 0) return this.store.referenceOfChip(chip);
    const drafted = this.#referencesByChip.get(chipKey(chip));
    return drafted === undefined ? this.store.referenceOfChip(chip) : (drafted ?? undefined);
  }

  /** Null where the chip stands in the table no more. */
  get changedReferences(): ReadonlyMap<string, Reference | null> {
    return this.#referencesByChip;
  }

  formerWearersOf(chip: string): readonly FormerWearer[] {
    return this.#chipHistories.get(chip) ?? this.store.formerWearersOf(chip);
  }

  /** Of all chips that have changed hands. */
  chipHistories(): Map<string, readonly FormerWearer[]> {
    const stored = [...this.store.chipHistories].map(([chip, { wearers }]) => [chip, wearers] as const);
    return new Map([...stored, ...this.#chipHistories]);
  }

  race(token: string | null | undefined): StoredRace | undefined {
    if (!token || this.#removedRaces.has(token)) return undefined;
    return this.#races.get(token) ?? this.store.races.get(token);
  }

  get races(): ReadonlyMap<string, StoredRace> {
    const races = this.#withDrafted(this.store.races, this.#races);
    if (this.#removedRaces.size === 0) return races;
    return new Map([...races].filter(([token]) => !this.#removedRaces.has(token)));
  }

  get checkpoints(): ReadonlyMap<string, StoredCheckpoint> {
    return this.#withDrafted(this.store.checkpoints, this.#checkpoints);
  }

  get changedPassings(): ReadonlyMap<string, StoredPassing | null> {
    return this.#passings;
  }

  get changedParticipants(): ReadonlyMap<string, StoredParticipant> {
    return this.#participants;
  }

  /** Whether others than the changed participants may start at another time. */
  get movesStarts(): boolean {
    const { races } = this.store;
    const isMoved = (race: StoredRace) =>
      races.get(race.race_token)?.start_timestamp !== race.start_timestamp;
    return this.#groups.size > 0 || [...this.#races.values()].some(isMoved);
  }

  passing(token: string): StoredPassing | undefined {
    const drafted = this.#passings.get(token);
    return drafted === undefined ? this.store.passings.get(token) : (drafted ?? undefined);
  }

  passingsOf(participantToken: string): StoredPassing[] {
    const stored = [...this.store.passingsOf(participantToken).values()];
    const untouched = this.#changesStored
      ? stored.filter(({ passing_token }) => !this.#passings.has(passing_token))
      : stored;
    const drafted = this.#passingsByOwner.get(participantToken);
    return drafted ? [...untouched, ...drafted.values()] : untouched;
  }

  /** What all devices have stored of one reading, the oldest first. */
  passingsOfReading(reading: Parameters<typeof readingKeys>[0]): StoredPassing[] {
    const tokens = readingKeys(reading).flatMap((key) => [
      ...this.store.passingsOfReading(key),
      ...this.#readings.tokensOf(key),
    ]);
    if (tokens.length === 0) return [];
    const passings = [...new Set(tokens)].flatMap((token) => this.passing(token) ?? []);
    return passings.filter(({ status }) => status !== PASSING_STATUS.RE_PROCESSED);
  }

  *participantsOf(raceToken: string): Generator<StoredParticipant> {
    for (const participant of this.store.participants.values()) {
      const { participant_token, race_token } = participant;
      const isStored =
        !this.#participants.has(participant_token) && !this.#removedParticipants.has(participant_token);
      if (isStored && race_token === raceToken) yield participant;
    }
    for (const participant of [...this.#participants.values()]) {
      if (participant.race_token === raceToken) yield participant;
    }
  }

  /** The new state of a passing; its old and its new owner are decided about again. */
  putPassing(passing: StoredPassing): void {
    this.#forget(passing.passing_token);
    this.addPassing(passing);
  }

  addPassing(passing: StoredPassing): void {
    if (!this.store.mayHoldPassing(passing.passing_token)) this.#readings.add(passing);
    if (passing.participant_token) {
      this.#write(passing);
      this.#concerned.add(passing.participant_token);
      return;
    }
    this.#write(withoutParticipant(throughGateOf(undefined, passing)));
  }

  removePassing(passingToken: string): void {
    this.#forget(passingToken);
    this.#changesStored = true;
    this.#passings.set(passingToken, null);
  }

  putParticipant(participant: StoredParticipant): void {
    const { participant_token, bib, chip } = participant;
    this.#participants.set(participant_token, participant);
    this.#changesRules = true;
    this.#concerned.add(participant_token);
    if (bib) this.#bibs.set(bibKey(bib), (this.#bibs.get(bibKey(bib)) ?? new Set()).add(participant_token));
    if (chip) this.#chips.set(chipKey(chip), participant_token);
  }

  /** The participant's passings have to be taken from him before: see `deleteParticipant`. */
  removeParticipant(participantToken: string): void {
    this.#participants.delete(participantToken);
    this.#removedParticipants.add(participantToken);
  }

  /** Changes the chip-to-bib table. */
  putReferences(put: readonly Reference[], remove: readonly Reference[]): void {
    this.#references = { put, remove };
    const former = put.flatMap(({ id }) => this.store.chipReferences.get(id) ?? []);
    for (const { chip_code } of [...remove, ...former]) this.#referencesByChip.set(chipKey(chip_code), null);
    for (const reference of put) this.#referencesByChip.set(chipKey(reference.chip_code), reference);
  }

  putFormerWearers(chip: string, wearers: readonly FormerWearer[]): void {
    this.#chipHistories.set(chip, wearers.slice(-MOST_WEARERS));
  }

  /** Everyone in the race is decided about again, unless nothing changes for them. */
  putRace(race: StoredRace, changesTiming = true): void {
    this.#races.set(race.race_token, race);
    if (!changesTiming) return;
    this.#changesRules = true;
    for (const { participant_token } of this.participantsOf(race.race_token))
      this.#concerned.add(participant_token);
  }

  /** The pages are told that its flag stands otherwise. */
  putFlag(race: StoredRace): void {
    this.#flagged.add(race.race_token);
    this.putRace(race);
  }

  /** Its participants stay, without a race. */
  removeRace(raceToken: string): void {
    for (const participant of [...this.participantsOf(raceToken)])
      this.putParticipant({ ...participant, race_token: null, race_id: null });
    this.#removedRaces.add(raceToken);
  }

  /** For a new bounce time or time correction: everyone who was read there is decided about again. */
  putCheckpoint(checkpoint: StoredCheckpoint): void {
    this.#checkpoints.set(checkpoint.checkpoint_token, checkpoint);
    this.#changesRules = true;
    this.#classifyOwners((passing) => passing.checkpoint_token === checkpoint.checkpoint_token);
  }

  putDevice(device: StoredDevice): void {
    this.#devices.set(device.device_token, device);
    this.#classifyOwners((passing) => passing.device_token === device.device_token);
  }

  /** For a new time difference, which is in the time of starts that were made for the group's participants. */
  putGroup(group: StoredGroup): void {
    this.#groups.set(group.label, group);
    for (const participant of this.store.participants.values()) {
      if (participant.group_id === group.label) this.#concerned.add(participant.participant_token);
    }
  }

  #classifyOwners(isConcerned: (passing: StoredPassing) => boolean) {
    for (const passing of this.store.passings.values()) {
      if (passing.participant_token && isConcerned(passing)) this.#concerned.add(passing.participant_token);
    }
  }

  /** With `reviewsFlags` the checkered flags are found again too, though no passing has changed. */
  classifyAgain(participantToken: string, reviewsFlags = false): void {
    this.#changesRules ||= reviewsFlags;
    this.#concerned.add(participantToken);
  }

  /**
   * Takes those out whom only new settings concern, where they are many. Once the settings are stored, each can be
   * decided about by himself; only a laps race is decided as a whole.
   */
  postpone(): string[] {
    if (this.#concerned.size <= MANY) return [];
    const isLapper = (token: string) =>
      this.race(this.participant(token)?.race_token)?.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
    const postponed = [...this.#concerned].filter((token) => !isLapper(token));
    for (const token of postponed) this.#concerned.delete(token);
    return postponed;
  }

  /** Decides about everyone concerned, without storing anything. */
  decide() {
    this.#classify();
    const outcome = this.#outcome();
    const histories = [...this.#chipHistories].map(([chip, wearers]) => ({ chip, wearers }));
    const put = {
      passings: [...outcome.added, ...outcome.changed],
      participants: outcome.participants,
      races: outcome.races,
      checkpoints: [...this.#checkpoints.values()],
      devices: [...this.#devices.values()],
      groups: [...this.#groups.values()],
      chipReferences: this.#references.put,
      chipHistories: histories.filter(({ wearers }) => wearers.length > 0),
    };
    const remove = {
      passings: outcome.removed.map(({ passing_token }) => passing_token),
      participants: [...this.#removedParticipants],
      races: [...this.#removedRaces],
      chipReferences: this.#references.remove.map(({ id }) => id),
      chipHistories: histories.filter(({ wearers }) => wearers.length === 0).map(({ chip }) => chip),
    };
    return { outcome, put, remove };
  }

  /** Stores all of it or nothing, with the `further` changes of other lists. */
  save(further: FurtherChanges = {}): TimingOutcome {
    const { outcome, ...decided } = this.decide();
    const put = { ...further.put, ...decided.put };
    const remove = { ...further.remove, ...decided.remove };
    const isChanged = [put, remove].some((lists) =>
      Object.values<readonly unknown[]>(lists).some((list) => list.length > 0),
    );
    if (!isChanged && !further.event && !further.values) return outcome;
    const isFirst = this.store.passings.size === 0 && put.passings.length > 0;
    const values = {
      ...further.values,
      ...valuesAfterDeletion(this.store, outcome.removed),
      ...(isFirst && { [DECIDED_BY]: RULES_VERSION }),
    };
    this.store.save({ ...further, put, remove, values });
    return outcome;
  }

  #write(passing: StoredPassing) {
    const owner = passing.participant_token;
    this.#changesStored ||= this.store.mayHoldPassing(passing.passing_token);
    this.#passings.set(passing.passing_token, passing);
    if (!owner) return;
    const drafted = this.#passingsByOwner.get(owner);
    if (drafted) drafted.set(passing.passing_token, passing);
    else this.#passingsByOwner.set(owner, new Map([[passing.passing_token, passing]]));
  }

  #forget(passingToken: string) {
    const owner = this.passing(passingToken)?.participant_token;
    if (!owner) return;
    this.#concerned.add(owner);
    this.#passingsByOwner.get(owner)?.delete(passingToken);
  }

  #classify() {
    this.#classifyConcerned();
    for (const race of racesWithLostLaps(this)) this.#raiseFlag(race, [...lappersOf(this, race)]);
    this.#classifyConcerned();
    for (const race of racesWithDoubtfulFlag(this, this.#changesRules)) this.#reviewFlag(race);
  }

  #classifyConcerned() {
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
        lappers.push(lapperOf(this, race, participant));
        lapsRaces.set(race, lappers);
      }
      for (const [race, lappers] of lapsRaces) this.#raiseFlag(race, lappers);
    }
  }

  decideAbout(participant: StoredParticipant, race: StoredRace | undefined) {
    return classifyParticipant({
      participant,
      race,
      passings: this.passingsOf(participant.participant_token).map((each) => throughGateOf(race, each)),
      checkpoints: this.checkpoints,
      devices: this.#withDrafted(this.#storedDevices, this.#devices),
      groupOffsetSeconds: this.groupOffsetOf(participant),
    });
  }

  #classifyOne(participant: StoredParticipant, race: StoredRace | undefined) {
    const classification = this.decideAbout(participant, race);
    for (const passing of classification.changed) this.#write(passing);
    if (classification.missingStart) {
      this.#write(this.#startPassing(participant, classification.missingStart));
    }
    if (participant.not_started_since && this.#hasGained(participant)) {
      const released = { ...participant, not_started_since: undefined };
      this.#participants.set(participant.participant_token, released);
      this.#classifyOne(released, race);
      return;
    }
    const status = classification.participantStatus;
    if (participant.status === status && participant.participant_status === status) return;
    // Who was set to not started has ridden none of his laps: now they may raise the flag or move it, or do so no more.
    const stored = this.store.participants.get(participant.participant_token);
    this.#changesRules ||= stored?.not_started_since != null;
    this.#participants.set(participant.participant_token, {
      ...participant,
      status,
      participant_status: status,
    });
  }

  /**
   * A crossing counts that was another's before, nobody's or refused: whoever was set to not started has started after
   * all.
   */
  #hasGained({ participant_token }: StoredParticipant): boolean {
    const drafted = [...(this.#passingsByOwner.get(participant_token)?.values() ?? [])];
    const hadBefore = ({ passing_token }: StoredPassing) => {
      const stored = this.store.passings.get(passing_token);
      return stored?.participant_token === participant_token && !isRefusedWhereItStands(stored.status);
    };
    return drafted.some((passing) => {
      const isNews = isCounted(passing.status) && this.store.passings.has(passing.passing_token);
      return isNews && !passingsOfCrossing(this.passingsOf(participant_token), passing).some(hadBefore);
    });
  }

  #withDrafted<Setting>(
    stored: ReadonlyMap<string, Setting>,
    drafted: ReadonlyMap<string, Setting>,
  ): ReadonlyMap<string, Setting> {
    return drafted.size > 0 ? new Map([...stored, ...drafted]) : stored;
  }

  groupOffsetOf({ group_id }: StoredParticipant): number {
    const group = this.#groups.get(group_id ?? '') ?? this.store.groups.get(group_id ?? '');
    return group?.time_difference ?? 0;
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

  #raiseFlag(race: StoredRace, lappers: Lapper[]) {
    const flagged = withRaisedFlag(this, race, lappers);
    if (flagged) this.putFlag(flagged);
  }

  /** Puts the flag where it would stand had the readings come in the order of their times. */
  #reviewFlag(race: StoredRace) {
    const reviewed = withReviewedFlag(this, race);
    if (!reviewed) return;
    this.putFlag(reviewed);
    this.#classifyConcerned();
    const classified = this.race(race.race_token)!;
    const shownAt = flagShownAt(classified);
    if (shownAt === null) this.#lowerFlag(classified);
    // Laps that the earlier flag had hidden may move it once more. It only goes on to later crossings, so that ends.
    else if (shownAt > (flagShownAt(race) ?? -Infinity)) this.#reviewFlag(classified);
  }

  /** Whoever has left the race since its flag went up has not ended it either: without his laps another may have. */
  #lowerFlag(race: StoredRace) {
    const unflagged = { ...race, ...NO_FLAG };
    this.putRace(unflagged, false);
    if (awaitsFlag(unflagged)) this.#raiseFlag(unflagged, [...lappersOf(this, unflagged)]);
    this.#classifyConcerned();
  }

  #outcome(): TimingOutcome {
    const outcome = nothing();
    for (const [token, passing] of this.#passings) {
      const stored = this.store.mayHoldPassing(token) ? this.store.passings.get(token) : undefined;
      if (!stored && passing) outcome.added.push(passing);
      if (stored && passing && passing !== stored) outcome.changed.push(passing);
      if (stored && !passing) outcome.removed.push(stored);
    }
    outcome.participants = [...this.#participants.values()];
    outcome.races = [...this.#races.values()];
    outcome.flagged = outcome.races.filter(({ race_token }) => this.#flagged.has(race_token));
    return outcome;
  }
}
