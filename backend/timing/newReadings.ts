import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { PASSING_STATUS, PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { isSameSource } from '../storage/readingIndex';
import type { StoredDevice, StoredParticipant, StoredPassing } from '../storage/records';
import { checkpointsAt } from '../storage/readerPlaces';
import type { LapByHand } from '../storage/timingFacts';
import { wallClockNow } from '../storage/wallClockNow';
import { moveToOwner, releaseChip } from './ownerChanges';
import { isRecordRefused, isDecidedByHand } from './course';
import { choiceOfStored, closedGates, closedGatesAfterMove, withoutOpenedGates, type Choice } from './gates';
import { nextValidation, refuseTooEarly, undecided } from './passingStatus';
import { ownerOf, type Ownership } from './readingOwner';
import type { TimingDraft } from './timingDraft';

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
  /** A `PASSING_TYPE`. */
  type: string;
  /** Local wall-clock time. A time zone is ignored. */
  timestamp: string | null | undefined;
  device_token: string;
  /**
   * If no checkpoint is given, the reading counts at one of the device's checkpoints. A floating passing counts at any
   * suitable checkpoint.
   */
  checkpoint_token?: string | null;
  bib?: string | null;
  chip?: string | null;
  epc?: string | null;
  /** Set when the operator adds a passing by hand. The passing then counts for this participant, in this lap. */
  by_hand?: { participant: StoredParticipant; lap: LapByHand };
}

/** Most times arrive in this format. */
const STORED_FORMAT = /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}$/;

export function timeOf({ timestamp }: NewReading): number {
  const at = wallClockMillis(timestamp);
  if (at === null) throw new Refusal('The time "{{name}}" is not valid.', timestamp ?? '');
  return at;
}

function readOf(draft: TimingDraft, reading: NewReading) {
  const at = timeOf(reading);
  const timestamp = STORED_FORMAT.test(reading.timestamp ?? '') ? reading.timestamp! : formatWallClock(at);
  const device = draft.store.devices.get(reading.device_token);
  return {
    timestamp,
    bib: reading.bib?.trim() || null,
    chip: chipKey(reading.chip) || null,
    epc: chipKey(reading.epc) || undefined,
    // Reuses the stored string to save memory.
    device_token: device?.device_token ?? reading.device_token,
    device_interface: reading.device_interface ?? device?.device_interface ?? undefined,
    source_token: reading.source_token,
    ...placeAmong(choiceOf(reading, timestamp, device)),
  };
}
type Read = ReturnType<typeof readOf>;

/** Returns the passing token. If the reading is already stored, this is the token of the stored passing. */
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
    handleStored(draft, reading, stored, others);
    return stored.passing_token;
  }
  const passing = passingOf(draft, reading, read);
  passing.passing_token = draft.store.nextPassingToken();
  draft.addPassing(passing);
  return passing.passing_token;
}

/** Updates the stored record of a reading that has arrived again. */
function handleStored(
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
  const hasAcceptedRecord = others.some(({ status }) => !isRecordRefused(status));
  const next = hasAcceptedRecord ? stored : withPresentSettings(draft.store, stored);
  if (next !== stored) draft.putPassing(next);
  else if (stored.participant_token) draft.classifyAgain(stored.participant_token);
}

/**
 * Applies the current settings to a stored reading. Since the reading was stored, its reader or its race may have been
 * opened, or its reader may have been assigned to a checkpoint.
 */
function withPresentSettings(store: EventStore, stored: StoredPassing): StoredPassing {
  const choice = choiceOfStored(stored) === null ? newChoice(store, stored) : null;
  if (!choice) return withoutOpenedGates(store, stored);
  return { ...stored, ...placeAmong(choice), closed_gates: closedGatesAfterMove(store, stored, choice) };
}

const mayBeReprocessed = ({ status, type }: StoredPassing) =>
  status !== PASSING_STATUS.RE_PROCESSED && type !== PASSING_TYPE.SYSTEM;

/**
 * Whether the passing cannot count at any checkpoint, because it has no checkpoint or because its checkpoint is not
 * part of the race.
 */
const canCountNowhere = (passing: StoredPassing) =>
  choiceOfStored(passing) === null || passing.status === PASSING_STATUS.WRONG_RACE;

/**
 * Returns the current checkpoints of the reading's device. Returns null if the device has none, or if its checkpoints
 * have not changed since the reading.
 */
function newChoice(store: EventStore, passing: StoredPassing): Choice {
  const present = store.devices.get(passing.device_token ?? '')?.checkpoints ?? [];
  const isSame = present.toSorted().join() === choiceOfStored(passing)?.toSorted().join();
  return present.length === 0 || isSame ? null : present;
}

/**
 * Whether the reading's device has been moved to another checkpoint since the reading. The operator then has to choose
 * where the reading counts when it is processed again.
 */
export const wasReadElsewhere = (store: EventStore, passing: StoredPassing): boolean =>
  mayBeReprocessed(passing) && !canCountNowhere(passing) && newChoice(store, passing) !== null;

export interface Reprocessing {
  /** Moves the reading to the current checkpoints of its device, even if it could count where it was read. */
  isMoved?: boolean;
  /** Keeps the operator's decisions on the reading, even if the reading gets a new owner. */
  keepsDecisions?: boolean;
}

/**
 * Processes a stored reading again, with the current chip assignments and gates. A copy replaces the old record, which
 * is kept but no longer counts.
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
  const moved = isMoved || canCountNowhere(passing) ? newChoice(draft.store, passing) : null;
  const choice = moved ?? choiceOfStored(passing);
  draft.putPassing({
    ...undecided(passing),
    ...placeAmong(choice),
    passing_token: draft.store.nextPassingToken(),
    type: PASSING_TYPE.REPROCESS,
    status: '',
    lap_by_hand: undefined,
    copy_of: passing.copy_of ?? passing.passing_token,
    counted_as: isRecordRefused(passing.status) ? undefined : (passing.counted_as ?? passing.passing_token),
    closed_gates: closedGatesAfterMove(draft.store, passing, choice),
  });
}

const placeAmong = (choice: Choice) => ({
  checkpoint_token: choice?.length === 1 ? choice[0]! : null,
  checkpoint_choice: choice?.length === 1 ? undefined : (choice ?? undefined),
});

/**
 * There are hundreds of thousands of records. Nearly all have exactly the same fields, which makes them fast to copy.
 * Rare fields are only added to records that need them.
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
    // Reuses the stored string to save memory.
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
