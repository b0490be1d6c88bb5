import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { RacePause } from '../../renderer/domain/generated/records';
import { RACE_FLAG, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import type { StoredParticipant, StoredRace } from '../storage/records';
import { firstFlagOf, flagAtEndOfRace, flagAtLastLap, NO_FLAG } from './checkeredFlag';
import { isCounted } from './course';
import { lapperIn } from './flagReview';
import { TimingDraft } from './timingDraft';

/** The flag of a winner set by hand; before his first closed lap at whatever was read of him last, or now. */
export function withWinner(
  draft: TimingDraft,
  race: StoredRace,
  winner: StoredParticipant,
  now: string,
): StoredRace {
  const passings = draft.passingsOf(winner.participant_token).filter(({ status }) => isCounted(status));
  const lastRead = passings
    .map(({ timestamp }) => timestamp)
    .sort()
    .at(-1);
  // Under a flag that stands too early he would not have ended his race.
  const unflagged = lapperIn(draft, { ...race, ...NO_FLAG }, winner);
  const final = flagAtEndOfRace(race, unflagged, draft.store.checkpoints);
  const flag = final ??
    flagAtLastLap({ participant: winner, passings }) ?? {
      checkered_by: winner.participant_token,
      checkered_at_ts: lastRead ?? now,
      checkered_virtual_lap: 1,
    };
  const facts = {
    flag_chosen_at: flag.checkered_at_ts,
    flag_is_final: final !== null,
    flag_moved_from: firstFlagOf(race),
  };
  return { ...race, ...NO_FLAG, ...flag, ...facts };
}

const FOR_EVER = '9999-12-31T23:59:59.999';

/**
 * Takes the flag away. Whoever crossed the line before it went up does not raise it again. Where another has ended the
 * race meanwhile and would be the winner at once, it waits for the operator to set one.
 */
export function withoutWinner(race: StoredRace, { store }: TimingDraft): StoredRace {
  const { checkered_by, checkered_at_ts, flag_ignored_until } = race;
  const isLatest = (checkered_at_ts ?? '') > (flag_ignored_until ?? '');
  const ignored = isLatest && { flag_ignored_until: checkered_at_ts, cleared_winner: checkered_by };
  const cleared = { ...race, ...NO_FLAG, finished_at: null, ...ignored };
  const trial = new TimingDraft(store);
  trial.putRace(cleared);
  const isFlagged = trial.decide().outcome.flagged.length > 0;
  return isFlagged ? { ...cleared, flag_ignored_until: FOR_EVER } : cleared;
}

/** The time after which nothing counts: now, or the last counted reading of a reader whose clock is ahead. */
export function endOfRace(draft: TimingDraft, race: StoredRace, now: string): string {
  let end = now;
  for (const participant of draft.participantsOf(race.race_token)) {
    for (const { status, timestamp } of draft.passingsOf(participant.participant_token)) {
      if (isCounted(status) && timestamp > end) end = timestamp;
    }
  }
  return end;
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
