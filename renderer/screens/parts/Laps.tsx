import type { ScreenRanking } from '../../domain/results/screenViews';

/** The number of laps, shown before the time. In a laps race, participants with more laps may have a shorter time. */
export function Laps({ of: { laps } }: { of: ScreenRanking }) {
  return laps ? <span className="result-laps">{laps} </span> : null;
}
