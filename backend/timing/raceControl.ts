import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { RacePause } from '../../renderer/domain/generated/records';
import { PASSING_STATUS, RACE_FLAG, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import { MAX_HISTORY } from '../storage/ranges';
import { readerTime } from '../storage/readerMemories';
import type { StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import type { WinnerWord } from '../storage/timingFacts';
import { closingsOf, namedWinner, NO_FLAG, winnerDecision } from './checkeredFlag';
import { riderIn, withReviewedFlag } from './flagReview';
import type { TimingDraft } from './timingDraft';

/** If the operator corrects an earlier choice of the winner, the original time of the decision is kept. */
export function withWinner(
  draft: TimingDraft,
  race: StoredRace,
  winner: StoredParticipant,
  now: string,
): StoredRace {
  const { participant_token } = winner;
  const ridden = () => riderIn(draft, { ...race, ...NO_FLAG }, winner);
  const hasEnded = !race.target_laps || closingsOf(ridden(), race.target_laps).length > 0;
  const winner_word: WinnerWord = {
    says: hasEnded ? 'HAS_WON' : 'IS_OVER',
    participant_token,
    at: namedWinner(race)?.at ?? decisionTime(draft, race, now),
    former_tokens: winnersBefore(race, participant_token),
  };
  const named = { ...race, winner_word };
  return withReviewedFlag(draft, named) ?? named;
}

export function withoutWinner(draft: TimingDraft, race: StoredRace, now: string): StoredRace {
  const { checkered_by } = race;
  const winner_word: WinnerWord | null | undefined = checkered_by
    ? {
        says: 'HAS_NOT_WON',
        participant_token: checkered_by,
        at: decisionTime(draft, race, now),
        former_tokens: winnersBefore(race, checkered_by),
      }
    : race.winner_word;
  return { ...race, ...NO_FLAG, finished_at: null, winner_word };
}

function winnersBefore(race: StoredRace, participantToken: string): string[] {
  const decision = winnerDecision(race);
  const winners = new Set([
    ...(decision?.former_tokens ?? []),
    decision?.participant_token,
    race.checkered_by,
  ]);
  const others = [...winners].flatMap((token) => (token && token !== participantToken ? token : []));
  return others.slice(-MAX_HISTORY);
}

/**
 * Returns the time of an operator's decision by the clock of the reader with the newest reading, even if that reader is
 * disconnected. The time is never earlier than the newest reading, because the operator decided after that crossing.
 */
export function decisionTime(draft: TimingDraft, race: StoredRace, now: string): string {
  const newest = newestReadings(draft, race);
  const clocks = newest.map(({ device_token }) => readerTime(draft.store, device_token ?? ''));
  const there = clocks.find((time) => time !== null) ?? now;
  const last = newest[0]?.timestamp ?? '';
  return last > there ? last : there;
}

/** Returns the last reading of each device since the start, newest first. Ignores invalidated readings. */
function newestReadings(draft: TimingDraft, race: StoredRace): StoredPassing[] {
  const newest = new Map<string | null | undefined, StoredPassing>();
  for (const participant of draft.participantsOf(race.race_token)) {
    for (const passing of draft.passingsOf(participant.participant_token)) {
      const { status, timestamp, device_token } = passing;
      const last = newest.get(device_token)?.timestamp ?? race.start_timestamp ?? '';
      if (status !== PASSING_STATUS.INVALIDATED_BY_USER && timestamp > last)
        newest.set(device_token, passing);
    }
  }
  return [...newest.values()].sort((a, b) => (a.timestamp > b.timestamp ? -1 : 1));
}

export const isOpenPause = ({ end_ts }: RacePause): boolean => !end_ts;

export function withPauses(race: StoredRace, pauses: RacePause[]): StoredRace {
  const seconds = pauses.map(({ start_ts, end_ts }) => {
    const length = end_ts ? (wallClockMillis(end_ts) ?? 0) - (wallClockMillis(start_ts) ?? 0) : 0;
    return length / 1000;
  });
  const isPaused = pauses.some(isOpenPause);
  return {
    ...race,
    pauses,
    flag: isPaused ? RACE_FLAG.RED : RACE_FLAG.GREEN,
    red_flag_offset_seconds: seconds.reduce((sum, each) => sum + each, 0),
  };
}

/** Pauses only stop the clock in laps races, so other races do not have to be classified again. */
export const pausesCount = (race: StoredRace): boolean =>
  race.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;

/** Returns a time without its zone, or undefined if it is invalid. */
export function wallClockText(value: string | null | undefined): string | undefined {
  const millis = wallClockMillis(value);
  return millis === null ? undefined : formatWallClock(millis);
}
