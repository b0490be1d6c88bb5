/*
 * Builds the frame around a screen's content: a root element with the brand line on top, and a
 * header whose title shrinks to fit beside a slot for a clock. The live clock pairs a marker with
 * a race clock, and works out its text anew from the race and its pauses for each `now` it
 * receives.
 */
import type { ReactNode } from 'react';
import type { RaceClockFields } from '../../domain/results/screenViews';
import type { PauseOrder } from '../../domain/rules/raceClock';
import { BrandLine } from './BrandLine';
import { RaceClock } from './RaceClock';
import { formatScreenRaceClock } from './screenRaceClock';
import { ScreenRoot, type ScreenRootProps } from './ScreenRoot';
import { useFittedText } from './useFittedText';

/**
 * `className` is kept out of `root`, because the later spread would otherwise replace the combined
 * class.
 */
export function Display({ className = '', children, ...root }: ScreenRootProps) {
  return (
    <ScreenRoot className={`display ${className}`} {...root}>
      <BrandLine texts={['Tavik live screen', 'This event runs on Tavik technology']} />
      {children}
    </ScreenRoot>
  );
}

const MIN_TITLE_SCALE = 0.5;

interface DisplayHeaderProps {
  title: string;
  subtitle?: string;
  children: ReactNode;
}

export function DisplayHeader({ title, subtitle, children }: DisplayHeaderProps) {
  // The subtitle is included only so that a change to it measures the title again; this string is
  // not displayed.
  const titleRef = useFittedText<HTMLHeadingElement>(`${title} ${subtitle}`, MIN_TITLE_SCALE);
  return (
    <header className="display-header">
      <h1 ref={titleRef} className="figures one-line">
        {title}
      </h1>
      {subtitle && <h2 className="figures one-line">{subtitle}</h2>}
      <div className="display-clock figures">{children}</div>
    </header>
  );
}

export function LiveMarker({ text = 'Live' }: { text?: string }) {
  return <span className="live-marker">{text}</span>;
}

/** Hidden unless the race is processing passings. */
export function LiveClock({
  race,
  pauseOrder,
}: {
  race: RaceClockFields | undefined;
  pauseOrder: PauseOrder;
}) {
  if (!race?.process_passings) return null;
  return (
    <>
      <LiveMarker />
      <RaceClock race={race} textAt={(now) => formatScreenRaceClock(race, pauseOrder, now)} />
    </>
  );
}

export function EmptyPanel({ children }: { children: string }) {
  return <p className="empty-panel panel">{children}</p>;
}
