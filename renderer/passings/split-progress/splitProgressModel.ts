import type { CheckpointProgressGroup, CheckpointProgressRow } from '../../domain/results/checkpointProgress';

export function checkpointGroupKey({ checkpointToken, checkpointName }: CheckpointProgressGroup): string {
  return (checkpointToken || checkpointName || '').trim();
}

/** Splits whose number of expected participants is unknown are counted separately. */
export function summarizeCheckpointGroup(
  name: string,
  rows: readonly CheckpointProgressRow[],
  t: (key: string) => string,
) {
  const bounded = rows.filter((row) => row.expectedCount !== null);
  const open = rows.filter((row) => row.expectedCount === null);
  const openCrossings = sumOf(open, 'crossedCount');
  if (bounded.length === 0) {
    const tooltip = [name, `${t('Crossings')}: ${openCrossings}`, t('Open-ended')].join(' • ');
    return { crossed: openCrossings, notCrossed: null, percentage: 0, tooltip };
  }

  const crossed = sumOf(bounded, 'crossedCount');
  const notCrossed = sumOf(bounded, 'notCrossedCount');
  const percentage = crossed > 0 ? (crossed / (crossed + notCrossed)) * 100 : 0;
  const lines = [
    name,
    `${t('Crossed')}: ${crossed}`,
    `${t('Not crossed')}: ${notCrossed}`,
    `${Math.round(percentage)}%`,
  ];
  if (open.length > 0) lines.push(`${t('Open-ended')}: ${openCrossings}`);
  return { crossed, notCrossed, percentage, tooltip: lines.join(' • ') };
}

function sumOf(rows: readonly CheckpointProgressRow[], field: 'crossedCount' | 'notCrossedCount'): number {
  return rows.reduce((sum, row) => sum + (row[field] ?? 0), 0);
}
