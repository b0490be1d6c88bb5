import { useEffect, useRef, useState } from 'react';
import { scrollSeconds, scrollVariables, useOverflow } from '../parts/useOverflow';
import { ShowcaseLine } from './ShowcaseLine';
import type { ShowcaseRace } from './showcaseModel';

interface ShowcasePodiumPanelProps {
  title: string;
  races: ShowcaseRace[];
  gender: 'male' | 'female';
}

/** If the podiums do not fit, they scroll up and down continuously. */
export function ShowcasePodiumPanel({ title, races, gender }: ShowcasePodiumPanelProps) {
  const { distance, viewportRef, contentRef } = useOverflow();
  const newcomers = useNewcomers(races, gender);
  return (
    <section className="showcase-panel showcase-podiums panel" aria-label={title}>
      <h2 className="figures">{title}</h2>
      <div ref={viewportRef} className="showcase-viewport">
        <div
          ref={contentRef}
          className={distance > 0 ? 'is-scrolling' : ''}
          style={scrollVariables(distance, scrollSeconds(distance, 18, 10))}
        >
          {races.map((race) => (
            <div key={race.token}>
              <h3 className="caption one-line">{race.label}</h3>
              {race[gender].length === 0 && <p className="showcase-empty">No podium data yet</p>}
              <ol>
                {race[gender].map((row, index) => (
                  <ShowcaseLine key={row.id ?? index} row={row} glows={newcomers.includes(row.id)}>
                    <b className="figures">{row.place}</b>
                  </ShowcaseLine>
                ))}
              </ol>
            </div>
          ))}
        </div>
      </div>
    </section>
  );
}

/** Returns the participants who reached a podium in the latest update, but not those of the first update. */
function useNewcomers(races: ShowcaseRace[], gender: 'male' | 'female') {
  const seen = useRef(new Set<string | undefined>());
  const [newcomers, setNewcomers] = useState<(string | undefined)[]>([]);
  useEffect(() => {
    const unseen = races
      .flatMap((race) => race[gender].map(({ id }) => id))
      .filter((id) => !seen.current.has(id));
    if (seen.current.size > 0 && unseen.length > 0) setNewcomers(unseen);
    for (const id of unseen) seen.current.add(id);
  }, [races, gender]);
  return newcomers;
}
