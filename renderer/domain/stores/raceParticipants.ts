import { wallClockMillis } from '../formats/wallClock';
import type { Participant, Passing } from '../generated/records';
import { differenceBetween } from '../results/listDifference';
import { isOutOfRaceStatus, projectParticipantsFromPassings, statusKeyOf } from '../results/resultRows';
import { ALL_PARTICIPANT_STATUSES, PARTICIPANT_STATUS } from '../rules/domainConstants';
import { isRacingOrFinished, type ParticipantStatus } from '../rules/statuses';
import { comparePassingTokens } from './passingTokens';

export type StatusCounts = Record<ParticipantStatus | 'OTHER' | 'total', number>;

type Merged = {
  passing: Passing | undefined;
  listed: Participant | undefined;
  participant: Participant;
  status: keyof StatusCounts;
};
type MergeResult = { participants: Participant[]; statusCounts: StatusCounts };

/**
 * The backend's list is updated from the race's passings, because new passings arrive before the next list.
 * Participants who have not changed keep their record, so that their results are not rebuilt.
 */
export class RaceParticipants {
  readonly #newest = new NewestPassings();
  readonly #merged = new Map<string, Merged>();
  #listed: readonly Participant[] = [];
  #listedByToken = new Map<string, Participant>();
  #lastPassings: readonly Passing[] = [];
  #lastResult: MergeResult = { participants: [], statusCounts: noCounts() };

  /**
   * Returns the same list if the inputs have not changed. Participants who have not started are counted, but not
   * listed.
   */
  merge(passings: readonly Passing[], listed: readonly Participant[]): MergeResult {
    if (this.#lastPassings === passings && this.#listed === listed) return this.#lastResult;
    if (this.#listed !== listed) this.#listedByToken = indexByToken(listed);
    this.#listed = listed;
    this.#lastPassings = passings;

    const participants: Participant[] = [];
    const statusCounts = noCounts();
    const take = ({ participant, status }: Merged) => {
      statusCounts[status] += 1;
      statusCounts.total += 1;
      if (status !== PARTICIPANT_STATUS.NOT_STARTED) participants.push(participant);
    };
    const newest = this.#newest.update(passings);
    for (const [token, passing] of newest) take(this.#merge(token, passing, this.#listedByToken.get(token)));
    for (const [token, record] of this.#listedByToken) {
      if (!newest.has(token)) take(this.#merge(token, undefined, record));
    }
    this.#lastResult = { participants, statusCounts };
    return this.#lastResult;
  }

  #merge(token: string, passing: Passing | undefined, listed: Participant | undefined): Merged {
    const known = this.#merged.get(token);
    if (known && known.passing === passing && known.listed === listed) return known;

    const [projected] = passing ? projectParticipantsFromPassings([passing]) : [];
    const participant = listed ? mergeParticipant(listed, projected) : projected!;
    const merged = { passing, listed, participant, status: countedStatus(participant) };
    this.#merged.set(token, merged);
    return merged;
  }
}

export function indexByToken(participants: readonly Participant[]): Map<string, Participant> {
  const index = new Map<string, Participant>();
  for (const participant of participants) {
    if (participant.participant_token) index.set(participant.participant_token, participant);
  }
  return index;
}

/** Each participant's latest passing, in the order in which the participants first appear in the list of passings. */
class NewestPassings {
  #passings: readonly Passing[] = [];
  #newest = new Map<string, Passing>();

  /** Processes only the start of the list, because new passings are added there. */
  update(passings: readonly Passing[]): ReadonlyMap<string, Passing> {
    const { removed, added, isAtStart } = differenceBetween(this.#passings, passings);
    const isStillRight = removed.every(
      (passing) => this.#newest.get(passing.participant_token ?? '') !== passing,
    );
    this.#newest =
      isAtStart && isStillRight ? newestOf([...added, ...this.#newest.values()]) : newestOf(passings);
    this.#passings = passings;
    return this.#newest;
  }
}

function newestOf(passings: readonly Passing[]): Map<string, Passing> {
  const newest = new Map<string, Passing>();
  for (const passing of passings) {
    const token = passing.participant_token;
    if (!token) continue;
    const known = newest.get(token);
    if (!known || isLater(passing, known)) newest.set(token, passing);
  }
  return newest;
}

function isLater(passing: Passing, other: Passing): boolean {
  const order =
    compareTimestamps(passing.timestamp ?? '', other.timestamp ?? '') ||
    comparePassingTokens(passing.passing_token ?? '', other.passing_token ?? '');
  return order > 0;
}

function compareTimestamps(first: string, second: string): number {
  if (first === second) return 0;
  // Timestamps in the same format can be compared as strings.
  if (first.length === second.length) return first < second ? -1 : 1;
  return (wallClockMillis(first) ?? 0) - (wallClockMillis(second) ?? 0);
}

/**
 * New passings arrive before the updated list, so they can change a status to racing or finished. They never change the
 * status of a participant whom the list shows as out of the race.
 */
function mergeParticipant(listed: Participant, projected: Participant | undefined): Participant {
  const listedStatus = listed.participant_status ?? listed.status;
  const passingStatus = projected && statusKeyOf(projected);
  const status =
    isRacingOrFinished(passingStatus) && !isOutOfRaceStatus(listedStatus) ? passingStatus : listedStatus;
  return { ...projected, ...listed, participant_status: status, status: status ?? listed.status };
}

function countedStatus(participant: Participant): keyof StatusCounts {
  const key = statusKeyOf(participant);
  return ALL_PARTICIPANT_STATUSES.find((status) => status === key) ?? 'OTHER';
}

function noCounts(): StatusCounts {
  const statuses = [...ALL_PARTICIPANT_STATUSES, 'OTHER', 'total'];
  return Object.fromEntries(statuses.map((status) => [status, 0])) as StatusCounts;
}
