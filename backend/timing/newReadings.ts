import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { PASSING_STATUS, PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { isSameSource } from '../storage/readingIndex';
import type { StoredDevice, StoredParticipant, StoredPassing } from '../storage/records';
import { checkpointsAt } from '../storage/stays';
import type { LapByHand } from '../storage/timingFacts';
import { wallClockNow } from '../storage/wallClockNow';
import { moveToOwner, releaseChip } from './changesOfOwner';
import { isRefusedWhereItStands, isDecidedByHand } from './course';
import { choiceOfStored, closedGates, throughGatesAgain, throughOpenedGates, type Choice } from './gates';
import { nextValidation, refuseTooEarly, undecided } from './passingStatus';
import { ownerOf, type Ownership } from './readingOwner';
import type { TimingDraft } from './timingDraft';

/** A reading as it comes from a reader, a file, the cloud or the operator. */
export interface NewReading extends Pick<
  Partial<StoredPassing>,
  | 'device_name'
  | 'device_interface'
  | 'device_metadata'
  | 'latitude'
  | 'longitude'
  | 'source_token'
  | 'is_staying'
> {
  /** A `PASSING_TYPE`: how the reading came about. */
  type: string;
  /** Local wall clock; a zone is cut off. */
  timestamp: string | null | undefined;
  device_token: string;
  /** Left out: one of the device's checkpoints; for a floating passing, where the participant is next. */
  checkpoint_token?: string | null;
  bib?: string | null;
  chip?: string | null;
  epc?: string | null;
  /** What the operator decided about a passing that he adds: it counts, in this lap. */
  by_hand?: { participant: StoredParticipant; lap: LapByHand };
}

/** The form in which times are stored; most arrive in it. */
const USUAL_FORM = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}$/;

export function timeOf({ timestamp }: NewReading): number {
  const at = wallClockMillis(timestamp);
  if (at === null) throw new Refusal('The time "{{name}}" cannot be read.', timestamp ?? '');
  return at;
}

/** What a reading says, in the form in which it is stored. */
function readOf(draft: TimingDraft, reading: NewReading) {
  const at = timeOf(reading);
  const timestamp = USUAL_FORM.test(reading.timestamp ?? '') ? reading.timestamp! : formatWallClock(at);
  const device = draft.store.devices.get(reading.device_token);
  return {
    timestamp,
    bib: reading.bib?.trim() || null,
    chip: chipKey(reading.chip) || null,
    epc: chipKey(reading.epc) || undefined,
    // The reader's own text, so that it is kept once.
    device_token: device?.device_token ?? reading.device_token,
    device_interface: reading.device_interface ?? device?.device_interface ?? undefined,
    source_token: reading.source_token,
    ...placeAmong(choiceOf(reading, timestamp, device)),
  };
}
type Read = ReturnType<typeof readOf>;

/** Puts a reading into the draft and answers its token: that of the stored one when it came twice. */
export function addReading(draft: TimingDraft, reading: NewReading): string {
  const read = readOf(draft, reading);
  if (reading.by_hand) {
    const { participant, lap } = reading.by_hand;
    refuseTooEarly(draft, [{ ...read, participant_token: participant.participant_token, lap_by_hand: lap }]);
  }
  const records = draft.passingsOfReading(read);
  const stored = records.findLast((record) => isSameSource(record, read));
  if (stored) {
    const others = records.filter((record) => record !== stored);
    takeAgain(draft, reading, stored, others);
    return stored.passing_token;
  }
  const passing = passingOf(draft, reading, read);
  passing.passing_token = draft.store.nextPassingToken();
  draft.addPassing(passing);
  return passing.passing_token;
}

/** A stored reading came once more. */
function takeAgain(
  draft: TimingDraft,
  { by_hand }: NewReading,
  stored: StoredPassing,
  others: readonly StoredPassing[],
) {
  if (by_hand) {
    const { participant, lap } = by_hand;
    const validation = nextValidation(draft.store, participant.participant_token);
    const status = PASSING_STATUS.VALIDATED_BY_USER;
    const validated_at = wallClockNow();
    draft.putPassing({ ...stored, status, lap_by_hand: lap, validation, validated_at });
    return;
  }
  const isStoodFor = others.some(({ status }) => !isRefusedWhereItStands(status));
  const next = isStoodFor ? stored : underPresentSettings(draft.store, stored);
  if (next !== stored) draft.putPassing(next);
  else if (stored.participant_token) draft.classifyAgain(stored.participant_token);
}

/** Reader and race may have been opened since, and a reader without a checkpoint may have got one. */
function underPresentSettings(store: EventStore, stored: StoredPassing): StoredPassing {
  const choice = choiceOfStored(stored) === null ? newChoice(store, stored) : null;
  if (!choice) return throughOpenedGates(store, stored);
  return { ...stored, ...placeAmong(choice), closed_gates: throughGatesAgain(store, stored, choice) };
}

const mayBeReprocessed = ({ status, type }: StoredPassing) =>
  status !== PASSING_STATUS.RE_PROCESSED && type !== PASSING_TYPE.SYSTEM;

/** It can count nowhere, however it is decided about: its checkpoint is none of the race. */
const isWithoutPlace = (passing: StoredPassing) =>
  choiceOfStored(passing) === null || passing.status === PASSING_STATUS.WRONG_RACE;

/** Where the reading's device serves now, if not where it did at the time of the reading. */
function newChoice(store: EventStore, passing: StoredPassing): Choice {
  const present = store.devices.get(passing.device_token ?? '')?.checkpoints ?? [];
  const isSame = present.toSorted().join() === choiceOfStored(passing)?.toSorted().join();
  return present.length === 0 || isSame ? null : present;
}

/** Whether the operator has to say where a reading counts that is processed again. */
export const wasReadElsewhere = (store: EventStore, passing: StoredPassing): boolean =>
  mayBeReprocessed(passing) && !isWithoutPlace(passing) && newChoice(store, passing) !== null;

export interface Reprocessing {
  /** To the checkpoints that its device serves now, even if it could count where it was read. */
  isMoved?: boolean;
  /** What the operator decided about it stays, and goes to its owner with it. */
  keepsDecisions?: boolean;
}

/**
 * Sends a stored reading down the road again, with today's chips and gates: the old record stays and no longer counts, a
 * copy takes its place.
 */
export function reprocess(
  draft: TimingDraft,
  stored: StoredPassing,
  { isMoved, keepsDecisions }: Reprocessing,
): void {
  if (!mayBeReprocessed(stored)) return;
  releaseChip(draft, stored);
  moveToOwner(draft, stored);
  if (keepsDecisions && isDecidedByHand(stored)) return;

  const passing = draft.passing(stored.passing_token) ?? stored;
  draft.putPassing({ ...undecided(passing), status: PASSING_STATUS.RE_PROCESSED });
  const moved = isMoved || isWithoutPlace(passing) ? newChoice(draft.store, passing) : null;
  const choice = moved ?? choiceOfStored(passing);
  draft.putPassing({
    ...undecided(passing),
    ...placeAmong(choice),
    passing_token: draft.store.nextPassingToken(),
    type: PASSING_TYPE.REPROCESS,
    status: '',
    lap_by_hand: undefined,
    copy_of: passing.copy_of ?? passing.passing_token,
    counted_as: isRefusedWhereItStands(passing.status)
      ? undefined
      : (passing.counted_as ?? passing.passing_token),
    closed_gates: throughGatesAgain(draft.store, passing, choice),
  });
}

const placeAmong = (choice: Choice) => ({
  checkpoint_token: choice?.length === 1 ? choice[0]! : null,
  checkpoint_choice: choice?.length === 1 ? undefined : (choice ?? undefined),
});

/**
 * The record of a reading, still without token and verdict. Hundreds of thousands of these are made and kept: nearly all
 * have one form, so that they are copied fast, and what few readings have stands only in those.
 */
function passingOf(draft: TimingDraft, reading: NewReading, read: Read): StoredPassing {
  const device = draft.store.devices.get(read.device_token);
  const byHand = reading.by_hand;
  const owner: Ownership = byHand
    ? { participant_token: byHand.participant.participant_token }
    : ownerOf(draft, read);
  const participant = draft.participant(owner.participant_token);
  const race = draft.race(participant?.race_token);

  const passing: StoredPassing = {
    passing_token: '',
    participant_token: owner.participant_token,
    race_token: race?.race_token ?? null,
    checkpoint_token: read.checkpoint_token,
    device_token: read.device_token,
    timestamp: read.timestamp,
    bib: read.bib,
    // The participant's own text, so that it is kept once.
    chip: participant?.chip === read.chip ? participant.chip : read.chip,
    type: reading.type,
    status: byHand ? PASSING_STATUS.VALIDATED_BY_USER : '',
    lap_id: undefined,
    lap_no: undefined,
    virtual_lap: undefined,
    closes_lap: undefined,
    tt_initial_section: undefined,
    sector_seq: undefined,
    device_name: reading.device_name ?? device?.device_name ?? undefined,
    device_interface: read.device_interface,
  };
  return withPresent(passing, {
    closed_gates: byHand
      ? undefined
      : closedGates(draft.store, device, choiceOfStored(read), race, read.timestamp),
    lap_by_hand: byHand?.lap,
    validation: byHand && nextValidation(draft.store, byHand.participant.participant_token),
    validated_at: byHand && wallClockNow(),
    is_staying: reading.is_staying,
    checkpoint_choice: read.checkpoint_choice,
    epc: read.epc,
    device_metadata: reading.device_metadata,
    resolved_via_chip_bib_reference: owner.resolved_via_chip_bib_reference,
    reference_chip_code: owner.reference_chip_code,
    latitude: reading.latitude,
    longitude: reading.longitude,
    source_token: read.source_token,
  });
}

/** Writes those fields into a new record that have a value. */
function withPresent<Fields extends object>(record: Fields, fields: Partial<Fields>): Fields {
  for (const name in fields) if (fields[name] != null) record[name] = fields[name];
  return record;
}

function choiceOf(
  { checkpoint_token, type }: NewReading,
  timestamp: string,
  device: StoredDevice | undefined,
): Choice {
  if (checkpoint_token) return [checkpoint_token];
  if (type === PASSING_TYPE.FLOATING) return [];
  const checkpoints = device ? checkpointsAt(device, timestamp) : [];
  return checkpoints.length > 0 ? checkpoints : null;
}
