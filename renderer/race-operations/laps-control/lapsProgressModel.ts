import type { Participant, Race } from '../../domain/generated/records';
import { hasCheckeredFlag, isOutOfRaceStatus } from '../../domain/results/resultRows';
import type { TimeTrialResultRow } from '../../domain/results/timeTrialResults';

type Flag = Pick<Race, 'checkered_by' | 'checkered_at_ts' | 'checkered_virtual_lap'>;
type Winner = Pick<Participant, 'bib' | 'name' | 'lastname' | 'participant_status'>;

/** Sent by the backend with each page of results. */
export interface TimeTrialProgress extends Flag {
  show_checkered: boolean;
  winner?: Winner | null;
  target_laps?: number | null;
  leader_laps?: number | null;
}

export interface LapsRaceState {
  leaderLaps: number;
  /** 0 if the race has no target number of laps. */
  targetLaps: number;
  hasTimeLimit: boolean;
  /** Null until the checkered flag is out. */
  checkered: {
    /** Null if the winner was later taken out of the race, for example disqualified. */
    winnerToken: string | null;
    winnerLabel: string;
    lap: number | null;
    canFinish: boolean;
  } | null;
}

interface LapsRaceSources {
  race: Race;
  /**
   * Null until the first results page is loaded. Takes precedence over the race's record, so that the flag matches the
   * rows.
   */
  progress: TimeTrialProgress | null;
  results: readonly TimeTrialResultRow[];
  /** True if the operator has removed the winner, but `progress` still contains the winner. */
  isWinnerCleared: boolean;
}

export function lapsRaceState({ race, progress, results, isWinnerCleared }: LapsRaceSources): LapsRaceState {
  const hasTimeLimit = Number(race.duration_limit_ms) > 0;
  const isCheckered = progress ? progress.show_checkered && !isWinnerCleared : hasCheckeredFlag(race);
  const { checkered_by, checkered_at_ts, checkered_virtual_lap } = progress ?? race;
  const winner = results.find((row) => row.participant_token === checkered_by) ?? progress?.winner;
  const winnerToken = isOutOfRaceStatus(winner?.participant_status) ? null : checkered_by || null;
  const checkered = {
    winnerToken,
    winnerLabel: winnerToken ? winnerLabel(winner) || winnerToken : '',
    lap: checkered_virtual_lap ?? null,
    canFinish: Boolean(checkered_by && checkered_at_ts) && hasTimeLimit && !race.cutoff_marks_finish,
  };
  return {
    leaderLaps: progress?.leader_laps ?? Math.max(0, ...results.map((row) => row.completed_laps_count)),
    targetLaps: progress?.target_laps || race.target_laps || 0,
    hasTimeLimit,
    checkered: isCheckered ? checkered : null,
  };
}

/** Returns, for example, "#12 - Ana Silva". */
function winnerLabel(winner: Winner | null | undefined): string {
  const name = [winner?.name, winner?.lastname].filter(Boolean).join(' ');
  return [winner?.bib && `#${winner.bib}`, name].filter(Boolean).join(' - ');
}

/** Identifies a checkered flag. Null if there is no flag. */
export function flagKey({ checkered_by, checkered_at_ts }: Flag): string | null {
  return checkered_by ? `${checkered_by} ${checkered_at_ts}` : null;
}

/**
 * The text is empty before the first lap. The percentage is null if the race has a time limit instead of a number of
 * laps.
 */
export function leaderProgress({ leaderLaps, targetLaps, hasTimeLimit }: LapsRaceState) {
  if (targetLaps > 0) {
    const laps = Math.min(leaderLaps, targetLaps);
    return { text: `${laps} / ${targetLaps}`, percent: (laps / targetLaps) * 100 };
  }
  return { text: String(leaderLaps || ''), percent: hasTimeLimit && leaderLaps > 0 ? null : 0 };
}
