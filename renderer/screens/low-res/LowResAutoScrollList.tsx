import { useEffect, type ReactNode } from 'react';
import { scrollSeconds, scrollVariables, useOverflow } from '../parts/useOverflow';

const SCROLL_DELAY_MS = 900;

interface LowResAutoScrollListProps {
  /** Few rows are drawn larger. */
  isShort: boolean;
  /** Told how long the list takes to reach its end; 0 when it fits. */
  onScrollTime: (millis: number) => void;
  children: ReactNode;
}

/** A ranking: rows that do not fit move up and back in coarse steps, until the next list takes their place. */
export function LowResAutoScrollList({ isShort, onScrollTime, children }: LowResAutoScrollListProps) {
  const { distance, viewportRef, contentRef } = useOverflow();
  const seconds = scrollSeconds(distance, 16, 8);
  useEffect(() => onScrollTime(seconds && seconds * 1000 + SCROLL_DELAY_MS), [onScrollTime, seconds]);

  return (
    <div ref={viewportRef} className="low-res-viewport">
      <div
        ref={contentRef}
        role="list"
        className={`low-res-list ${isShort ? 'is-short' : ''} ${distance > 0 ? 'is-scrolling' : ''}`}
        style={scrollVariables(distance, seconds)}
      >
        {children}
      </div>
    </div>
  );
}

/** As many of the newest rows as fit, without moving: who has just come by stays in sight. */
export function LowResNewestList({
  isShort,
  children,
}: Pick<LowResAutoScrollListProps, 'isShort' | 'children'>) {
  return (
    <div role="list" className={`low-res-list is-newest ${isShort ? 'is-short' : ''}`}>
      {children}
    </div>
  );
}
