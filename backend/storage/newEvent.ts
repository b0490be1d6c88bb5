import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { ARCHIVED_KINDS, type ArchivedEvent, type Passings } from './eventArchive';
import { keyOf, type RecordKind, type StoredEvent, type StoredParticipant } from './records';
import { newToken } from './timingDatabase';

/** These keys come from people, chips or the cloud. All other records get new tokens. */
const KEPT_KEYS: RecordKind[] = ['groups', 'ageGroups', 'pexlaActions', 'chipHistories'];

/** The settings that the new event does not take from the archive. */
export type OwnSettings = Pick<StoredEvent, 'company_api_token' | 'status'> & { event_token?: string };

/** The new event has its own tokens, so that it can exist next to the original. */
export function asNewEvent(
  { event, lists, passings }: ArchivedEvent,
  own: OwnSettings,
  firstPassingToken: number,
) {
  const tokens = new Map([[event.event_token, own.event_token ?? newToken()]]);
  for (const kind of ARCHIVED_KINDS) {
    if (KEPT_KEYS.includes(kind)) continue;
    for (const record of lists[kind] ?? []) tokens.set(keyOf(kind, record), newToken());
  }
  passings.tokens.forEach((token, index) => tokens.set(token, String(firstPassingToken + index)));

  const put = Object.fromEntries(
    [...ARCHIVED_KINDS, 'devices' as const].map((kind) => [kind, withTokens(lists[kind] ?? [], tokens)]),
  ) as Required<ArchivedEvent['lists']>;
  const newest = tokens.get(passings.tokens.at(-1) ?? '');
  const participants = put.participants.map((participant) => withMark(participant, newest));
  return {
    event: { ...withTokens(event, tokens), ...own },
    put: { ...put, participants },
    async *passings(): AsyncGenerator<Passings> {
      for await (const piece of passings.inPieces()) yield withTokens(piece, tokens);
    },
  };
}

/** The passing in `not_started_since` may have been deleted. In that case, the newest passing replaces it. */
function withMark(participant: StoredParticipant, newest: string | undefined): StoredParticipant {
  const { not_started_since, status } = participant;
  if (!not_started_since) return participant;
  const isHeldBack = status === PARTICIPANT_STATUS.NOT_STARTED;
  return { ...participant, not_started_since: isHeldBack ? newest : undefined };
}

/** Fields that contain tokens of other records, although their names do not say so. */
const POINTERS = [
  'id',
  'race_id',
  'races',
  'checkpoints',
  'checkpoint_from',
  'checkpoint_to',
  'checkpoint_choice',
  'closed_gates',
  'copy_of',
  'counted_as',
  'crossing_refused_at',
  'checkered_by',
  'flag_found_without',
  'not_started_since',
];

/** `source_token` comes from another service and must stay as it is. */
const holdsTokens = (field: string) =>
  POINTERS.includes(field) || (/tokens?$/i.test(field) && field !== 'source_token');

/**
 * Replaces old tokens only in fields that contain tokens. In other fields, a value such as a chip can equal a token by
 * chance.
 */
function withTokens<Value>(value: Value, tokens: ReadonlyMap<string, string>, field = ''): Value {
  if (typeof value === 'string') return holdsTokens(field) ? ((tokens.get(value) ?? value) as Value) : value;
  if (Array.isArray(value)) return value.map((item: unknown) => withTokens(item, tokens, field)) as Value;
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, part]) => [name, withTokens(part, tokens, name)]),
  ) as Value;
}
