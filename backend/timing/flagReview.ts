import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { EventStore } from '../storage/eventStore';
import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import {
  awaitsFlag,
  findCheckeredFlag,
  firstFlagOf,
  flagFoundAgain,
  isSameFlag,
  keptFlag,
  NO_FLAG,
  type CheckeredFlag,
  type Lapper,
} from './checkeredFlag';
import { isOfficialStatus, type Classification } from './classifyParticipant';
import { flagShownAt } from './lapsCourse';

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

/** A lap that was taken back, or whose runner left the race, may have hidden the one that ends it. */
export function racesWithLostLaps(event: DraftedEvent): StoredRace[] {
  const awaiting = new Map([...event.races].filter(([, race]) => awaitsFlag(race)));
  if (awaiting.size === 0) return [];
  const races = new Set<string | null | undefined>();
  for (const [token, passing] of event.changedPassings) {
    const stored = event.store.passings.get(token);
    const isKept = passing?.closes_lap && passing.race_token === stored?.race_token;
    if (stored?.closes_lap && !isKept) races.add(stored.race_token);
  }
  for (const { participant_token, race_token, status } of event.changedParticipants.values()) {
    const wasOut = isOfficialStatus(event.store.participants.get(participant_token)?.status);
    if (isOfficialStatus(status) && !wasOut) races.add(race_token);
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
  const out = [...event.participantsOf(race.race_token)].filter(({ status }) => isOfficialStatus(status));
  const flag_found_without = race.flag_found_without ?? out.map(({ participant_token }) => participant_token);
  return { ...race, ...flag, flag_found_without };
}

/** Races that show their flag while a lap before it was added, lost or numbered anew, or the rules have changed. */
export function racesWithDoubtfulFlag(event: DraftedEvent, changesRules: boolean): StoredRace[] {
  const hasChangedLaps = (race: StoredRace) => {
    const isLapBeforeFlag = ({ closes_lap, timestamp }: StoredPassing) =>
      Boolean(closes_lap) && timestamp <= race.checkered_at_ts!;
    const isOfWinner = ({ participant_token }: StoredPassing) =>
      !race.flag_found_without && participant_token === race.checkered_by;
    const mayMoveFlag = (passing: StoredPassing | null | undefined) =>
      passing?.race_token === race.race_token && (isLapBeforeFlag(passing) || isOfWinner(passing));
    return [...event.changedPassings].some(
      ([token, passing]) => mayMoveFlag(passing) || mayMoveFlag(event.store.passings.get(token)),
    );
  };
  return [...event.races.values()].filter(
    (race) => flagShownAt(race) !== null && (changesRules || hasChangedLaps(race)),
  );
}

/** The race with its flag moved to where it belongs; undefined when it stands there. */
export function withReviewedFlag(event: DraftedEvent, race: StoredRace): StoredRace | undefined {
  const { flag_found_without, flag_is_final } = race;
  if (!flag_found_without && isSetBack(event, race.checkered_by)) return { ...race, ...NO_FLAG };
  const flag_chosen_at = flag_found_without ? null : (race.flag_chosen_at ?? race.checkered_at_ts);
  const flag = flag_found_without
    ? flagFoundAgain(race, [...lappersOf(event, race)], event.checkpoints)
    : flagByHand(event, { ...race, checkered_at_ts: flag_chosen_at, flag_chosen_at });
  if (flag ? isSameFlag(race, flag) : !flag_found_without) return undefined;
  const kept = { flag_found_without, flag_chosen_at, flag_is_final, flag_moved_from: firstFlagOf(race) };
  return { ...race, ...NO_FLAG, ...flag, ...kept };
}

/** The operator sets him to not started with this draft. */
function isSetBack(event: DraftedEvent, participantToken: string | null | undefined): boolean {
  const participant = event.participant(participantToken);
  const isHeldBack = participant?.status === PARTICIPANT_STATUS.NOT_STARTED;
  const before = event.store.participants.get(participantToken ?? '');
  return isHeldBack && participant.not_started_since !== before?.not_started_since;
}

/** Looked for as if there were none yet: behind one that stands too early no lap of the winner counts. */
function flagByHand(event: DraftedEvent, race: StoredRace): CheckeredFlag | undefined {
  const winner = event.participant(race.checkered_by);
  if (!winner) return undefined;
  return keptFlag(race, lapperIn(event, { ...race, ...NO_FLAG }, winner), event.checkpoints);
}
