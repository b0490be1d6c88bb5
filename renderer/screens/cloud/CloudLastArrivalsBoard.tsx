import { useEffect, useState } from 'react';
import type { LastArrivalsView } from '../../domain/results/screenViews';
import { Laps } from '../parts/Laps';
import { RaceClock } from '../parts/RaceClock';
import { listOf, type ScreenEntryProps } from '../screenEntry';
import './cloudBoard.css';
import { boardPage, formatScreenRaceTimer } from './cloudBoardModel';

const ROTATION_MS = 15_000;
const HEADINGS = ['Pos', 'Bib', 'Name', 'Time', 'Gap'];

/** Shown for screen types that this version of the page does not know. */
export function CloudLastArrivalsBoard({ screenConfig, snapshotView }: ScreenEntryProps) {
  const view = snapshotView as LastArrivalsView | null | undefined;
  const raceCount = listOf(view?.races).length;
  const [index, setIndex] = useState(0);
  useEffect(() => {
    if (raceCount < 2) return;
    const timer = setInterval(() => setIndex((shown) => (shown + 1) % raceCount), ROTATION_MS);
    return () => clearInterval(timer);
  }, [raceCount]);
  const { race, winner, arrivals } = boardPage(screenConfig, view, index);

  return (
    <main className="cloud-board">
      <header className="figures">
        <h1 className="one-line">{race?.label || 'Last arrivals'}</h1>
        <RaceClock race={race} textAt={(now) => formatScreenRaceTimer(race, now)} />
      </header>
      {winner && (
        <section className="panel">
          <div>
            <p className="caption">Winner</p>
            <b>{winner.name}</b>
            <p>{winner.team}</p>
          </div>
          <div>
            <b>
              <Laps of={winner} />
              {winner.time}
            </b>
            <p>{winner.gap}</p>
          </div>
        </section>
      )}
      <table>
        <thead>
          <tr>
            {HEADINGS.map((heading) => (
              <th key={heading}>
                <span className="caption">{heading}</span>
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {arrivals.map((arrival) => (
            <tr key={arrival.id}>
              <td>{arrival.place}</td>
              <td>{arrival.bib}</td>
              <td className="one-line">{arrival.name}</td>
              <td>
                <Laps of={arrival} />
                {arrival.time}
              </td>
              <td>{arrival.gap}</td>
            </tr>
          ))}
        </tbody>
      </table>
    </main>
  );
}
