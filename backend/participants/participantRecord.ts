import { applyNameCase } from '../../renderer/domain/formats/nameCase';
import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type {
  CustomFieldValue,
  NewParticipantInfoInput,
  ParticipantDataStyle,
} from '../../renderer/domain/generated/records';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { parseGroupIds } from '../../renderer/domain/rules/participantGroupRules';
import { Refusal } from '../refusals';
import { bibKey } from '../storage/bibs';
import type { EventStore } from '../storage/eventStore';
import { MAX_HISTORY } from '../storage/ranges';
import { withFields } from '../storage/recordChanges';
import type { StoredParticipant } from '../storage/records';
import { newToken } from '../storage/timingDatabase';
import { wallClockNow } from '../storage/wallClockNow';
import { wearerNow } from '../timing/readingOwner';
import type { TimingDraft } from '../timing/timingDraft';
import { yieldToReadings } from '../yieldToReadings';

export function newParticipant(event_token: string): StoredParticipant {
  return {
    event_token,
    participant_token: newToken(),
    status: PARTICIPANT_STATUS.NOT_STARTED,
    participant_status: PARTICIPANT_STATUS.NOT_STARTED,
  };
}

/**
 * Removes blanks around bibs and chips, because both are looked up exactly as written. Fields that were not sent stay
 * as they are.
 */
export function withSentFields(old: StoredParticipant, sent: NewParticipantInfoInput): StoredParticipant {
  const next = withOneYearOfBirth(old, withFields(old, sent));
  return {
    ...next,
    bib: next.bib?.trim() || null,
    chip: next.chip?.trim() || null,
    yob: next.yob || null,
    race_id: next.race_token,
    custom_fields: sent.custom_fields
      ? withValues(old.custom_fields ?? [], sent.custom_fields)
      : next.custom_fields,
  };
}

/** If the date and the year of birth disagree, the field that was just changed wins. */
function withOneYearOfBirth(old: StoredParticipant, next: StoredParticipant): StoredParticipant {
  const { dob, yob } = next;
  const isYearCorrected = dob && dob === old.dob && yob && yob !== old.yob;
  return withYearOfBirth(isYearCorrected ? { ...next, dob: movedToYear(dob, yob) } : next);
}

/** If the year has no leap day, 29 February becomes 28 February. */
function movedToYear(day: string, year: number): string {
  const moved = day.replace(/^\d{4}/, String(year).padStart(4, '0'));
  return wallClockMillis(moved) === null ? moved.replace('-02-29', '-02-28') : moved;
}

export function withYearOfBirth(participant: StoredParticipant): StoredParticipant {
  const year = wallClockMillis(participant.dob) === null ? null : Number(participant.dob?.slice(0, 4));
  return !year || participant.yob === year ? participant : { ...participant, yob: year };
}

function withValues(old: readonly CustomFieldValue[], sent: readonly CustomFieldValue[]): CustomFieldValue[] {
  const values = new Map([...old, ...sent].map((field) => [field.field_name, field]));
  return [...values.values()];
}

/** Records when the operator changed the status or the penalty, because a judge's earlier report may arrive later. */
export function asDecidedNow(old: StoredParticipant, next: StoredParticipant): StoredParticipant {
  const at = wallClockNow();
  const seconds = (next.penalty_or_reward_time_seconds ?? 0) - (old.penalty_or_reward_time_seconds ?? 0);
  const typed_penalties = [...(old.typed_penalties ?? []), { seconds, at }].slice(-MAX_HISTORY);
  return {
    ...next,
    ...(next.status !== old.status && { status_decided_at: at }),
    ...(seconds !== 0 && { typed_penalties }),
  };
}

/** The number of participants per step. */
const STEP = 500;

/**
 * Changes fields that timing does not depend on, in steps, so that readings can be stored in between. Returns the
 * number of changed participants.
 */
export async function changeParticipants(
  store: EventStore,
  tokens: readonly string[],
  change: (participant: StoredParticipant) => StoredParticipant,
): Promise<number> {
  let count = 0;
  for (let from = 0; from < tokens.length; from += STEP) {
    const present = tokens.slice(from, from + STEP).flatMap((token) => store.participants.get(token) ?? []);
    const participants = present.map(change).filter((next, index) => next !== present[index]);
    if (participants.length > 0) store.save({ put: { participants } });
    count += participants.length;
    await yieldToReadings();
  }
  return count;
}

/** Keeps other changes that were made to these participants in the meantime. */
export async function saveAgeGroups(store: EventStore, changed: readonly StoredParticipant[]): Promise<void> {
  const found = new Map(changed.map((participant) => [participant.participant_token, participant]));
  await changeParticipants(store, [...found.keys()], (participant) => {
    const { age_group } = found.get(participant.participant_token)!;
    return withYearOfBirth({ ...participant, age_group });
  });
}

export const STYLED_FIELDS = ['name', 'lastname', 'city', 'team', 'club'] as const;

export function inStyle<Styled extends NewParticipantInfoInput>(
  participant: Styled,
  style: ParticipantDataStyle | null | undefined,
): Styled {
  const styled = { ...participant };
  for (const field of STYLED_FIELDS) {
    if (styled[field]) styled[field] = applyNameCase(styled[field], style?.[field] ?? undefined);
  }
  return styled;
}

export const hasSameTexts = (a: StoredParticipant, b: StoredParticipant): boolean =>
  STYLED_FIELDS.every((field) => a[field] === b[field]);

/**
 * Applies a chip that the operator entered. It replaces the participant's chip from the reference table, until the
 * operator enters the table's chip again. If the table has several chips for the bib, as for a relay, they all stay in
 * use. Refuses a chip that the table assigns to another bib.
 */
export function withOwnChip(store: EventStore, next: StoredParticipant): StoredParticipant {
  const old = store.participants.get(next.participant_token);
  if (chipKey(next.chip) === chipKey(old?.chip)) return next;
  const chip_taken_from = store.referenceOfChip(next.chip)?.bib ?? null;
  const wearer = wearerNow(store, next.chip);
  if (wearer && wearer !== old) {
    throw new Refusal(
      'In the reference table this chip belongs to bib "{{name}}". Before the start, give that bib another chip first. After the finish, use Time swap.',
      wearer.bib,
    );
  }
  const [row, another] = [...store.chipReferences.values()].filter(
    ({ bib }) => bibKey(bib) === bibKey(next.bib),
  );
  // A new participant keeps the chip that the table has for their bib, in addition to the entered chip.
  const isReplaced = old && next.chip && row && !another;
  return { ...next, chip_taken_from, given_up_chip: isReplaced ? chipKey(row.chip_code) : undefined };
}

/**
 * Applies a chip from an imported list. The reference table takes precedence, unless the operator has replaced this
 * chip for the participant who has it in the table.
 */
export function withListedChip(store: EventStore, next: StoredParticipant): StoredParticipant {
  const chip = chipKey(next.chip);
  if (chip === chipKey(store.participants.get(next.participant_token)?.chip)) return next;
  const bib = store.referenceOfChip(chip)?.bib;
  const isGivenUp = chip && store.participantByBib(bib)?.given_up_chip === chip;
  return { ...next, chip_taken_from: isGivenUp ? bib : undefined };
}

/** A list may contain both "A12" and "a12". */
export function participantWithExactBib(
  draft: TimingDraft,
  bib: string | null | undefined,
): StoredParticipant | undefined {
  const participant = draft.participantByBib(bib);
  return participant?.bib === bib ? participant : undefined;
}

/** Refuses a bib or chip that is in use, an unknown race, and groups that do not include the timing group. */
export function checkParticipant(draft: TimingDraft, participant: StoredParticipant): void {
  const { participant_token, race_token, group_id } = participant;
  if (!participant.bib) throw new Refusal('A bib number for the participant is required');
  const isOther = (other: StoredParticipant | undefined) =>
    other !== undefined && other.participant_token !== participant_token;
  if (isOther(participantWithExactBib(draft, participant.bib))) throw new Refusal('DuplicateBib');
  if (isOther(draft.participantByChip(participant.chip))) throw new Refusal('DuplicateChip');
  if (race_token && !draft.race(race_token)) throw new Refusal('RaceNotFound');

  const groups = parseGroupIds(participant.group_ids);
  if (groups.length > 0 && !group_id) throw new Refusal('PrimaryGroupRequired');
  if (groups.length > 0 && !groups.includes(group_id?.trim() ?? '')) {
    throw new Refusal('PrimaryGroupMustBeMember');
  }
}
