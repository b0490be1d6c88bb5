import { isValidPassingStatus } from '../../../renderer/domain/rules/statuses';
import { PUBLICATION_KINDS, type PublicationKind } from '../../../renderer/domain/contracts/publicLists';
import { raceTokensOf } from '../../../renderer/domain/rules/teamCup';
import { PUBLIC_FIELDS } from '../../readmodels/publicLists';
import type { EventStore, FormerRecords } from '../../storage/eventStore';
import type { EventChanges, RecordKind, StoredParticipant } from '../../storage/records';

interface StaleLists {
  kinds: readonly PublicationKind[];
  races: (string | null | undefined)[];
  reason: 'settings' | 'races' | 'participants' | 'passings';
  count: number;
}

const TIMED = ['progress', 'results'] as const;
/** Settings that change without any effect on the lists. */
const PRIVATE_SETTINGS = ['admin_metadata', 'publication_auto_update'];
const SHAPING_ALL_RACES: RecordKind[] = ['checkpoints', 'segments', 'groups', 'ageGroups'];

/**
 * Returns the public lists that are out of date after a stored change. This runs for every reading, so it must be fast.
 */
export function staleLists(
  store: EventStore,
  { event = {}, put = {}, remove = {}, mayWait }: EventChanges,
  former: FormerRecords,
): StaleLists[] {
  const stale: StaleLists[] = [];
  const add = (
    kinds: StaleLists['kinds'],
    reason: StaleLists['reason'],
    count: number,
    races?: StaleLists['races'],
  ) => {
    if (count > 0) stale.push({ kinds, reason, count, races: races ?? [...store.races.keys()] });
  };
  const countOf = (kind: RecordKind) => (put[kind]?.length ?? 0) + (remove[kind]?.length ?? 0);
  const raceOf = (record: { race_token?: string | null } | undefined) => record?.race_token;
  const formerOf = (participant: StoredParticipant) => former.participants.get(participant.participant_token);
  const racesOf = (people: readonly StoredParticipant[]) => [...people, ...people.map(formerOf)].map(raceOf);

  const isPublic = (name: string) => !PRIVATE_SETTINGS.includes(name);
  add(PUBLICATION_KINDS, 'settings', Object.keys(event).some(isPublic) ? 1 : 0);
  for (const kind of SHAPING_ALL_RACES) add(TIMED, 'settings', countOf(kind));
  add(TIMED, 'races', countOf('races'), [...(put.races ?? []).map(raceOf), ...(remove.races ?? [])]);
  // Team cups are published with the results of their races.
  add(
    ['results'],
    'settings',
    countOf('teamCups'),
    remove.teamCups ? undefined : put.teamCups?.flatMap(raceTokensOf),
  );

  const { participants = [] } = put;
  const relisted = participants.filter((participant) => hasPublicChange(participant, formerOf(participant)));
  add(TIMED, 'participants', participants.length, racesOf(participants));
  add(['participants'], 'participants', relisted.length, racesOf(relisted));
  const deleted = (remove.participants ?? []).map((token) => raceOf(former.participants.get(token)));
  add(PUBLICATION_KINDS, 'participants', deleted.length, deleted);

  // Chips that lie beside a mat create invalid passings all day, which do not change any list.
  const passings = (put.passings ?? []).filter(({ status }) => !mayWait || isValidPassingStatus(status));
  add(TIMED, 'passings', passings.length, passings.map(raceOf));
  add(TIMED, 'passings', former.deletedPassings.length, former.deletedPassings.map(raceOf));
  return stale;
}

function hasPublicChange(participant: StoredParticipant, former: StoredParticipant | undefined): boolean {
  if (!former || former.race_token !== participant.race_token) return true;
  return PUBLIC_FIELDS.some((field) => former[field] !== participant[field]);
}
