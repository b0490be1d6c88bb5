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
  wordOn,
  type CheckeredFlag,
  type Lapper,
} from './checkeredFlag';
import { isHeldBack, isOfficialStatus, type Classification } from './classifyParticipant';
import { flagShownAt } from './lapsCourse';
import { flagOfNamed } from './namedWinner';

/** An event as a draft changes it. */
export interface DraftedEvent {
  /** As it was before. */
  readonly store: EventStore;
  readonly races: ReadonlyMap<string, StoredRace>;
  readonly checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  /** Null where one is removed. */
  readonly changedPassings: ReadonlyMap<string, StoredPassing | null>;
  readonly changedParticipants: ReadonlyMap<string, StoredParticipant>;
  participant(token: string | null | undefined): StoredParticipant | undefined;
  participantsOf(raceToken: string): Iterable<StoredParticipant>;
  passingsOf(participantToken: string): StoredPassing[];
  decideAbout(participant: StoredParticipant, race: StoredRace): Classification;
}

export function lapperOf(event: DraftedEvent, race: StoredRace, participant: StoredParticipant): Lapper {
  const { participant_token } = participant;
  const status = event.participant(participant_token)?.status;
  const isOut = isOfficialStatus(status) && (race.flag_found_without?.includes(participant_token) ?? true);
  // Whoever was set to not started has ridden none of his laps.
  const hasRidden = !isOut && status !== PARTICIPANT_STATUS.NOT_STARTED;
  return { participant, passings: hasRidden ? event.passingsOf(participant_token) : [] };
}

export function* lappersOf(event: DraftedEvent, race: StoredRace): Generator<Lapper> {
  for (const participant of event.participantsOf(race.race_token)) yield lapperOf(event, race, participant);
}

/** The laps that a participant would have if the race stood so. */
export function lapperIn(event: DraftedEvent, race: StoredRace, participant: StoredParticipant): Lapper {
  const { participant_token } = participant;
  const passings = new Map(event.passingsOf(participant_token).map((each) => [each.passing_token, each]));
  for (const each of event.decideAbout(participant, race).changed) passings.set(each.passing_token, each);
  return { participant, passings: [...passings.values()] };
}

/**
 * A lap that was taken back, or whose runner left the race, may have hidden the one that ends it. When the winner was
 * cleared, so may one that comes later: it may tell that nobody had won by then.
 */
export function racesWithLostLaps(event: DraftedEvent): StoredRace[] {
  const awaiting = new Map([...event.races].filter(([, race]) => awaitsFlag(race)));
  if (awaiting.size === 0) return [];
  const clearings = new Map([...awaiting].map(([token, race]) => [token, wordOn(race)?.at]));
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
    // The laps of somebody who comes back may tell that nobody had won when the winner was cleared.
    if (status !== before && (isOut || isOfficialStatus(before))) races.add(race_token);
  }
  return [...races].flatMap((token) => awaiting.get(token ?? '') ?? []);
}

/** The race with the flag that one of these raises; undefined when none does. */
export function withRaisedFlag(
  event: DraftedEvent,
  race: StoredRace,
  lappers: Lapper[],
): StoredRace | undefined {
  const flag = findCheckeredFlag(race, lappers, event.checkpoints, () => lappersOf(event, race));
  if (!flag) return undefined;
  const isOut = (participant: StoredParticipant) =>
    isOfficialStatus(participant.status) || isHeldBack(participant);
  const out = [...event.participantsOf(race.race_token)].filter(isOut);
  const flag_found_without = race.flag_found_without ?? out.map(({ participant_token }) => participant_token);
  return { ...race, ...flag, flag_found_without };
}

/** Races whose flag may stand wrong: a lap that decides on it was added, lost or numbered anew, or the rules have changed. */
export function racesWithDoubtfulFlag(event: DraftedEvent, changesRules: boolean): StoredRace[] {
  const hasChangedLaps = (race: StoredRace) => {
    const word = namedWinner(race);
    const winners = word ? [word.participant_token, ...(word.former_tokens ?? [])] : [];
    const timeEnd = word && endOfTime(race);
    const flagAt = race.checkered_at_ts!;
    // Where the flag stands at a crossing behind the end of the time, further readings tell nothing new.
    const isEndKnown = Boolean(timeEnd && flagAt > timeEnd) && flagAt !== word?.at;
    // Whoever is read later may tell that the race ran on until then, and so may what he had ridden before.
    const tellsOfEnd = (passing: StoredPassing) =>
      timeEnd !== null &&
      [passing, ...event.passingsOf(passing.participant_token ?? '')].some(
        ({ timestamp }) => timestamp > timeEnd,
      );
    const mayMoveFlag = (passing: StoredPassing | null | undefined, isNews: boolean) => {
      if (passing?.race_token !== race.race_token) return false;
      const { participant_token, timestamp, closes_lap } = passing;
      const isOfWinner = winners.includes(participant_token ?? '');
      const isBeforeFlag = Boolean(closes_lap) && timestamp <= flagAt;
      return isBeforeFlag || isOfWinner || (!(isNews && isEndKnown) && tellsOfEnd(passing));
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

/** When the time of a race is over that has one. */
function endOfTime(race: StoredRace): string | null {
  const { duration_limit_ms } = race;
  const endsAt = duration_limit_ms ? createTimeTrialClock({ race }).momentOf(duration_limit_ms) : null;
  return endsAt === null ? null : formatWallClock(endsAt);
}

/** The race with its flag where it belongs; undefined when it stands there. */
export function withReviewedFlag(event: DraftedEvent, race: StoredRace): StoredRace | undefined {
  const word = namedWinner(race);
  const flag = word
    ? flagByWord(event, race, word)
    : flagFoundAgain(race, [...lappersOf(event, race)], event.checkpoints);
  if (flag === undefined || (flag && isSameFlag(race, flag))) return undefined;
  const { flag_found_without } = race;
  return { ...race, ...NO_FLAG, ...flag, flag_found_without, flag_moved_from: firstShown(race, flag) };
}

/** Where riders first saw the flag: not before the time was over, if the race ran on until then. */
function firstShown(race: StoredRace, flag: CheckeredFlag | null): string | null {
  const first = race.flag_moved_from ?? race.checkered_at_ts ?? null;
  const timeEnd = endOfTime(race);
  const isTooEarly = timeEnd && first && first < timeEnd && flag && flag.checkered_at_ts >= timeEnd;
  return isTooEarly ? null : first;
}

/** Looked for as if there were none yet: behind one that stands too early no lap counts. */
function flagByWord(event: DraftedEvent, race: StoredRace, word: WinnerWord): CheckeredFlag | undefined {
  const winner = event.participant(word.participant_token);
  if (winner?.race_token !== race.race_token) return undefined;
  const known = new Map<string, Lapper>();
  const unflagged = (participant: StoredParticipant) => {
    const { participant_token } = participant;
    const lapper = known.get(participant_token) ?? lapperIn(event, { ...race, ...NO_FLAG }, participant);
    known.set(participant_token, lapper);
    return lapper;
  };
  const formers = (word.former_tokens ?? []).flatMap((token) => event.participant(token) ?? []);
  const hasRidden = (former: StoredParticipant) =>
    former.race_token === race.race_token && !isHeldBack(former);
  return flagOfNamed(word, {
    race,
    checkpoints: event.checkpoints,
    winner: unflagged(winner),
    formers: formers.filter(hasRidden).map(unflagged),
    *ofThoseWith(laps) {
      for (const participant of event.participantsOf(race.race_token)) {
        const stored = event.store.passingsOf(participant.participant_token).size;
        // Who was taken out of the race has ridden his laps all the same.
        if (stored + event.changedPassings.size >= laps)
          yield lapperOf(event, { ...race, flag_found_without: [] }, participant);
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
