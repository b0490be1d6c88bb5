import type { ScreenRanking } from '../../domain/results/screenViews';

/** Stands before the time in a laps race: participants who ran more laps may have the shorter time. */
export function Laps({ of: { laps } }: { of: ScreenRanking }) {
  return laps ? <span className="result-laps">{laps} </span> : null;
}
