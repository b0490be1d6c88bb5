/*
 * Renders one ranking as a list item: place and bib, then flag, name and team, then laps, time and
 * gap. Callers can add their own content on either side of the time, and a missing team leaves no
 * empty line.
 */
import type { ReactNode } from 'react';
import type { ScreenRanking } from '../../domain/results/screenViews';
import { Flag } from './Flag';
import { Laps } from './Laps';
import { PersonName } from './PersonName';

interface ResultCardProps {
  result: ScreenRanking;
  className?: string;
  /**
   * Replaces a place that is missing, zero or negative.
   */
  noPlace?: string;
  /** Shown before the time. `children` are shown after it. */
  beforeTime?: ReactNode;
  children?: ReactNode;
}

/** The card scales with the font size of the list. */
export function ResultCard({ result, className = '', noPlace = '-', beforeTime, children }: ResultCardProps) {
  // The root is an `li`, so the caller must put the card inside a list element.
  return (
    <li className={`result-card panel ${className}`}>
      <div className="result-place">
        <b className="figures">{result.place && result.place > 0 ? result.place : noPlace}</b>
        <span className="caption one-line">{result.bib}</span>
      </div>
      <div className="result-person">
        <div className="result-name">
          <Flag country={result.country} />
          <PersonName person={result} />
        </div>
        {result.team && <div className="result-detail one-line">{result.team}</div>}
      </div>
      {beforeTime}
      <div className="result-time">
        <b className="figures">
          <Laps of={result} />
          {result.time}
        </b>
        <span className="result-detail">{result.gap}</span>
      </div>
      {children}
    </li>
  );
}

/**
 * An empty category also renders nothing, so no blank chip appears.
 */
export function CategoryChip({ category }: { category: string | null | undefined }) {
  return category ? <span className="chip category one-line">{category}</span> : null;
}
