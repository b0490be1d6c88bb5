import type { Checkpoint, Race, Segment } from '../generated/records';
import { CFG, CHECKPOINT_TOKEN } from './domainConstants';

export function isNoDistanceDiscipline(discipline: string | null | undefined): boolean {
  return discipline === 'NONE' || discipline === 'TRANSITION_NONE';
}

export function toSegmentDistance(value: unknown): number {
  const distance = Math.trunc(Number(value));
  return Number.isFinite(distance) ? Math.max(0, distance) : 0;
}

/**
 * Returns "" if the name is valid. Leading and trailing spaces count as characters, because they are sent to the
 * backend with the name.
 */
export function segmentNameProblem(name: string): string {
  if (!name.trim()) return 'A name for the segment is required';
  if (name.length < 3) return 'Segment name must have at least 3 letters';
  return name.length > 15 ? 'Segment name cannot exceed 15 letters' : '';
}

export function isSameSegmentName(one: string | null | undefined, other: string | null | undefined): boolean {
  return (one ?? '').trim().toLowerCase() === (other ?? '').trim().toLowerCase();
}

/** Returns a string such as "Bridge / lap: 1". */
export function segmentEndText(
  token: string | null | undefined,
  lap: number | null | undefined,
  checkpoints: readonly Checkpoint[],
  t: (key: string) => string,
): string {
  const checkpoint = checkpoints.find(({ checkpoint_token }) => checkpoint_token === token);
  const name = token === CHECKPOINT_TOKEN.GUNSHOT ? t('Gunshot') : checkpoint?.name || token || 'Checkpoint';
  return `${name} / ${lap === CFG.LAP_FINISH ? t('Finish') : `${t('lap')}: ${lap ?? 0}`}`;
}

/** Whether the race no longer passes one end of the segment. Such a segment has no times. */
export function hasMissingEnd(segment: Segment, race: Race): boolean {
  const isPassed = (token: Segment['checkpoint_from'], lap: Segment['lap_from']) =>
    (race.checkpoints ?? []).some(
      ({ checkpoint_token, lap_id }) => checkpoint_token === token && (lap_id ?? 0) === (lap ?? 0),
    );
  const startsAtGun = segment.checkpoint_from === CHECKPOINT_TOKEN.GUNSHOT;
  return (
    !(startsAtGun || isPassed(segment.checkpoint_from, segment.lap_from)) ||
    !isPassed(segment.checkpoint_to, segment.lap_to)
  );
}

/** The gun start. It is the first option for the start of a segment. */
export const GUNSHOT_CHECKPOINT = Object.freeze({
  lap_id: 0,
  label: 'Gunshot',
  name: 'GUNSHOT',
  checkpoint_token: 'GUNSHOT',
  checkpoint_type: 'START',
  multiple_laps: 'ONE_TO_X_LAPS',
});
