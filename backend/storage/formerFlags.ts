import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { StoredRace } from './records';
import type { WinnerWord } from './timingFacts';
import { wallClockNow } from './wallClockNow';

/** What older events have of a flag that was set or cleared by hand, in place of the operator's word. */
interface FormerFlag {
  flag_chosen_at?: unknown;
  flag_is_final?: unknown;
  flag_ignored_until?: unknown;
  cleared_winner?: unknown;
}

/** They have the moment of the winner's crossing, which another reader may have seen a little later. */
const SEEN_LATER_MS = 3000;

/** The race as this version knows it. */
export function withWinnerWord(race: StoredRace & FormerFlag): StoredRace {
  const { flag_chosen_at, flag_is_final, flag_ignored_until, cleared_winner, ...present } = race;
  if (race.winner_word !== undefined) return present;
  const { checkered_by, checkered_at_ts, checkered_virtual_lap, target_laps, flag_found_without } = race;
  if (checkered_by && !flag_found_without) {
    const hasEnded = flag_is_final || (checkered_virtual_lap ?? 0) >= (target_laps ?? 0);
    const says = hasEnded ? 'HAS_WON' : 'IS_OVER';
    return { ...present, winner_word: wordOf(says, checkered_by, flag_chosen_at ?? checkered_at_ts) };
  }
  const winner_word = wordOf('HAS_NOT_WON', cleared_winner, flag_ignored_until);
  return winner_word ? { ...present, winner_word } : present;
}

function wordOf(says: WinnerWord['says'], winner: unknown, crossedAt: unknown): WinnerWord | null {
  const at = wallClockMillis(crossedAt);
  if (typeof winner !== 'string' || at === null) return null;
  // A flag that was to stay down had a moment in the far future.
  const saidAt = Math.min(at + SEEN_LATER_MS, wallClockMillis(wallClockNow())!);
  return { says, participant_token: winner, at: formatWallClock(saidAt) };
}
