import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { PASSING_STATUS, PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';
import { chipKey, readingKeys } from '../storage/eventStore';
import type { StoredDevice, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { isClosedTo } from '../storage/switches';
import type { LapByHand } from '../storage/timingFacts';
import { ownStart } from './ownStart';
import { nextValidation } from './passingStatus';
import type { TimingDraft } from './timingDraft';

/** A reading as it comes from a reader, a file, the cloud or the operator. */
export interface NewReading extends Pick<
  Partial<StoredPassing>,
  'device_name' | 'device_interface' | 'device_metadata' | 'latitude' | 'longitude' | 'source_token'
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

/** Puts a reading into the draft and answers its token: that of the stored one when it came twice. */
export function addReading(draft: TimingDraft, reading: NewReading): string {
  const passing = passingOf(draft, reading);
  const keys = readingKeys(passing);
  const stored = draft.passingOfReading(keys);
  if (stored) {
    const { status, lap_by_hand, validation } = passing;
    if (reading.by_hand) draft.putPassing({ ...stored, status, lap_by_hand, validation });
    else if (stored.participant_token) draft.classifyAgain(stored.participant_token);
    return stored.passing_token;
  }
  passing.passing_token = draft.store.nextPassingToken();
  draft.addPassing(passing, keys);
  return passing.passing_token;
}

/**
 * Sends a stored reading down the road again, with today's chips, gates and checkpoints: the old record stays and no
 * longer counts, a copy takes its place.
 */
export function reprocess(draft: TimingDraft, passing: StoredPassing): void {
  if (passing.status === PASSING_STATUS.RE_PROCESSED || passing.type === PASSING_TYPE.SYSTEM) return;
  draft.putPassing({ ...passing, status: PASSING_STATUS.RE_PROCESSED, validation: undefined });

  const device = draft.store.devices.get(passing.device_token ?? '');
  const { checkpoint_choice, checkpoint_token } = passing;
  const present = device?.checkpoints?.length ? device.checkpoints : checkpoint_choice;
  const choice = present ?? (checkpoint_token ? [checkpoint_token] : null);
  const owner = ownerOf(draft, passing);
  const keepsOwner =
    passing.has_fixed_owner || passing.bib || !owner.participant || isOfEarlierRace(draft, passing, owner);
  const participant = keepsOwner ? draft.participant(passing.participant_token) : owner.participant;
  const race = draft.race(participant?.race_token);
  draft.putPassing({
    ...passing,
    ...(!keepsOwner && ownership(owner)),
    ...placeAmong(choice),
    passing_token: draft.store.nextPassingToken(),
    type: PASSING_TYPE.REPROCESS,
    status: '',
    race_token: race?.race_token ?? null,
    lap_by_hand: undefined,
    validation: undefined,
    closed_gates: closedGates(draft, device, choice, race, passing.timestamp),
  });
}

/** Checkpoints of which the participant's way decides; an empty list: any of his race. Null: nowhere. */
type Choice = readonly string[] | null;

const placeAmong = (choice: Choice) => ({
  checkpoint_token: choice?.length === 1 ? choice[0]! : null,
  checkpoint_choice: choice?.length === 1 ? undefined : (choice ?? undefined),
});

/**
 * The record of a reading, still without token and verdict. Hundreds of thousands of these are made: every field stands
 * here, so that all records have one form and are copied fast.
 */
function passingOf(draft: TimingDraft, reading: NewReading): StoredPassing {
  const at = timeOf(reading);
  const timestamp = USUAL_FORM.test(reading.timestamp ?? '') ? reading.timestamp! : formatWallClock(at);
  const device = draft.store.devices.get(reading.device_token);
  const choice = choiceOf(reading, device);
  const bib = reading.bib?.trim() || null;
  const chip = chipKey(reading.chip) || null;
  const epc = chipKey(reading.epc) || undefined;
  const byHand = reading.by_hand;
  const owner: Owner = byHand ?? ownerOf(draft, { bib, chip, epc });
  const race = draft.race(owner.participant?.race_token);
  const place = placeAmong(choice);

  return {
    passing_token: '',
    participant_token: owner.participant?.participant_token ?? null,
    race_token: race?.race_token ?? null,
    checkpoint_token: place.checkpoint_token,
    // The reader's own text, so that it is kept once.
    device_token: device?.device_token ?? reading.device_token,
    timestamp,
    bib,
    chip,
    type: reading.type,
    status: byHand ? PASSING_STATUS.VALIDATED_BY_USER : '',
    lap_id: undefined,
    lap_no: undefined,
    virtual_lap: undefined,
    closes_lap: undefined,
    tt_initial_section: undefined,
    sector_seq: undefined,
    closed_gates: byHand ? undefined : closedGates(draft, device, choice, race, timestamp),
    lap_by_hand: byHand?.lap,
    validation: byHand && nextValidation(draft.store, byHand.participant.participant_token),
    checkpoint_choice: place.checkpoint_choice,
    epc,
    device_name: reading.device_name ?? device?.device_name ?? undefined,
    device_interface: reading.device_interface ?? device?.device_interface ?? undefined,
    device_metadata: reading.device_metadata ?? undefined,
    resolved_via_chip_bib_reference: owner.resolved_via_chip_bib_reference,
    reference_chip_code: owner.reference_chip_code,
    latitude: reading.latitude ?? undefined,
    longitude: reading.longitude ?? undefined,
    source_token: reading.source_token,
  };
}

function choiceOf({ checkpoint_token, type }: NewReading, device: StoredDevice | undefined): Choice {
  if (checkpoint_token) return [checkpoint_token];
  if (type === PASSING_TYPE.FLOATING) return [];
  return device?.checkpoints?.length ? device.checkpoints : null;
}

/** What is closed to a reading that is stored now. */
function closedGates(
  draft: TimingDraft,
  device: StoredDevice | undefined,
  choice: Choice,
  race: StoredRace | undefined,
  timestamp: string,
): string[] | undefined {
  const { checkpoints } = draft.store;
  const closed = [...(choice?.length === 0 ? checkpoints.keys() : (choice ?? []))].filter((token) => {
    const checkpoint = checkpoints.get(token);
    return checkpoint !== undefined && isClosedTo(checkpoint, timestamp);
  });
  // The readings of a file were let through when the file was chosen.
  const isReader = device !== undefined && device.device_interface !== 'FILE';
  if (isReader && isClosedTo(device, timestamp)) closed.push(device.device_token);
  if (race && isClosedTo(race, timestamp)) closed.push(race.race_token);
  return closed.length > 0 ? closed : undefined;
}

interface Owner {
  participant: StoredParticipant | undefined;
  resolved_via_chip_bib_reference?: boolean;
  reference_chip_code?: string;
}

/** The fields in which a passing keeps its owner. */
export const ownership = (owner: Owner) => ({
  participant_token: owner.participant?.participant_token ?? null,
  resolved_via_chip_bib_reference: owner.resolved_via_chip_bib_reference,
  reference_chip_code: owner.reference_chip_code,
});

/**
 * Chips are used again in the next race. What was read before its start stays with the one who wore the chip then, or
 * he would lose his result.
 */
export function isOfEarlierRace(draft: TimingDraft, passing: StoredPassing, { participant }: Owner): boolean {
  if (!passing.participant_token || !participant || participant.race_token === passing.race_token)
    return false;
  const race = draft.race(participant.race_token);
  const start = race ? ownStart(race, participant) : null;
  return start === null || (wallClockMillis(passing.timestamp) ?? 0) < start;
}

/** Whose reading it is: by bib, by the chip-to-bib table, then by the participant's own chip. */
export function ownerOf(
  draft: TimingDraft,
  { bib, chip, epc }: Pick<StoredPassing, 'bib' | 'chip' | 'epc'>,
): Owner {
  const named = draft.participantByBib(bib);
  if (named) return { participant: named };
  const reference = draft.store.referenceOfChip(chip) ?? draft.store.referenceOfChip(epc);
  const participant = draft.participantByBib(reference?.bib);
  if (!participant) return { participant: draft.participantByChip(chip) ?? draft.participantByChip(epc) };
  return {
    participant,
    resolved_via_chip_bib_reference: true,
    reference_chip_code: chip ?? epc ?? undefined,
  };
}
