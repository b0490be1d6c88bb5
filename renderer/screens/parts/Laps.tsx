import type { ScreenRanking } from '../../domain/results/screenViews';

/** Shown before the time, because in a laps race, participants with more laps may have a shorter time. */
export function Laps({ of: { laps } }: { of: ScreenRanking }) {
  return laps ? <span className="result-laps">{laps} </span> : null;
}
