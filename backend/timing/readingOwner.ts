import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { EventStore } from '../storage/eventStore';
import type { StoredParticipant, StoredPassing } from '../storage/records';
import { wasOpenAt } from '../storage/switches';
import type { FormerWearer } from '../storage/timingFacts';
import { EARLY_MS, waveStart } from './ownStart';
import type { TimingDraft } from './timingDraft';

/**
 * Returns whether a former wearer of a chip owns one of its readings. This depends on how they lost the chip. In the
 * examples, Ann starts at 10:00 with chip A. Ben starts at 12:00, except in the second example, where he starts at
 * 10:00, too.
 *
 * | case     | what happens to chip A                                | owners of its readings             |
 * | -------- | ----------------------------------------------------- | ---------------------------------- |
 * | passedOn | At 12:30 the chip-to-bib table gives it to Ben.       | 10:40 Ann, 12:05 Ben, 12:40 Ben    |
 * | swapped  | At 10:50 the operator swaps the times of Ann and Ben. | 10:05 Ben, 10:40 Ben, 10:55 Ann    |
 * | replaced | At 10:20 Ann gets a spare chip. At 11:30 Ben gets A.  | 10:10 Ann, 10:30 Ben, 12:40 Ben    |
 * | returned | The same, but at 11:00 Ann gives the spare chip back. | 10:10 Ann, 10:30 nobody, 12:40 Ben |
 * | mistaken | Ben has a chip, but also gets A from 12:30 to 12:45.  | 10:40 Ann, 12:05 Ann, 12:40 Ann    |
 *
 * Ben's readings from before his start do not count.
 */
function claimOf(use: FormerUse): Claim {
  const { kept_until, replaced_by, back_at } = use.record;
  if (replaced_by) return back_at ? returned(use, replaced_by, back_at) : replaced(use);
  return kept_until ? swapped(use) : passedOn(use);
}

interface FormerUse {
  draft: TimingDraft;
  timestamp: string;
  record: FormerWearer;
  wearer: Wearer;
  successors: readonly Wearer[];
}

type Claim =
  /** The reading belongs to the former wearer, or to somebody who wore the chip before them. */
  | 'KEPT'
  /** The reading belongs to the wearer who started last. */
  | 'OPEN'
  /** Only participants who got the chip after the former wearer can own the reading. */
  | 'GIVEN_UP'
  /** Nobody was wearing the chip. */
  | 'NOBODYS';

interface Wearer {
  /** Undefined if the participant was deleted. Their readings belong to nobody. */
  participant: StoredParticipant | undefined;
  /** When the participant got the chip. */
  since: string;
  /** Undefined for the current wearer. */
  record?: FormerWearer;
}

/**
 * Another participant got the chip. If the new wearer is in another race, the former wearer keeps the readings that had
 * already counted.
 */
function passedOn({ draft, timestamp, record, wearer, successors }: FormerUse): Claim {
  const { until, counted_until } = record;
  if (!counted_until) return 'OPEN';
  if (timestamp <= counted_until) return 'KEPT';
  // The next wearer is in the same race, but got the chip after the race was closed. They had therefore run the race
  // with another chip.
  const race = draft.race(wearer.participant?.race_token);
  const isOfRace = race && successors[0]?.participant?.race_token === race.race_token;
  return isOfRace && timestamp <= until && !wasOpenAt(race, until) ? 'KEPT' : 'OPEN';
}

/** Two participants swapped their times. Until the swap, each of them had therefore worn the other's chip. */
function swapped(use: FormerUse): Claim {
  return isKept(use) ? 'KEPT' : passedOn(use);
}

/**
 * The participant continued with another chip. Readings of the old chip are theirs until the change, or until somebody
 * started with the old chip in a later race.
 */
function replaced(use: FormerUse): Claim {
  const isTheirs = passedOn(use) === 'KEPT' || (isKept(use) && !isWornInLaterRace(use));
  // A deleted participant may have been added again, and may wear the chip now.
  if (isTheirs && use.wearer.participant) return 'KEPT';
  return use.timestamp > use.record.until ? 'GIVEN_UP' : 'OPEN';
}

/**
 * The participant got the chip back. Nobody wore it in between, unless the participant had been given the other chip by
 * mistake.
 */
function returned(use: FormerUse, otherChip: string, backAt: string): Claim {
  const { draft, timestamp, record } = use;
  const claim = replaced(use);
  if (claim !== 'GIVEN_UP' || timestamp > backAt || isWornInLaterRace(use)) return claim;
  const wearer = lastStarter(draft, wearersOf(draft, otherChip), timestamp);
  return wearer?.participant_token === record.participant_token ? 'NOBODYS' : claim;
}

/** Whether the reading stays with the former wearer, no matter who got the chip later. */
const isKept = ({ timestamp, record }: FormerUse) => timestamp <= (record.kept_until ?? '');

const isWornInLaterRace = ({ draft, timestamp, wearer, successors }: FormerUse) =>
  successors.some((other) => hasStartedLater(draft, other, wearer, timestamp));

export type Ownership = Pick<
  StoredPassing,
  'participant_token' | 'resolved_via_chip_bib_reference' | 'reference_chip_code'
>;

/**
 * A reading with a bib belongs to the participant with that bib. A reading with a chip belongs to the participant who
 * wore the chip at that time.
 */
export function ownerOf(
  draft: TimingDraft,
  { bib, chip, epc, timestamp }: Pick<StoredPassing, 'bib' | 'chip' | 'epc' | 'timestamp'>,
): Ownership {
  const person = draft.participantByBib(bib);
  const wearer = person ?? wearerAt(draft, chip, timestamp) ?? wearerAt(draft, epc, timestamp);
  const isByTable = !person && wearer && (draft.referenceOfChip(chip) ?? draft.referenceOfChip(epc));
  return {
    participant_token: wearer?.participant_token ?? null,
    resolved_via_chip_bib_reference: isByTable ? true : undefined,
    reference_chip_code: isByTable ? (chip ?? epc ?? undefined) : undefined,
  };
}

/** Whether anybody wears the chip, or has ever worn it. */
export const isWorn = (event: EventStore | TimingDraft, chip: string): boolean =>
  wearerNow(event, chip) !== undefined || event.formerWearersOf(chipKey(chip)).length > 0;

/**
 * Returns the participant to whom the chip-to-bib table assigns the chip. If there is none, returns the participant
 * whose own record contains the chip. A chip that the operator entered for a participant after the table was stored
 * takes precedence over the table.
 */
export function wearerNow(
  event: Pick<EventStore, 'participantByBib' | 'participantByChip' | 'referenceOfChip'>,
  chip: string | null | undefined,
): StoredParticipant | undefined {
  const owner = event.participantByChip(chip);
  const bib = event.referenceOfChip(chip)?.bib;
  if (!bib || owner?.chip_taken_from === bib) return owner;
  const bearer = event.participantByBib(bib);
  if (!bearer) return owner;
  return bearer.given_up_chip === chipKey(chip) ? undefined : bearer;
}

function wearerAt(
  draft: TimingDraft,
  chip: string | null | undefined,
  timestamp: string,
): StoredParticipant | undefined {
  if (!chip) return undefined;
  if (draft.formerWearersOf(chip).length === 0) return wearerNow(draft, chip);
  const wearers = withoutMistaken(draft, wearersOf(draft, chip), timestamp);
  let first = 0;
  for (const [index, wearer] of wearers.entries()) {
    const { record } = wearer;
    if (!record) break;
    const claim = claimOf({ draft, timestamp, record, wearer, successors: wearers.slice(index + 1) });
    if (claim === 'NOBODYS' || (claim === 'KEPT' && !wearer.participant)) return undefined;
    if (claim === 'KEPT') return lastStarter(draft, wearers.slice(first, index + 1), timestamp);
    if (claim === 'GIVEN_UP') first = index + 1;
  }
  return lastStarter(draft, wearers.slice(first), timestamp);
}

/** In the order in which they got the chip. */
function wearersOf(draft: TimingDraft, chip: string): Wearer[] {
  const wearers: Wearer[] = [];
  let since = '';
  for (const record of draft.formerWearersOf(chip)) {
    wearers.push({ participant: draft.participant(record.participant_token), since, record });
    since = record.back_at ?? record.until;
  }
  const participant = wearerNow(draft, chip);
  if (participant) wearers.push({ participant, since });
  // Participants of a closed race who only have the chip in a list may have worn it last year, but not in this race.
  const isListed = (index: number) => wearers[index - 1]?.record?.left_to_list;
  return wearers.filter((wearer, index) => !isListed(index) || !hadRun(draft, wearer));
}

/** Whether the chip's current wearer only has it in a list, and did not wear it in their race. */
export const isOnlyListed = (draft: TimingDraft, chip: string): boolean =>
  wearersOf(draft, chip).every(({ record }) => record);

/** Whether the participant's race had started and was already closed when they got the chip. */
function hadRun(draft: TimingDraft, { participant, since }: Wearer): boolean {
  const race = draft.race(participant?.race_token);
  return race !== undefined && hasStarted(draft, participant, since) && !wasOpenAt(race, since);
}

/** Ignores participants who had the chip by mistake if a later wearer had already started. */
function withoutMistaken(draft: TimingDraft, wearers: readonly Wearer[], timestamp: string): Wearer[] {
  return wearers.filter((wearer, index) => {
    const isRival = (next: Wearer) =>
      next.participant !== wearer.participant && hasStarted(draft, next.participant, timestamp);
    return !isMistaken(wearer) || !wearers.slice(index + 1).some(isRival);
  });
}

/**
 * Whether the participant had the chip by mistake and never wore it: they did not start, or they got another chip
 * instead. A spare chip does not count, because they had worn the old chip until they got it.
 */
const isMistaken = ({ participant, record }: Wearer): boolean =>
  isAbsent(participant) || Boolean(record?.replaced_by && !record.kept_until);

export const isAbsent = (participant: StoredParticipant | undefined): boolean =>
  participant?.status === PARTICIPANT_STATUS.DID_NOT_START;

/**
 * Returns the wearer who started last before the reading. If their race was already closed at the time of the reading,
 * returns the participant who had the chip then. The time at which a participant got the chip is not enough to decide
 * this: chips are given out long before a race, and tables are stored or corrected long after its start.
 */
function lastStarter(
  draft: TimingDraft,
  wearers: readonly Wearer[],
  timestamp: string,
): StoredParticipant | undefined {
  const starter = wearers.findLast(
    (wearer, index) =>
      hasStarted(draft, wearer.participant, timestamp) &&
      !gotItTooLate(draft, wearer, wearers.slice(0, index), timestamp),
  )?.participant;
  const holding = wearers.findLastIndex(({ since }) => since <= timestamp);
  const holder = wearers[holding]?.participant;
  if (!starter) return holder;
  // If a participant got the chip back, the first time that they had it counts.
  const first = wearers.findIndex(({ participant }) => participant === starter);
  const race = draft.race(starter.race_token);
  return holding <= first || (race && wasOpenAt(race, timestamp)) ? starter : holder;
}

/** Whether the participant's wave had started at this time, or started at most `EARLY_MS` later. */
export const hasStarted = (
  draft: TimingDraft,
  participant: StoredParticipant | undefined,
  timestamp: string,
): boolean => (wallClockMillis(timestamp) ?? NaN) >= (startOf(draft, participant) ?? Infinity) - EARLY_MS;

/** Whether the other participant has started with the chip in a race that began after the wearer's own race. */
const hasStartedLater = (draft: TimingDraft, other: Wearer, wearer: Wearer, timestamp: string): boolean =>
  other.participant?.race_token !== wearer.participant?.race_token &&
  (startOf(draft, other.participant) ?? Infinity) > (startOf(draft, wearer.participant) ?? -Infinity) &&
  hasStarted(draft, other.participant, timestamp);

/**
 * Whether the participant got the chip, or got it back, only after somebody else had worn it in a later race. The
 * participant then did not wear the chip in that later race.
 */
function gotItTooLate(
  draft: TimingDraft,
  wearer: Wearer,
  before: readonly Wearer[],
  timestamp: string,
): boolean {
  if (wearer.since <= timestamp) return false;
  const isBack = before.some(({ participant }) => participant === wearer.participant);
  return before.some((other) => {
    if (!hasStartedLater(draft, other, wearer, timestamp)) return false;
    const race = draft.race(other.participant?.race_token);
    return isBack || (race && !wasOpenAt(race, wearer.since));
  });
}

/** Wall-clock milliseconds. Null while the race has no start time. */
export function startOf(draft: TimingDraft, participant: StoredParticipant | undefined): number | null {
  const race = draft.race(participant?.race_token);
  return race && participant ? waveStart(race, participant, draft.groupOffsetOf(participant)) : null;
}
