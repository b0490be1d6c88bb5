import { useEffect } from 'react';
import type { PodiumsView } from '../../domain/results/screenViews';
import { podiumSizeOf } from '../../domain/contracts/screenOptions';
import { Display, DisplayHeader, EmptyPanel, LiveClock } from '../parts/Display';
import { ResultCard } from '../parts/ResultCard';
import { viewRaceLabel } from '../parts/screenRaceClock';
import { scrollSeconds, scrollVariables, useOverflow } from '../parts/useOverflow';
import { useColumnCount } from '../parts/useColumnCount';
import { useFittedText } from '../parts/useFittedText';
import { useSwipe, useTouchLayout } from '../parts/useSwipe';
import { listOf, type ScreenEntryProps } from '../screenEntry';
import './podiums.css';
import type { PodiumDisplayGroup } from './podiumsModel';
import { usePodiumPages } from './usePodiumRotation';

const SCROLL_DELAY_MS = 1200;
/** The minimum height of a podium, in lines. Otherwise, one or two finishers would fill the whole display. */
const MIN_LINES = 3;

/** Shows the podiums of one race after another, on several pages if necessary. */
export function ScreenPodiumsRotator(entry: ScreenEntryProps<PodiumsView>) {
  const size = podiumSizeOf(entry.screenConfig);
  const { raceToken, shown, pageKey, hasGroups, turn, onScrollMeta } = usePodiumPages(entry, size);
  const race = listOf(entry.snapshotView?.races).find(({ race_token }) => race_token === raceToken);
  const swipes = useSwipe(turn);
  const displayColumns = useColumnCount();
  const longest = Math.max(MIN_LINES, ...shown.map(({ rankings }) => rankings.length));
  // A long podium uses both columns if it is the only one on the page.
  const columnCount = shown.length === 1 && longest > MIN_LINES ? displayColumns : 1;
  const layout = {
    '--lines': Math.max(MIN_LINES, Math.ceil(longest / columnCount)),
    '--column-count': columnCount,
  };
  return (
    <Display entry={entry} name="podiums" className="podiums">
      <DisplayHeader title={viewRaceLabel(raceToken, race)}>
        <LiveClock race={race} pauseOrder="BY_START" />
      </DisplayHeader>
      {hasGroups ? (
        <div key={pageKey} className="podium-grid" style={layout} {...swipes}>
          {shown.map((group) => (
            <PodiumGroupCard key={group.id} group={group} size={size} onScrollMeta={onScrollMeta} />
          ))}
        </div>
      ) : (
        <EmptyPanel>No podium data yet</EmptyPanel>
      )}
    </Display>
  );
}

interface PodiumGroupCardProps {
  group: PodiumDisplayGroup;
  size: number;
  onScrollMeta: (groupId: string, millis: number) => void;
}

function PodiumGroupCard({ group, size, onScrollMeta }: PodiumGroupCardProps) {
  const { id, label, code, rankingSegment, rankings } = group;
  const allowManualScroll = useTouchLayout();
  const { distance, viewportRef, contentRef } = useOverflow();
  const seconds = allowManualScroll ? 0 : scrollSeconds(distance, 18, 10);
  const titleRef = useFittedText<HTMLHeadingElement>(label);
  useEffect(() => onScrollMeta(id, seconds && seconds * 1000 + SCROLL_DELAY_MS), [onScrollMeta, id, seconds]);

  return (
    <section className="podium-card panel" aria-label={label}>
      <header>
        <div className="one-line">
          <h2 ref={titleRef} className="figures one-line">
            {label}
          </h2>
          <span className="caption">{code}</span>
          {rankingSegment && <span className="caption">Ranked by {rankingSegment}</span>}
        </div>
        <span className="chip">Top {size}</span>
      </header>
      <div
        ref={viewportRef}
        className={`podium-viewport fitted-rows fitted-cards ${allowManualScroll ? 'is-by-hand' : ''} ${seconds > 0 ? 'is-scrolling' : ''}`}
        style={scrollVariables(distance, seconds)}
      >
        <ol ref={contentRef}>
          {rankings.map((row) => (
            <ResultCard key={row.id} result={row} className={row.place <= 3 ? 'is-gold' : ''} />
          ))}
        </ol>
      </div>
    </section>
  );
}
