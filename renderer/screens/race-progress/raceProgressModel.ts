import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { progressTimeOf, type ProgressRow } from '../../domain/results/classicalProgress';
import { isOutOfRaceStatus } from '../../domain/results/resultRows';
import { OUT_OF_RACE_STATUSES, ACTIVE_PARTICIPANT_STATUSES } from '../../domain/rules/statuses';
import type { StatusCounts } from '../../domain/stores/raceParticipants';
import { scrollSeconds } from '../parts/useOverflow';

export const MAX_ROWS = 18;

type Status = keyof StatusCounts;

export function tallyStatuses(counts: Partial<StatusCounts> | null | undefined) {
  const sum = (...statuses: readonly Status[]) =>
    statuses.reduce((total, status) => total + (counts?.[status] ?? 0), 0);
  const excluded = sum(...OUT_OF_RACE_STATUSES);
  const total = sum('total') || sum(...ACTIVE_PARTICIPANT_STATUSES, 'OTHER') + excluded;
  const eligible = Math.max(0, total - excluded);
  const shareOf = (status: Status) => ({
    count: sum(status),
    percent: eligible && (sum(status) / eligible) * 100,
  });
  return {
    eligible,
    NOT_STARTED: shareOf('NOT_STARTED'),
    IN_RACE: shareOf('IN_RACE'),
    FINISH: shareOf('FINISH'),
  };
}

export type ProgressRankingRow = ReturnType<typeof rankingRow>;

export function rankingRows(progress: readonly ProgressRow[], timekeeping: string | null | undefined) {
  const placeOf = ({ position }: ProgressRow) => position || Number.MAX_SAFE_INTEGER;
  return progress
    .filter((row) => !isOutOfRaceStatus(row.participant_status))
    .sort((a, b) => placeOf(a) - placeOf(b))
    .slice(0, MAX_ROWS)
    .map((row, index) => rankingRow(row, index, timekeeping));
}

function rankingRow(row: ProgressRow, index: number, timekeeping: string | null | undefined) {
  const time = progressTimeOf(row);
  const { gap_millis: gap } = row;
  const last = row.checkpoints
    .filter((split) => split.checkpoint_time_millis !== null)
    .sort((a, b) => a.checkpoint_time_millis! - b.checkpoint_time_millis!)
    .pop();
  return {
    id: row.participant_token || `row-${index}`,
    place: row.position,
    bib: row.bib ?? '—',
    name: [row.name, row.lastname].filter(Boolean).join(' '),
    team: row.team || row.club || row.group_id,
    gender: row.gender,
    time: time !== null && time >= 0 ? formatRaceTime(timekeeping, time) : '--:--',
    gap: gap !== null && gap > 0 ? `+${formatRaceTime(timekeeping, gap)}` : '+00:00',
    lastCheckpointLabel: last?.checkpoint_name || last?.checkpoint_token || row.race_order_segment_name,
    lastCheckpointMillis: last?.checkpoint_time_millis ?? 0,
    positionChange: row.position_change,
  };
}

export const raceStayMillis = (overflow: number) =>
  Math.max(14_000, scrollSeconds(overflow, 18, 12) * 1000 + 3200);

/** If no races are configured, returns all races. */
export function racesToShow(configured: string[], availableRaces: string[]): string[] {
  if (configured.length === 0) return availableRaces;
  return availableRaces.length > 0
    ? configured.filter((token) => availableRaces.includes(token))
    : configured;
}
