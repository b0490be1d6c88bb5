import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { RacePause } from '../../renderer/domain/generated/records';
import { PASSING_STATUS, RACE_FLAG, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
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
  const before = wordOn(race);
  const formers = new Set([...(before?.former_tokens ?? []), before?.participant_token, race.checkered_by]);
  formers.delete(participant_token);
  const winner_word: WinnerWord = {
    says: hasEnded ? 'HAS_WON' : 'IS_OVER',
    participant_token,
    at: namedWinner(race)?.at ?? momentOfWord(draft, race, now),
    former_tokens: [...formers].filter((token) => token != null),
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
        former_tokens: wordOn(race)?.former_tokens,
      }
    : race.winner_word;
  return { ...race, ...NO_FLAG, finished_at: null, winner_word };
}

/** When the operator speaks, by the clock of the reader that has read last. Whoever it has read has crossed the line. */
export function momentOfWord(draft: TimingDraft, race: StoredRace, now: string): string {
  const newest = newestReading(draft, race);
  if (!newest) return now;
  const there = readerTime(draft.store, newest.device_token ?? '') ?? now;
  return newest.timestamp > there ? newest.timestamp : there;
}

/** Since the start, but for what the operator has taken away. */
function newestReading(draft: TimingDraft, race: StoredRace): StoredPassing | undefined {
  let newest: StoredPassing | undefined;
  for (const participant of draft.participantsOf(race.race_token)) {
    for (const passing of draft.passingsOf(participant.participant_token)) {
      const isRead = passing.status !== PASSING_STATUS.INVALIDATED_BY_USER;
      if (isRead && passing.timestamp > (newest?.timestamp ?? race.start_timestamp ?? '')) newest = passing;
    }
  }
  return newest;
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
