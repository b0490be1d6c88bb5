import { toFiniteNumberOrNull } from '../../domain/results/checkpointProgress';
import type { RaceProgressRow } from '../../domain/results/raceProgress';
import { CFG, RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import { OUT_OF_RACE_STATUSES } from '../../domain/rules/statuses';

/**
 * A classical race with only a finish checkpoint cannot distinguish participants who have started from those who have
 * not.
 */
function canTrackInRace({ timingFormat, race }: Pick<RaceProgressRow, 'timingFormat' | 'race'>): boolean {
  if (timingFormat?.trim().toUpperCase() !== RACE_TIMING_FORMAT.CLASSICAL) return true;
  const checkpoints = race.checkpoints ?? [];
  if (checkpoints.length === 0) return true;
  return checkpoints.some((checkpoint) => {
    const lap = toFiniteNumberOrNull(checkpoint.lap_id);
    return lap !== null && lap >= CFG.LAP_START && lap < CFG.LAP_FINISH;
  });
}

export interface StatusTile {
  stage: 'NOT_STARTED' | 'IN_RACE' | 'FINISH';
  label: string;
  count: number;
  percent: number;
}

const STAGE_LABELS = {
  NOT_STARTED: 'participants.status.notStarted',
  IN_RACE: 'participants.status.inRace',
  FINISH: 'participants.status.finish',
};

export function statusTilesOf(row: RaceProgressRow): StatusTile[] {
  const { NOT_STARTED, IN_RACE, FINISH } = row.stageCounts;
  const tile = (stage: StatusTile['stage'], count: number): StatusTile => ({
    stage,
    label: STAGE_LABELS[stage],
    count,
    percent: row.totalEligible > 0 ? Math.round((count / row.totalEligible) * 100) : 0,
  });
  if (!canTrackInRace(row)) return [tile('NOT_STARTED', NOT_STARTED + IN_RACE), tile('FINISH', FINISH)];
  return [tile('NOT_STARTED', NOT_STARTED), tile('IN_RACE', IN_RACE), tile('FINISH', FINISH)];
}

/** Returns, for example, "Excluded from race: 3 - DNS: 1 • DNF: 2". */
export function excludedText(
  t: (key: string) => string,
  { excludedTotal, excludedCounts }: Pick<RaceProgressRow, 'excludedTotal' | 'excludedCounts'>,
): string | null {
  if (excludedTotal <= 0) return null;
  const reasons = OUT_OF_RACE_STATUSES.filter((status) => excludedCounts[status] > 0).map(
    (status) => `${t(status)}: ${excludedCounts[status]}`,
  );
  const total = `${t('participants.status.excludedFromRace')}: ${excludedTotal}`;
  return reasons.length > 0 ? `${total} - ${reasons.join(' • ')}` : total;
}
