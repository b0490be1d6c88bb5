import { isValidPassingStatus } from '../../../renderer/domain/rules/statuses';
import { PUBLICATION_KINDS, type PublicationKind } from '../../../renderer/domain/contracts/publicLists';
import { raceTokensOf } from '../../../renderer/domain/rules/teamCup';
import { PUBLIC_FIELDS } from '../../readmodels/publicLists';
import type { EventStore } from '../../storage/eventStore';
import type { EventChanges, RecordKind, StoredParticipant } from '../../storage/records';

interface StaleLists {
  kinds: readonly PublicationKind[];
  races: (string | null | undefined)[];
  reason: 'settings' | 'races' | 'participants' | 'passings';
  count: number;
}

const TIMED = ['progress', 'results'] as const;
const SHAPING_ALL_RACES: RecordKind[] = ['checkpoints', 'segments', 'groups', 'ageGroups'];

/**
 * Returns the public lists that are out of date after a stored change. This runs for every reading, so it must be fast.
 */
export function staleLists(
  store: EventStore,
  { event = {}, put = {}, remove = {}, mayWait }: EventChanges,
  formerParticipants: ReadonlyMap<string, StoredParticipant>,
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
  const formerOf = (participant: StoredParticipant) => formerParticipants.get(participant.participant_token);
  const racesOf = (people: readonly StoredParticipant[]) => [...people, ...people.map(formerOf)].map(raceOf);

  // `admin_metadata` changes whenever the event is opened.
  add(PUBLICATION_KINDS, 'settings', Object.keys(event).some((name) => name !== 'admin_metadata') ? 1 : 0);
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
  add(PUBLICATION_KINDS, 'participants', remove.participants?.length ?? 0);

  // Chips that lie beside a mat create invalid passings all day, which do not change any list.
  const passings = (put.passings ?? []).filter(({ status }) => !mayWait || isValidPassingStatus(status));
  add(TIMED, 'passings', passings.length, passings.map(raceOf));
  add(TIMED, 'passings', remove.passings?.length ?? 0);
  return stale;
}

function hasPublicChange(participant: StoredParticipant, former: StoredParticipant | undefined): boolean {
  if (!former || former.race_token !== participant.race_token) return true;
  return PUBLIC_FIELDS.some((field) => former[field] !== participant[field]);
}
