import { useMemo, useState } from 'react';
import type { ShowcaseView } from '../../domain/results/screenViews';
import { useMeasuredSize } from '../../ui/docks/useMeasuredSize';
import { Display, LiveMarker } from '../parts/Display';
import { RaceClock } from '../parts/RaceClock';
import { useTouchLayout } from '../parts/useSwipe';
import type { ScreenEntryProps } from '../screenEntry';
import './showcase.css';
import { ShowcaseLine } from './ShowcaseLine';
import { arrangeShowcase, showcaseClockText, type ShowcaseRace, type ShowcaseRow } from './showcaseModel';
import { ShowcasePodiumPanel } from './ShowcasePodiumPanel';

/** Shows all races at once: latest finishers, podiums and clocks. */
export function ScreenEventShowcase(entry: ScreenEntryProps<ShowcaseView>) {
  const { screenConfig, snapshotView } = entry;
  const { races, arrivals } = useMemo(
    () => arrangeShowcase(screenConfig, snapshotView),
    [screenConfig, snapshotView],
  );
  const allowManualScroll = useTouchLayout();
  return (
    <Display entry={entry} name="event-showcase">
      <div className={`showcase ${allowManualScroll ? 'is-by-hand' : ''}`}>
        <LastFinishers arrivals={arrivals} allowManualScroll={allowManualScroll} />
        <div className="showcase-side">
          <ShowcasePodiumPanel title="MALE PODIUMS" races={races} gender="male" />
          <ShowcasePodiumPanel title="FEMALE PODIUMS" races={races} gender="female" />
          {races.length > 0 && <ShowcaseRaceClocksPanel races={races} />}
        </div>
      </div>
    </Display>
  );
}

const ROW = { width: 0, height: 44 };
const LIST = { width: 0, height: 12 * ROW.height };

function LastFinishers({
  arrivals,
  allowManualScroll,
}: {
  arrivals: ShowcaseRow[];
  allowManualScroll: boolean;
}) {
  const [list, listRef] = useMeasuredSize(LIST);
  const [row, rowRef] = useMeasuredSize(ROW);
  const fitting = Math.max(1, Math.floor(list.height / (row.height || ROW.height)));

  const [newest, setNewest] = useState({ id: '', timestamp: 0 });
  if (arrivals[0] && arrivals[0].timestamp > newest.timestamp) setNewest(arrivals[0]);

  return (
    <section className="showcase-panel showcase-finishers panel">
      <h1 className="figures">Last Finishers</h1>
      <div className="showcase-line is-head">
        {['Race', 'Bib', 'Name', 'Time'].map((heading) => (
          <span key={heading} className="caption">
            {heading}
          </span>
        ))}
      </div>
      <div ref={listRef} className="showcase-viewport">
        {arrivals.length === 0 && <p className="showcase-empty">No arrivals yet</p>}
        <ol>
          {(allowManualScroll ? arrivals : arrivals.slice(0, fitting)).map((arrival, index) => (
            <ShowcaseLine
              key={arrival.id}
              ref={index === 0 ? rowRef : undefined}
              row={arrival}
              glows={arrival.id === newest.id}
            >
              <span className="showcase-race two-lines">{arrival.raceLabel}</span>
            </ShowcaseLine>
          ))}
        </ol>
      </div>
    </section>
  );
}

function ShowcaseRaceClocksPanel({ races }: { races: ShowcaseRace[] }) {
  return (
    <section className="showcase-panel showcase-clocks panel">
      <h2 className="figures">Race clocks</h2>
      <ol>
        {races.map(({ token, label, clock }) => (
          <li key={token} className="panel">
            <div>
              <span className="caption two-lines">{label}</span>
              {clock?.process_passings && <LiveMarker />}
            </div>
            <b className="figures">
              <RaceClock race={clock} textAt={(now) => showcaseClockText(clock, now)} />
            </b>
          </li>
        ))}
      </ol>
    </section>
  );
}
