import type {
  ChipBibReferenceInput,
  ChipBibReferencePreview,
  ChipBibReferenceRowError,
} from '../../renderer/domain/generated/records';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { announceConfiguration } from '../messages/announcements';
import type { Publisher } from '../messages/publisher';
import { bibKey } from '../storage/bibs';
import type { EventStore } from '../storage/eventStore';
import type { EventRecords, StoredPassing } from '../storage/records';
import { newToken } from '../storage/timingDatabase';
import { wallClockNow } from '../storage/wallClockNow';
import { readingsBy } from '../timing/chipHistories';
import { wearerNow } from '../timing/readingOwner';
import type { Timing } from '../timing/timing';
import { TimingDraft } from '../timing/timingDraft';
import { newParticipant, withListedChip } from './participantRecord';

type Reference = EventRecords['chipReferences'];

const MAX_ROWS = 500_000;
const MAX_VALUE_LENGTH = 128;
/** Limits the response, because a wrong file has an error in every row. */
const MAX_MESSAGES = 100;

const ERRORS = {
  MISSING_CHIP: 'The bib "{{name}}" has no chip code.',
  MISSING_BIB: 'The chip "{{name}}" has no bib.',
  TOO_LONG: 'The value "{{name}}" is too long.',
  DUPLICATE_CHIP: 'The chip "{{name}}" has two bibs.',
  NOT_FOUND: 'The row is no longer in the table.',
  TOO_MANY_ROWS: 'The reference table has too many rows.',
};

const OPEN_RACE = 'The race "{{name}}" is still open. Close it before you use its chips again.';
const OTHER_BIBS =
  'The table assigns these chips to different bibs than you did: "{{name}}". Delete the rows that are wrong.';
const MAX_NAMED_CHIPS = 20;

interface ReferenceChange {
  operation: 'UPSERT' | 'REPLACE' | 'DELETE';
  references?: readonly ChipBibReferenceInput[];
  reference_ids?: readonly string[];
}

interface Plan {
  put: Reference[];
  remove: Reference[];
  errors: ChipBibReferenceRowError[];
  warnings: string[];
}

const withName = (text: string, name: string) => text.replace('{{name}}', () => name.slice(0, 40));

function rowError(code: keyof typeof ERRORS, name = '', row: ChipBibReferenceRowError = {}) {
  return { ...row, code, message: withName(ERRORS[code], name) };
}

/**
 * Changes an event's chip-to-bib table, and reassigns readings to the participants who have the chips in the new table.
 * Nothing is stored if the returned preview is not `valid`.
 */
export async function applyReferenceChange(
  backend: { publisher: Publisher; timing: Timing },
  store: EventStore,
  { operation, references = [], reference_ids = [] }: ReferenceChange,
) {
  const now = new Date().toISOString();
  const isDeletion = operation === 'DELETE';
  const plan = isDeletion
    ? planDeletion(store, reference_ids)
    : planRows(store, references, operation === 'REPLACE', now);
  const { put, remove, errors } = plan;
  const total_rows = isDeletion ? reference_ids.length : references.length;
  const valid_rows = total_rows - errors.length;

  const before = store.chipReferences.size;
  const count = before + put.filter(({ id }) => !store.chipReferences.has(id)).length - remove.length;
  if (count > MAX_ROWS) errors.push(rowError('TOO_MANY_ROWS'));
  const valid = errors.length === 0;
  const changed = valid ? [...put, ...remove] : [];
  const former = changed.flatMap(({ id }) => store.chipReferences.get(id) ?? []);
  const chips = new Set([...changed, ...former].map(({ chip_code }) => chipKey(chip_code)));
  const readings = readingsBy(store, chips);
  const draft = new TimingDraft(store);
  if (valid) draft.putReferences(put, remove);
  // A deletion checks the whole table, so that operators who delete wrong rows one by one see the remaining conflicts.
  const taken = isDeletion
    ? chipConflictWarnings(draft, store.chipReferences.values())
    : referenceWarnings(store, references);
  const warnings = valid ? [...taken, ...plan.warnings] : [];

  if (changed.length > 0) {
    const event = {
      chip_bib_reference_loaded: count > 0,
      chip_bib_reference_count: count,
      chip_bib_reference_updated_at: now,
    };
    const moving = backend.timing.saveSettings(draft, { event });
    announceConfiguration(backend, store, { fields: Object.keys(event) });
    await moving;
  }
  const ownerOf = ({ passing_token }: StoredPassing) => store.passings.get(passing_token)?.participant_token;
  const moved = readings.filter((reading) => ownerOf(reading) !== reading.participant_token);
  const preview: ChipBibReferencePreview = {
    valid,
    operation,
    total_rows,
    valid_rows,
    changed_rows_count: changed.length,
    reference_count_before: before,
    reference_count_after: store.chipReferences.size,
    affected_passings_count: readings.length,
    affected_chip_codes: [...chips],
    warnings: warnings.slice(0, MAX_MESSAGES),
    errors: errors.slice(0, MAX_MESSAGES),
  };
  return { preview, readings, moved };
}

/** Returns the warnings for rows that the operator is about to store. */
export function referenceWarnings(store: EventStore, rows: readonly ChipBibReferenceInput[]): string[] {
  // Most chips of a large table have no wearer and need no warning.
  const worn = rows.filter(({ chip_code }) => wearerNow(store, chip_code));
  const { put } = planRows(store, worn);
  const draft = new TimingDraft(store);
  draft.putReferences(put, []);
  // Includes rows that the table already contains, because uploading them again does not resolve their conflicts.
  const known = new Set(worn.flatMap(({ chip_code }) => draft.referenceOfChip(chip_code) ?? []));
  return [...chipConflictWarnings(draft, known), ...openRaceWarnings(store, put)];
}

/**
 * Warns if a chip gets a new wearer while the race of its current wearer is open, because the two could be confused.
 */
function openRaceWarnings(store: EventStore, references: readonly Reference[]): string[] {
  const names = references.flatMap(({ chip_code, bib }) => {
    const race = store.races.get(wearerNow(store, chip_code ?? '')?.race_token ?? '');
    const isRunning = race?.process_passings && race.start_timestamp;
    const isTaken = race?.race_token !== store.participantByBib(bib)?.race_token;
    return isRunning && isTaken ? (race.name ?? '') : [];
  });
  return [...new Set(names)].map((name) => withName(OPEN_RACE, name));
}

/**
 * Warns about chips that the operator gave to one participant and the table gives to another. `openRaceWarnings` covers
 * chips that move to another race after the start.
 */
function chipConflictWarnings(draft: TimingDraft, references: Iterable<Reference>): string[] {
  const { store } = draft;
  const now = wallClockNow();
  const chips = [...references].flatMap(({ chip_code, bib }) => {
    const owner = store.participantByChip(chip_code);
    const isByHand = owner?.chip_taken_from !== undefined;
    if (!isByHand || owner === wearerNow(draft, chip_code)) return [];
    const race = store.races.get(owner.race_token ?? '');
    const hasStarted = (race?.start_timestamp ?? now) < now;
    const isOfOther = race?.race_token !== store.participantByBib(bib)?.race_token;
    return hasStarted && isOfOther ? [] : `${chip_code} (${owner.bib} → ${bib})`;
  });
  const named = chips.length > MAX_NAMED_CHIPS ? [...chips.slice(0, MAX_NAMED_CHIPS), '…'] : chips;
  return chips.length > 0 ? [OTHER_BIBS.replace('{{name}}', () => named.join(', '))] : [];
}

/**
 * Returns the chips whose readings would not belong to the participants who have them in a list, because the table takes
 * precedence. For example, "E12 (5 → 9)" means that the list gives the chip to bib 5, and the table to bib 9.
 */
export function listedChipsOfOtherBibs(
  store: EventStore,
  listed: readonly ChipBibReferenceInput[],
): string[] {
  const listedBibs = new Set(listed.map(({ bib }) => bibKey(bib)));
  return listed.flatMap(({ chip_code, bib }) => {
    const other = store.referenceOfChip(chip_code)?.bib;
    if (!other || bibKey(other) === bibKey(bib)) return [];
    if (!listedBibs.has(bibKey(other)) && !store.participantByBib(other)) return [];
    const participant = store.participantByBib(bib) ?? newParticipant(store.token);
    const { chip_taken_from } = withListedChip(store, { ...participant, chip: chip_code });
    return chip_taken_from === other ? [] : `${chip_code} (${bib} → ${other})`;
  });
}

function planDeletion(store: EventStore, ids: readonly string[]): Plan {
  const plan: Plan = { put: [], remove: [], errors: [], warnings: [] };
  for (const [row_index, id] of [...new Set(ids)].entries()) {
    const stored = store.chipReferences.get(id);
    if (stored) plan.remove.push(stored);
    else plan.errors.push(rowError('NOT_FOUND', '', { row_index }));
  }
  return plan;
}

function planRows(
  store: EventStore,
  rows: readonly ChipBibReferenceInput[],
  replaces = false,
  now = new Date().toISOString(),
): Plan {
  const plan: Plan = { put: [], remove: [], errors: [], warnings: [] };
  const bibsByChip = new Map<string, string>();
  const keptIds = new Set<string>();

  for (const [row_index, row] of rows.entries()) {
    const chip_code = row.chip_code?.trim() ?? '';
    const bib = row.bib?.trim() ?? '';
    const chip = chipKey(chip_code);
    const holder = store.referenceOfChip(chip);
    const old = row.id ? store.chipReferences.get(row.id) : holder;
    const refuse = (code: keyof typeof ERRORS, name?: string) =>
      plan.errors.push(rowError(code, name, { row_index, chip_code, bib }));

    if (!chip) refuse('MISSING_CHIP', bib);
    else if (!bib) refuse('MISSING_BIB', chip_code);
    else if (chip.length > MAX_VALUE_LENGTH) refuse('TOO_LONG', chip_code);
    else if (bib.length > MAX_VALUE_LENGTH) refuse('TOO_LONG', bib);
    else if (row.id && !old) refuse('NOT_FOUND');
    else if (bibsByChip.get(chip) === bib) continue;
    else if (bibsByChip.has(chip) || (holder && holder !== old) || (old && keptIds.has(old.id))) {
      refuse('DUPLICATE_CHIP', chip_code);
    } else {
      bibsByChip.set(chip, bib);
      if (old) keptIds.add(old.id);
      if (old?.chip_code === chip_code && old.bib === bib) continue;
      if (old && old.bib !== bib && !row.id && !replaces) {
        plan.warnings.push(withName('The chip "{{name}}" had a different bib before.', chip_code));
      }
      const record = old ?? { id: newToken(), event_token: store.token, created_at: now };
      plan.put.push({ ...record, chip_code, chip_code_normalized: chip, bib, updated_at: now });
    }
  }
  if (replaces) plan.remove = [...store.chipReferences.values()].filter(({ id }) => !keptIds.has(id));
  return plan;
}
