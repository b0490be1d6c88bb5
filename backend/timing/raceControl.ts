import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { RacePause } from '../../renderer/domain/generated/records';
import { PASSING_STATUS, RACE_FLAG, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import { MOST_REMEMBERED } from '../storage/ranges';
import { readerTime } from '../storage/readerMemories';
import type { StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import type { WinnerWord } from '../storage/timingFacts';
import { closingsOf, namedWinner, NO_FLAG, wordOn } from './checkeredFlag';
import { lapperIn, withReviewedFlag } from './flagReview';
import type { TimingDraft } from './timingDraft';

/** The race as the operator names its winner. Who puts a wrong one right changes the name, not the moment. */
export function withWinner(
  draft: TimingDraft,
  race: StoredRace,
  winner: StoredParticipant,
  now: string,
): StoredRace {
  const { participant_token } = winner;
  const ridden = () => lapperIn(draft, { ...race, ...NO_FLAG }, winner);
  const hasEnded = !race.target_laps || closingsOf(ridden(), race.target_laps).length > 0;
  const winner_word: WinnerWord = {
    says: hasEnded ? 'HAS_WON' : 'IS_OVER',
    participant_token,
    at: namedWinner(race)?.at ?? momentOfWord(draft, race, now),
    former_tokens: winnersBefore(race, participant_token),
  };
  const named = { ...race, winner_word };
  return withReviewedFlag(draft, named) ?? named;
}

/** Takes the flag away: the one who has raised it has not won. */
export function withoutWinner(draft: TimingDraft, race: StoredRace, now: string): StoredRace {
  const { checkered_by } = race;
  const winner_word: WinnerWord | null | undefined = checkered_by
    ? {
        says: 'HAS_NOT_WON',
        participant_token: checkered_by,
        at: momentOfWord(draft, race, now),
        former_tokens: winnersBefore(race, checkered_by),
      }
    : race.winner_word;
  return { ...race, ...NO_FLAG, finished_at: null, winner_word };
}

/** Those whom the race has had as its winner, but for this one. */
function winnersBefore(race: StoredRace, participantToken: string): string[] {
  const word = wordOn(race);
  const winners = new Set([...(word?.former_tokens ?? []), word?.participant_token, race.checkered_by]);
  const others = [...winners].flatMap((token) => (token && token !== participantToken ? token : []));
  return others.slice(-MOST_REMEMBERED);
}

/**
 * When the operator speaks, by the clock of the reader that has read last, also while the line to it is away. Whoever was
 * read by then has crossed the line.
 */
export function momentOfWord(draft: TimingDraft, race: StoredRace, now: string): string {
  const newest = newestReadings(draft, race);
  const clocks = newest.map(({ device_token }) => readerTime(draft.store, device_token ?? ''));
  const there = clocks.find((time) => time !== null) ?? now;
  const last = newest[0]?.timestamp ?? '';
  return last > there ? last : there;
}

/** Of each device since the start, the last one first; but for what the operator has taken away. */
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

/** Pauses only stop the clocks of laps races; the others are not decided about again. */
export const pausesCount = (race: StoredRace): boolean =>
  race.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;

/** A time as it was sent, without its zone; undefined when it cannot be read. */
export function wallClockText(value: string | null | undefined): string | undefined {
  const millis = wallClockMillis(value);
  return millis === null ? undefined : formatWallClock(millis);
}
