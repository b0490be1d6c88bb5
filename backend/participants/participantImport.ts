import { applyNameCase, hasSameLetters } from '../../renderer/domain/formats/nameCase';
import type { NewParticipantInfoInput } from '../../renderer/domain/generated/records';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import {
  normalizeParticipantDataStyle,
  type CasingRule,
  type ParticipantDataStyle,
} from '../../renderer/domain/rules/participantDataStyle';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { getParticipantGroupIds } from '../../renderer/domain/rules/participantGroupRules';
import { mayBeSame } from '../../renderer/domain/rules/personNames';
import { eventSpelling } from '../storage/eventSpelling';
import type { StoredParticipant } from '../storage/records';
import { moveReadings } from '../timing/ownerChanges';
import { wearerNow } from '../timing/readingOwner';
import type { TimingDraft } from '../timing/timingDraft';
import {
  participantWithExactBib,
  newParticipant,
  STYLED_FIELDS,
  withListedChip,
  withSentFields,
} from './participantRecord';

interface RefusedRow {
  bib: string;
  chip: string | null;
  reason: 'TAKEN_CHIP' | 'UNKNOWN_RACE' | 'NO_BIB';
}

/** Bibs, grouped by what happened to their rows. */
export interface ImportResult {
  imported_new: string[];
  updated: string[];
  duplicated: string[];
  not_imported: RefusedRow[];
}

const isBlank = (value: unknown) => value == null || String(value).trim() === '';

/**
 * A row with a known bib updates that participant. Blank cells change nothing, because files rarely contain every
 * column.
 */
export function importParticipants(
  draft: TimingDraft,
  rows: readonly NewParticipantInfoInput[],
  raceToken: string | null,
): ImportResult {
  const result: ImportResult = { imported_new: [], updated: [], duplicated: [], not_imported: [] };
  const rowsByBib = new Map<string, NewParticipantInfoInput>();
  const refuse = (bib: string, { chip = null }: NewParticipantInfoInput, reason: RefusedRow['reason']) =>
    result.not_imported.push({ bib, chip, reason });
  for (const row of rows) {
    const bib = row.bib?.trim() ?? '';
    const isKnownRace = isBlank(row.race_token) || draft.race(row.race_token) !== undefined;
    if (rowsByBib.has(bib)) result.duplicated.push(bib);
    else if (!bib) refuse(bib, row, 'NO_BIB');
    else if (!isKnownRace) refuse(bib, row, 'UNKNOWN_RACE');
    else rowsByBib.set(bib, row);
  }

  // The list may give a new bib to a participant who has not run. Their chip then moves to the new bib.
  for (const row of rowsByBib.values()) {
    const old = row.name ? draft.participantByChip(row.chip) : undefined;
    if (!old || rowsByBib.has(old.bib ?? '') || !isSamePerson(old, row)) continue;
    if (!hasRun(draft, old)) draft.putParticipant({ ...old, chip: null });
  }
  const changed: StoredParticipant[] = [];
  const refused = bibsWithTakenChips(draft, rowsByBib);
  const inEventSpelling = eventSpelling(draft.store);
  const style = normalizeParticipantDataStyle(draft.store.event.participant_data_style);
  for (const [bib, row] of rowsByBib) {
    if (refused.has(bib)) {
      refuse(bib, row, 'TAKEN_CHIP');
      continue;
    }
    const known = participantWithExactBib(draft, bib);
    const sent = { ...inEventSpelling(row), ...(raceToken && { race_token: raceToken }) };
    const old = known ? participantWithBib(draft, known, sent) : newParticipant(draft.store.token);
    changed.push(merged(old, sent, style));
    (known ? result.updated : result.imported_new).push(bib);
  }
  for (const participant of changed) draft.putParticipant(withListedChip(draft.store, participant));
  moveReadings(draft);
  return result;
}

/**
 * Returns the bibs that would get another participant's chip. If that participant gets another chip in the same list,
 * the old chip is free.
 */
function bibsWithTakenChips(
  draft: TimingDraft,
  rowsByBib: ReadonlyMap<string, NewParticipantInfoInput>,
): Set<string> {
  const takers = new Map<string, string>();
  const losers: string[] = [];
  for (const [bib, row] of rowsByBib) {
    const chip = chipKey(row.chip);
    if (!chip) continue;
    const rival = takers.get(chip);
    const isOwn = draft.participantByChip(chip)?.bib === bib;
    if (rival === undefined || isOwn) takers.set(chip, bib);
    if (rival !== undefined) losers.push(isOwn ? rival : bib);
  }
  for (const [chip, bib] of takers) {
    const owner = (draft.participantByChip(chip) ?? wearerNow(draft, chip))?.bib ?? bib;
    const next = chipKey(rowsByBib.get(owner)?.chip);
    if (owner !== bib && (!next || next === chip)) losers.push(bib);
  }

  const refused = new Set<string>();
  for (const loser of losers) {
    // A refused participant keeps their chip, so the row that would take this chip is refused too.
    for (let bib: string | undefined = loser; bib !== undefined && !refused.has(bib);) {
      refused.add(bib);
      bib = takers.get(chipKey(participantWithExactBib(draft, bib)?.chip));
    }
  }
  return refused;
}

/**
 * An empty cell keeps the stored name. If the list has no column for last names, the first name may contain both names.
 */
const isSamePerson = (known: StoredParticipant, { name, lastname }: NewParticipantInfoInput) =>
  mayBeSame(known, { name: name || known.name, lastname: lastname ?? known.lastname });

/**
 * Ignores the passings of DNS participants: their chip may have been read while it was still in the box of unused chips.
 */
const hasRun = (draft: TimingDraft, { participant_token, status }: StoredParticipant) =>
  status !== PARTICIPANT_STATUS.DID_NOT_START && draft.passingsOf(participant_token).length > 0;

type Fields = readonly (keyof StoredParticipant)[];

/** These fields stay with a bib when another person gets it. */
const FIELDS_OF_BIB: Fields = [
  'participant_token',
  'bib',
  'chip',
  'given_up_chip',
  'chip_taken_from',
  'race_token',
];
/** These fields also stay with a bib that has a run, because its result depends on them. */
const FIELDS_OF_RUN: Fields = [
  'status',
  'participant_status',
  'status_reason',
  'participant_status_reason',
  'status_decided_at',
  'not_started_since',
  'penalty_or_reward_time_seconds',
  'penalty_or_reward_reason',
  'typed_penalties',
  'tt_initial_section_missing',
  'group_id',
  'group_ids',
];

/**
 * If the bib now belongs to another person, that person starts with an empty record, but keeps the bib's start time in
 * the same race.
 */
function participantWithBib(
  draft: TimingDraft,
  known: StoredParticipant,
  row: NewParticipantInfoInput,
): StoredParticipant {
  if (isSamePerson(known, row)) return known;
  const kept = [...FIELDS_OF_BIB];
  if (hasRun(draft, known)) kept.push(...FIELDS_OF_RUN);
  if (!row.race_token || row.race_token === known.race_token) kept.push('individual_start_time');
  const fields = Object.fromEntries(kept.map((field) => [field, known[field]]));
  return { ...newParticipant(draft.store.token), ...fields };
}

function merged(
  old: StoredParticipant,
  row: NewParticipantInfoInput,
  style: ParticipantDataStyle,
): StoredParticipant {
  const filled = Object.fromEntries(
    Object.entries(row).filter(([, value]) => !isBlank(value) && !(Array.isArray(value) && !value.length)),
  ) as NewParticipantInfoInput;
  // If the date and the year of birth disagree, the date wins. Otherwise each import would change the participant
  // again.
  if (filled.dob) delete filled.yob;
  Object.assign(filled, namesOf(old, filled.name, row.lastname, style));
  for (const field of STYLED_FIELDS) {
    const known = old[field];
    if (hasSameLetters(known, filled[field]) && isWrittenByHand(known, style[field])) delete filled[field];
  }
  // Keeps the stored spelling. For example, an exported list contains "sui" for the stored "SUI".
  if (hasSameLetters(old.country, filled.country)) delete filled.country;
  const custom_fields = row.custom_fields?.filter(({ value }) => !isBlank(value));
  const next = withSentFields(old, { ...filled, custom_fields });
  // A participant with only one group needs no `group_ids`.
  if (filled.group_id && !filled.group_ids && old.group_ids) {
    next.group_ids = withPrimaryGroup(old, filled.group_id);
  }
  return next;
}

const wordsOf = (text: string) => text.trim().split(/\s+/);

/**
 * Whether a value has capitals that the casing style would change, as in "McDonald". They were typed on purpose, so a
 * list does not overwrite them.
 */
const isWrittenByHand = (text: unknown, style: CasingRule) =>
  Boolean(text) && applyNameCase(text, style) !== text;

/**
 * Many lists contain the full name in one column and an empty last name. A first name with several new words is
 * therefore treated as the full name.
 */
function namesOf(
  { name, lastname }: StoredParticipant,
  sentName: string | null | undefined,
  sentLastname: string | null | undefined,
  style: ParticipantDataStyle,
): Pick<NewParticipantInfoInput, 'name' | 'lastname'> {
  if (!sentName || !lastname || sentLastname) return {};
  if (hasSameLetters(`${name ?? ''} ${lastname}`, sentName)) {
    // Keeps the stored first name, because the casing style has changed the capitals of the imported name.
    if (style.name !== 'NONE') return { name };
    const words = wordsOf(sentName);
    const first = words.length - wordsOf(lastname).length;
    return {
      name: words.slice(0, first).join(' '),
      lastname: applyNameCase(words.slice(first).join(' '), style.lastname),
    };
  }
  const isWholeName = sentLastname === '' && /\S\s+\S/.test(sentName) && !hasSameLetters(name, sentName);
  return isWholeName ? { lastname: null } : {};
}

function withPrimaryGroup(old: StoredParticipant, group: string): string[] {
  const others = getParticipantGroupIds(old).filter((label) => label !== old.group_id && label !== group);
  return [group, ...others];
}
