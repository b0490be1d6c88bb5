import type { ReactNode, Ref } from 'react';
import type { ScreenRanking } from '../../domain/results/screenViews';
import { Flag } from '../parts/Flag';
import { Laps } from '../parts/Laps';
import { PersonName } from '../parts/PersonName';
import { CategoryChip } from '../parts/ResultCard';

interface ShowcaseLineProps {
  row: ScreenRanking;
  glows: boolean;
  ref?: Ref<HTMLLIElement>;
  children: ReactNode;
}

export function ShowcaseLine({ row, glows, ref, children }: ShowcaseLineProps) {
  return (
    <li ref={ref} className={`showcase-line ${glows ? 'is-new' : ''}`}>
      {children}
      <span className="showcase-bib one-line">{row.bib || '—'}</span>
      <span className="showcase-name">
        <Flag country={row.country} />
        <PersonName person={row} />
        <CategoryChip category={row.category} />
      </span>
      <b className="figures">
        <Laps of={row} />
        {row.time || '--:--'}
      </b>
    </li>
  );
}
