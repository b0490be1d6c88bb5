import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { StoredRace } from './records';
import type { WinnerWord } from './timingFacts';
import { wallClockNow } from './wallClockNow';

/** Older versions stored the operator's flag in these fields, which `winner_word` has replaced. */
interface FormerFlag {
  flag_chosen_at?: unknown;
  flag_is_final?: unknown;
  flag_ignored_until?: unknown;
  cleared_winner?: unknown;
}

/**
 * Older versions stored when the winner crossed the line, not when the operator named them. Another reader may have
 * read the same crossing slightly later.
 */
const SEEN_LATER_MS = 3000;
/** Older versions stored this time if the flag was never to be shown. */
const FOREVER = '9999-12-31T23:59:59.999';

export function withWinnerWord(race: StoredRace & FormerFlag): StoredRace {
  const { flag_chosen_at, flag_is_final, flag_ignored_until, cleared_winner, ...present } = race;
  // If a race has both the old fields and `winner_word`, an older version of TVK has changed the race since, so the old
  // fields are newer.
  const isNewer = flag_chosen_at != null || flag_ignored_until != null;
  if (race.winner_word !== undefined && !isNewer) return present;
  const { checkered_by, checkered_at_ts, checkered_virtual_lap, target_laps, flag_found_without } = race;
  if (checkered_by && !flag_found_without) {
    const hasEnded = flag_is_final || (checkered_virtual_lap ?? 0) >= (target_laps ?? 0);
    const says = hasEnded ? 'HAS_WON' : 'IS_OVER';
    return { ...present, winner_word: winnerWordOf(says, checkered_by, flag_chosen_at ?? checkered_at_ts) };
  }
  const winner_word = winnerWordOf('HAS_NOT_WON', cleared_winner, flag_ignored_until);
  return winner_word ? { ...present, winner_word } : present;
}

function winnerWordOf(says: WinnerWord['says'], winner: unknown, crossedAt: unknown): WinnerWord | null {
  const at = wallClockMillis(crossedAt);
  if (typeof winner !== 'string' || at === null) return null;
  const saidAt = crossedAt === FOREVER ? wallClockNow() : formatWallClock(at + SEEN_LATER_MS);
  return { says, participant_token: winner, at: saidAt };
}
