import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { createTimeTrialClock } from '../../renderer/domain/rules/raceTimeCalculation';
import type { EventStore } from '../storage/eventStore';
import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import type { WinnerWord } from '../storage/timingFacts';
import {
  awaitsFlag,
  findCheckeredFlag,
  flagFoundAgain,
  isSameFlag,
  namedWinner,
  NO_FLAG,
  winnerDecision,
  type CheckeredFlag,
  type Rider,
} from './checkeredFlag';
import { isSetToNotStarted, isOfficialStatus, type Classification } from './classifyParticipant';
import { flagShownAt } from './lapsCourse';
import { flagOfNamed } from './namedWinner';

/** An event with the changes of a draft applied. */
export interface DraftedEvent {
  readonly store: EventStore;
  readonly races: ReadonlyMap<string, StoredRace>;
  readonly checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  /** Null for removed passings. */
  readonly changedPassings: ReadonlyMap<string, StoredPassing | null>;
  readonly changedParticipants: ReadonlyMap<string, StoredParticipant>;
  participant(token: string | null | undefined): StoredParticipant | undefined;
  participantsOf(raceToken: string): Iterable<StoredParticipant>;
  passingsOf(participantToken: string): StoredPassing[];
  classificationOf(participant: StoredParticipant, race: StoredRace): Classification;
}

export function riderOf(event: DraftedEvent, race: StoredRace, participant: StoredParticipant): Rider {
  const { participant_token } = participant;
  const status = event.participant(participant_token)?.status;
  const isOut = isOfficialStatus(status) && (race.flag_found_without?.includes(participant_token) ?? true);
  // Participants whose status was set to "not started" have no laps.
  const hasRidden = !isOut && status !== PARTICIPANT_STATUS.NOT_STARTED;
  return { participant, passings: hasRidden ? event.passingsOf(participant_token) : [] };
}

export function* ridersOf(event: DraftedEvent, race: StoredRace): Generator<Rider> {
  for (const participant of event.participantsOf(race.race_token)) yield riderOf(event, race, participant);
}

/** Returns the laps that a participant would have if the race were in this state. */
export function riderIn(event: DraftedEvent, race: StoredRace, participant: StoredParticipant): Rider {
  const { participant_token } = participant;
  const passings = new Map(event.passingsOf(participant_token).map((each) => [each.passing_token, each]));
  for (const each of event.classificationOf(participant, race).changed)
    passings.set(each.passing_token, each);
  return { participant, passings: [...passings.values()] };
}

/**
 * Returns races that may have to raise their flag although nobody has closed a new lap. There are two reasons:
 *
 * - The lap that ends the race was hidden by another lap. That other lap was invalidated, or its rider has left the
 *   race.
 * - A late reading shows that nobody had won yet when the operator cleared the winner.
 */
export function racesWithLostLaps(event: DraftedEvent): StoredRace[] {
  const awaiting = new Map([...event.races].filter(([, race]) => awaitsFlag(race)));
  if (awaiting.size === 0) return [];
  const clearings = new Map([...awaiting].map(([token, race]) => [token, winnerDecision(race)?.at]));
  const races = new Set<string | null | undefined>();
  for (const [token, passing] of event.changedPassings) {
    const stored = event.store.passings.get(token);
    const isKept = passing?.closes_lap && passing.race_token === stored?.race_token;
    if (stored?.closes_lap && !isKept) races.add(stored.race_token);
    const clearedAt = clearings.get(passing?.race_token ?? '') ?? '';
    if (passing?.closes_lap && passing.timestamp <= clearedAt) races.add(passing.race_token);
  }
  for (const { participant_token, race_token, status } of event.changedParticipants.values()) {
    const before = event.store.participants.get(participant_token)?.status;
    const isOut = isOfficialStatus(status) || status === PARTICIPANT_STATUS.NOT_STARTED;
    // If a participant returns to the race, their laps may show that nobody had won yet when the winner was cleared.
    if (status !== before && (isOut || isOfficialStatus(before))) races.add(race_token);
  }
  return [...races].flatMap((token) => awaiting.get(token ?? '') ?? []);
}

export function withRaisedFlag(
  event: DraftedEvent,
  race: StoredRace,
  riders: Rider[],
): StoredRace | undefined {
  const flag = findCheckeredFlag(race, riders, event.checkpoints, () => ridersOf(event, race));
  if (!flag) return undefined;
  const isOut = (participant: StoredParticipant) =>
    isOfficialStatus(participant.status) || isSetToNotStarted(participant);
  const out = [...event.participantsOf(race.race_token)].filter(isOut);
  const flag_found_without = race.flag_found_without ?? out.map(({ participant_token }) => participant_token);
  return { ...race, ...flag, flag_found_without };
}

/**
 * Returns races whose flag may be in the wrong place, because settings have changed, or because a lap that affects the
 * flag was added, removed or renumbered.
 */
export function racesWithDoubtfulFlag(event: DraftedEvent, changesRules: boolean): StoredRace[] {
  const hasChangedLaps = (race: StoredRace) => {
    const decision = namedWinner(race);
    const winners = decision ? [decision.participant_token, ...(decision.former_tokens ?? [])] : [];
    const timeEnd = decision && timeLimitEnd(race);
    const flagAt = race.checkered_at_ts!;
    // A flag at a crossing after the time limit already shows that the race continued until the limit. New readings
    // cannot change that.
    const isEndKnown = Boolean(timeEnd && flagAt > timeEnd) && flagAt !== decision?.at;
    // If a participant was read after the time limit, any of their laps may show that the race continued until the
    // limit.
    const mayShowEnd = (passing: StoredPassing) =>
      timeEnd !== null &&
      [passing, ...event.passingsOf(passing.participant_token ?? '')].some(
        ({ timestamp }) => timestamp > timeEnd,
      );
    const mayMoveFlag = (passing: StoredPassing | null | undefined, isNews: boolean) => {
      if (passing?.race_token !== race.race_token) return false;
      const { participant_token, timestamp, closes_lap } = passing;
      const isOfWinner = winners.includes(participant_token ?? '');
      const isBeforeFlag = Boolean(closes_lap) && timestamp <= flagAt;
      return isBeforeFlag || isOfWinner || (!(isNews && isEndKnown) && mayShowEnd(passing));
    };
    return [...event.changedPassings].some(
      ([token, passing]) => mayMoveFlag(passing, true) || mayMoveFlag(event.store.passings.get(token), false),
    );
  };
  const isFlagDue = (race: StoredRace) => flagShownAt(race) !== null || namedWinner(race) !== null;
  return [...event.races.values()].filter(
    (race) => isFlagDue(race) && (changesRules || hasChangedLaps(race)),
  );
}

function timeLimitEnd(race: StoredRace): string | null {
  const { duration_limit_ms } = race;
  const endsAt = duration_limit_ms ? createTimeTrialClock({ race }).momentOf(duration_limit_ms) : null;
  return endsAt === null ? null : formatWallClock(endsAt);
}

/** Returns undefined if the flag is already in the right place. */
export function withReviewedFlag(event: DraftedEvent, race: StoredRace): StoredRace | undefined {
  const decision = namedWinner(race);
  const flag = decision
    ? flagOfNamedWinner(event, race, decision)
    : flagFoundAgain(race, [...ridersOf(event, race)], event.checkpoints);
  if (flag === undefined || (flag && isSameFlag(race, flag))) return undefined;
  const { flag_found_without } = race;
  return { ...race, ...NO_FLAG, ...flag, flag_found_without, flag_moved_from: firstShown(race, flag) };
}

/**
 * Returns when riders first saw the flag. Returns null if the race continued until its time limit but the flag was
 * first set to an earlier time, because riders cannot have seen it then.
 */
function firstShown(race: StoredRace, flag: CheckeredFlag | null): string | null {
  const first = race.flag_moved_from ?? race.checkered_at_ts ?? null;
  const timeEnd = timeLimitEnd(race);
  const isTooEarly = timeEnd && first && first < timeEnd && flag && flag.checkered_at_ts >= timeEnd;
  return isTooEarly ? null : first;
}

/**
 * Returns the flag of the winner whom the operator has named. Laps are counted as if there were no flag yet, because a
 * flag that is too early would hide the laps after it.
 */
function flagOfNamedWinner(
  event: DraftedEvent,
  race: StoredRace,
  decision: WinnerWord,
): CheckeredFlag | undefined {
  const winner = event.participant(decision.participant_token);
  if (winner?.race_token !== race.race_token) return undefined;
  const known = new Map<string, Rider>();
  const unflagged = (participant: StoredParticipant) => {
    const { participant_token } = participant;
    const rider = known.get(participant_token) ?? riderIn(event, { ...race, ...NO_FLAG }, participant);
    known.set(participant_token, rider);
    return rider;
  };
  const formers = (decision.former_tokens ?? []).flatMap((token) => event.participant(token) ?? []);
  const hasRidden = (former: StoredParticipant) =>
    former.race_token === race.race_token && !isSetToNotStarted(former);
  return flagOfNamed(decision, {
    race,
    checkpoints: event.checkpoints,
    winner: unflagged(winner),
    formerWinners: formers.filter(hasRidden).map(unflagged),
    *candidatesFor(laps) {
      for (const participant of event.participantsOf(race.race_token)) {
        const stored = event.store.passingsOf(participant.participant_token).size;
        // Laps of participants who were taken out of the race also count here.
        if (stored + event.changedPassings.size >= laps)
          yield riderOf(event, { ...race, flag_found_without: [] }, participant);
      }
    },
    *readSince(moment) {
      for (const participant of event.participantsOf(race.race_token)) {
        const passings = event.passingsOf(participant.participant_token);
        const wasRead = passings.some(({ timestamp }) => timestamp > moment);
        if (wasRead) yield unflagged(participant);
      }
    },
  });
}
