import { chipKey } from '../../renderer/domain/rules/chipKey';
import {
  DEVICE_TOKEN,
  PASSING_STATUS,
  PASSING_TYPE,
  RACE_TIMING_FORMAT,
} from '../../renderer/domain/rules/domainConstants';
import { bibKey, withBib } from '../storage/bibs';
import type { EventStore } from '../storage/eventStore';
import { MAX_WEARERS } from '../storage/ranges';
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
import { awaitsFlag, NO_FLAG, type Rider } from './checkeredFlag';
import type { SyntheticStart } from './classicalCourse';
import { classifyParticipant, classifyOrphan } from './classifyParticipant';
import { isCounted, isRecordRefused } from './course';
import { passingsOfCrossing } from './crossings';
import {
  riderOf,
  ridersOf,
  racesWithDoubtfulFlag,
  racesWithLostLaps,
  withRaisedFlag,
  withReviewedFlag,
  type DraftedEvent,
} from './flagReview';
import { withRaceGate } from './gates';
import { flagShownAt } from './lapsCourse';

export interface TimingOutcome {
  added: StoredPassing[];
  changed: StoredPassing[];
  removed: StoredPassing[];
  participants: StoredParticipant[];
  races: StoredRace[];
  flagged: StoredRace[];
}

/** Changes to save together with a draft, for which `TimingDraft` has no methods. */
export interface AdditionalChanges extends Omit<EventChanges, 'put'> {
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
 * Increase this number whenever a change to the rules affects how stored passings are classified. Each event is then
 * classified again as a whole when it is opened, so that no ranking mixes two versions of the rules.
 */
export const RULES_VERSION: number = 14;
export const RULES_VERSION_KEY = 'decided_by_rules';

/**
 * If new settings affect more participants than this, the participants are classified in steps, so that live readings
 * are not delayed.
 */
const MAX_CLASSIFIED_AT_ONCE = 500;

type Reference = EventRecords['chipReferences'];

const emptyOutcome = (): TimingOutcome => ({
  added: [],
  changed: [],
  removed: [],
  participants: [],
  races: [],
  flagged: [],
});

/**
 * A set of changes to an event's timing. First put all changes into the draft. `save` then classifies everyone who is
 * affected, and stores everything together.
 */
export class TimingDraft implements DraftedEvent {
  readonly store: EventStore;
  readonly #passings = new Map<string, StoredPassing | null>();
  /** Whether `#passings` may contain passings that are already stored. */
  #changesStored = false;
  /** By participant and passing token. */
  readonly #passingsByOwner = new Map<string, Map<string, StoredPassing>>();
  readonly #readings = new ReadingIndex();
  readonly #participants = new Map<string, StoredParticipant>();
  /** By `bibKey`. */
  readonly #bibs = new Map<string, Set<string>>();
  /** By `chipKey`. */
  readonly #chips = new Map<string, string>();
  readonly #removedParticipants = new Set<string>();
  #references: { put: readonly Reference[]; remove: readonly Reference[] } = { put: [], remove: [] };
  /** Null if the chip is no longer in the table. */
  readonly #referencesByChip = new Map<string, Reference | null>();
  readonly #chipHistories = new Map<string, readonly FormerWearer[]>();
  readonly #races = new Map<string, StoredRace>();
  readonly #removedRaces = new Set<string>();
  readonly #flagged = new Set<string>();
  readonly #checkpoints = new Map<string, StoredCheckpoint>();
  readonly #devices = new Map<string, StoredDevice>();
  readonly #storedDevices: ReadonlyMap<string, FormerDevice>;
  readonly #groups = new Map<string, StoredGroup>();
  #affected = new Set<string>();
  /**
   * Whether anything other than passings has changed. Any lap may then count differently, so all checkered flags are
   * checked again.
   */
  #reviewsAllFlags = false;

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

  /** Whether the draft changes no participant. */
  get #isUntouched(): boolean {
    return this.#participants.size === 0 && this.#removedParticipants.size === 0;
  }

  referenceOfChip(chip: string | null | undefined): Reference | undefined {
    if (this.#referencesByChip.size === 0) return this.store.referenceOfChip(chip);
    const drafted = this.#referencesByChip.get(chipKey(chip));
    return drafted === undefined ? this.store.referenceOfChip(chip) : (drafted ?? undefined);
  }

  /** Null if the chip is no longer in the table. */
  get changedReferences(): ReadonlyMap<string, Reference | null> {
    return this.#referencesByChip;
  }

  formerWearersOf(chip: string): readonly FormerWearer[] {
    return this.#chipHistories.get(chip) ?? this.store.formerWearersOf(chip);
  }

  /** The former wearers of every chip that has changed hands. */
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

  /** Whether participants outside the draft may have a new start time. */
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

  /** Returns all stored passings of one reading, from any device. The oldest comes first. */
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

  /** The passing's old and new owners are classified again. */
  putPassing(passing: StoredPassing): void {
    this.#forget(passing.passing_token);
    this.addPassing(passing);
  }

  addPassing(passing: StoredPassing): void {
    if (!this.store.mayHoldPassing(passing.passing_token)) this.#readings.add(passing);
    if (passing.participant_token) {
      this.#write(passing);
      this.#affected.add(passing.participant_token);
      return;
    }
    this.#write(classifyOrphan(withRaceGate(undefined, passing)));
  }

  removePassing(passingToken: string): void {
    this.#forget(passingToken);
    this.#changesStored = true;
    this.#passings.set(passingToken, null);
  }

  putParticipant(participant: StoredParticipant): void {
    const { participant_token, bib, chip } = participant;
    this.#participants.set(participant_token, participant);
    this.#reviewsAllFlags = true;
    this.#affected.add(participant_token);
    if (bib) this.#bibs.set(bibKey(bib), (this.#bibs.get(bibKey(bib)) ?? new Set()).add(participant_token));
    if (chip) this.#chips.set(chipKey(chip), participant_token);
  }

  /** Detach or remove the participant's passings first: see `deleteParticipant`. */
  removeParticipant(participantToken: string): void {
    this.#participants.delete(participantToken);
    this.#removedParticipants.add(participantToken);
  }

  putReferences(put: readonly Reference[], remove: readonly Reference[]): void {
    this.#references = { put, remove };
    const former = put.flatMap(({ id }) => this.store.chipReferences.get(id) ?? []);
    for (const { chip_code } of [...remove, ...former]) this.#referencesByChip.set(chipKey(chip_code), null);
    for (const reference of put) this.#referencesByChip.set(chipKey(reference.chip_code), reference);
  }

  putFormerWearers(chip: string, wearers: readonly FormerWearer[]): void {
    this.#chipHistories.set(chip, wearers.slice(-MAX_WEARERS));
  }

  /** Everyone in the race is classified again, unless `changesTiming` is false. */
  putRace(race: StoredRace, changesTiming = true): void {
    this.#races.set(race.race_token, race);
    if (!changesTiming) return;
    this.#reviewsAllFlags = true;
    for (const { participant_token } of this.participantsOf(race.race_token))
      this.#affected.add(participant_token);
  }

  /** Stores the race and notifies the pages of its changed flag. */
  putFlag(race: StoredRace): void {
    this.#flagged.add(race.race_token);
    this.putRace(race);
  }

  /** The race's participants remain, without a race. */
  removeRace(raceToken: string): void {
    for (const participant of [...this.participantsOf(raceToken)])
      this.putParticipant({ ...participant, race_token: null, race_id: null });
    this.#removedRaces.add(raceToken);
  }

  /**
   * If the bounce time or the time correction has changed, everyone who was read at the checkpoint is classified again.
   */
  putCheckpoint(checkpoint: StoredCheckpoint): void {
    this.#checkpoints.set(checkpoint.checkpoint_token, checkpoint);
    this.#reviewsAllFlags = true;
    this.#classifyOwners((passing) => passing.checkpoint_token === checkpoint.checkpoint_token);
  }

  putDevice(device: StoredDevice): void {
    this.#devices.set(device.device_token, device);
    this.#classifyOwners((passing) => passing.device_token === device.device_token);
  }

  /** Classifies the group's participants again, because a new time difference moves their start. */
  putGroup(group: StoredGroup): void {
    this.#groups.set(group.label, group);
    for (const participant of this.store.participants.values()) {
      if (participant.group_id === group.label) this.#affected.add(participant.participant_token);
    }
  }

  #classifyOwners(isAffected: (passing: StoredPassing) => boolean) {
    for (const passing of this.store.passings.values()) {
      if (passing.participant_token && isAffected(passing)) this.#affected.add(passing.participant_token);
    }
  }

  /** If `reviewsFlags` is true, the checkered flags are checked again even if no passing changes. */
  classifyAgain(participantToken: string, reviewsFlags = false): void {
    this.#reviewsAllFlags ||= reviewsFlags;
    this.#affected.add(participantToken);
  }

  /**
   * Removes participants from the draft if new settings affect too many of them at once, and returns their tokens. They
   * can be classified in steps once the settings are stored. Participants of laps races remain in the draft, because
   * the flag of their race depends on everyone. Participants whose own records change also remain, because their status
   * is only right once they are classified.
   */
  postpone(): string[] {
    if (this.#affected.size <= MAX_CLASSIFIED_AT_ONCE) return [];
    const mayWait = (token: string) =>
      !this.#participants.has(token) &&
      this.race(this.participant(token)?.race_token)?.timing_format !== RACE_TIMING_FORMAT.TIME_TRIAL;
    const postponed = [...this.#affected].filter(mayWait);
    for (const token of postponed) this.#affected.delete(token);
    return postponed;
  }

  /** Does not store the changes. */
  classify() {
    this.#classifyAndReviewFlags();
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

  /** Stores everything in one transaction, together with `further` changes. */
  save(further: AdditionalChanges = {}): TimingOutcome {
    const { outcome, ...decided } = this.classify();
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
      ...(isFirst && { [RULES_VERSION_KEY]: RULES_VERSION }),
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
    this.#affected.add(owner);
    this.#passingsByOwner.get(owner)?.delete(passingToken);
  }

  #classifyAndReviewFlags() {
    this.#classifyAffected();
    for (const race of racesWithLostLaps(this)) this.#raiseFlag(race, [...ridersOf(this, race)]);
    this.#classifyAffected();
    for (const race of racesWithDoubtfulFlag(this, this.#reviewsAllFlags)) this.#reviewFlag(race);
  }

  #classifyAffected() {
    while (this.#affected.size > 0) {
      const affected = this.#affected;
      this.#affected = new Set();
      const lapsRaces = new Map<StoredRace, Rider[]>();
      for (const token of affected) {
        const participant = this.participant(token);
        if (!participant) continue;
        const race = this.race(participant.race_token);
        this.#classifyOne(participant, race);
        if (race?.timing_format !== RACE_TIMING_FORMAT.TIME_TRIAL || !awaitsFlag(race)) continue;
        const riders = lapsRaces.get(race) ?? [];
        riders.push(riderOf(this, race, participant));
        lapsRaces.set(race, riders);
      }
      for (const [race, riders] of lapsRaces) this.#raiseFlag(race, riders);
    }
  }

  classificationOf(participant: StoredParticipant, race: StoredRace | undefined) {
    return classifyParticipant({
      participant,
      race,
      passings: this.passingsOf(participant.participant_token).map((each) => withRaceGate(race, each)),
      checkpoints: this.checkpoints,
      devices: this.#withDrafted(this.#storedDevices, this.#devices),
      groupOffsetSeconds: this.groupOffsetOf(participant),
    });
  }

  #classifyOne(participant: StoredParticipant, race: StoredRace | undefined) {
    const classification = this.classificationOf(participant, race);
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
    // The laps of participants who were set to "not started" do not count for the flag. When their status changes, the
    // flag may have to be raised, moved or lowered.
    const stored = this.store.participants.get(participant.participant_token);
    this.#reviewsAllFlags ||= stored?.not_started_since != null;
    this.#participants.set(participant.participant_token, {
      ...participant,
      status,
      participant_status: status,
    });
  }

  /**
   * Whether the participant has gained a crossing that was refused before, or that belonged to another participant or
   * to nobody. This shows that a participant who was set to "not started" has started after all.
   */
  #hasGained({ participant_token }: StoredParticipant): boolean {
    const drafted = [...(this.#passingsByOwner.get(participant_token)?.values() ?? [])];
    const hadBefore = ({ passing_token }: StoredPassing) => {
      const stored = this.store.passings.get(passing_token);
      return stored?.participant_token === participant_token && !isRecordRefused(stored.status);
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

  #raiseFlag(race: StoredRace, riders: Rider[]) {
    const flagged = withRaisedFlag(this, race, riders);
    if (flagged) this.putFlag(flagged);
  }

  /** Moves the flag to where it would be if the readings had arrived in the order of their times. */
  #reviewFlag(race: StoredRace) {
    const reviewed = withReviewedFlag(this, race);
    if (!reviewed) return;
    this.putFlag(reviewed);
    this.#classifyAffected();
    const classified = this.race(race.race_token)!;
    const shownAt = flagShownAt(classified);
    if (shownAt === null) this.#lowerFlag(classified);
    // Laps that the earlier flag had hidden may move the flag again. The flag only moves to later crossings, so the
    // recursion ends.
    else if (shownAt > (flagShownAt(race) ?? -Infinity)) this.#reviewFlag(classified);
  }

  /**
   * Removes the flag and looks for the crossing that ends the race now. Laps of participants who have left the race
   * since the flag was raised do not count.
   */
  #lowerFlag(race: StoredRace) {
    const unflagged = { ...race, ...NO_FLAG };
    this.putRace(unflagged, false);
    if (awaitsFlag(unflagged)) this.#raiseFlag(unflagged, [...ridersOf(this, unflagged)]);
    this.#classifyAffected();
  }

  #outcome(): TimingOutcome {
    const outcome = emptyOutcome();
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
