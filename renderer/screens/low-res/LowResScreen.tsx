import '@fontsource/vt323/400.css';
import type { RaceClockFields } from '../../domain/results/screenViews';
import type { PauseOrder } from '../../domain/rules/raceClock';
import { RaceClock } from '../parts/RaceClock';
import { formatScreenRaceClock } from '../parts/screenRaceClock';
import { ScreenRoot, type ScreenRootProps } from '../parts/ScreenRoot';
import './lowRes.css';

/** For LED walls and small displays: flat colours and a bitmap font. */
export function LowResScreen(root: ScreenRootProps) {
  return <ScreenRoot className="low-res" {...root} />;
}

/** Hidden unless the race is processing passings. */
export function LowResClock({
  race,
  pauseOrder,
}: {
  race: RaceClockFields | undefined;
  pauseOrder: PauseOrder;
}) {
  if (!race?.process_passings) return null;
  return (
    <>
      <span className="low-res-badge">LIVE</span>
      <RaceClock race={race} textAt={(now) => formatScreenRaceClock(race, pauseOrder, now)} />
    </>
  );
}

export function LowResBar({ left, right }: { left: string; right: string }) {
  return (
    <div className="low-res-bar">
      <h1 className="one-line">{left}</h1>
      <span className="one-line">{right}</span>
    </div>
  );
}
