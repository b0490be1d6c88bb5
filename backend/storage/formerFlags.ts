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
/** In place of it, where the flag was to stay down. */
const FOR_EVER = '9999-12-31T23:59:59.999';

/** The race as this version knows it. */
export function withWinnerWord(race: StoredRace & FormerFlag): StoredRace {
  const { flag_chosen_at, flag_is_final, flag_ignored_until, cleared_winner, ...present } = race;
  // Beside a word they are newer: somebody went back to the older version, and has come again.
  const isNewer = flag_chosen_at != null || flag_ignored_until != null;
  if (race.winner_word !== undefined && !isNewer) return present;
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
  const saidAt = crossedAt === FOR_EVER ? wallClockNow() : formatWallClock(at + SEEN_LATER_MS);
  return { says, participant_token: winner, at: saidAt };
}
