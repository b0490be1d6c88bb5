import { useEffect, type ReactNode } from 'react';
import { scrollSeconds, scrollVariables, useOverflow } from '../parts/useOverflow';

const SCROLL_DELAY_MS = 900;

interface LowResAutoScrollListProps {
  /** Called with the milliseconds that scrolling to the end takes, or 0 if the list fits. */
  onScrollMeta: (millis: number) => void;
  children: ReactNode;
}

/** If the ranking does not fit, it scrolls down and up again in coarse steps. */
export function LowResAutoScrollList({ onScrollMeta, children }: LowResAutoScrollListProps) {
  const { distance, viewportRef, contentRef } = useOverflow();
  const seconds = scrollSeconds(distance, 16, 8);
  useEffect(() => onScrollMeta(seconds && seconds * 1000 + SCROLL_DELAY_MS), [onScrollMeta, seconds]);

  return (
    <div ref={viewportRef} className="low-res-viewport">
      <div
        ref={contentRef}
        role="list"
        className={`low-res-list ${distance > 0 ? 'is-scrolling' : ''}`}
        style={scrollVariables(distance, seconds)}
      >
        {children}
      </div>
    </div>
  );
}

/** Shows as many of the newest rows as fit, without scrolling, so that the latest passing is always visible. */
export function LowResNewestList({ children }: { children: ReactNode }) {
  return (
    <div role="list" className="low-res-list is-newest">
      {children}
    </div>
  );
}
