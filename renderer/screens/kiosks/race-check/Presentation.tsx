import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useClockNow } from '../../../race-operations/race-clock/useClockNow';
import brandLogoImage from '../../../../assets/brandLogoImage.png';
import { listOf } from '../../screenEntry';
import { joinTexts } from '../kioskModel';
import {
  GroupOrderChip,
  OriginChips,
  RaceChips,
  RankTiles,
  ResultFigure,
  SegmentTiles,
  type ResultProps,
} from './resultParts';

const PRESENTATION_MS = 15_000;
const MAX_SEGMENTS = 6;
const ENDING_KEYS = ['Escape', 'Enter', ' '];

/** Fills the screen for a few seconds, so that participants can take a photo with their result. */
export function Presentation({ entry, event, onEnd }: ResultProps & { onEnd: () => void }) {
  const { t } = useTranslation();
  const overlay = useRef<HTMLDivElement>(null);
  useEffect(() => {
    overlay.current?.focus();
    const timer = setTimeout(onEnd, PRESENTATION_MS);
    return () => clearTimeout(timer);
  }, [onEnd]);

  const segmentName = entry.official_segment_name;
  return (
    <div
      ref={overlay}
      className="presentation"
      role="dialog"
      aria-label={t('Official results')}
      tabIndex={0}
      onClick={onEnd}
      onKeyDown={({ key }) => ENDING_KEYS.includes(key) && onEnd()}
    >
      <div className="presentation-backdrop figures" aria-hidden>
        <span>{event.title}</span>
        <span>{entry.race_label}</span>
      </div>
      <header>
        <span className="caption">{t('Official results')}</span>
        <Countdown />
        <h1 className="figures one-line">{event.title}</h1>
        <RaceChips entry={entry} event={event} />
      </header>
      <div className="presentation-result">
        <span className="caption">
          {segmentName ? `${t('Official time')} · ${segmentName}` : t('Race result')}
        </span>
        <ResultFigure entry={entry} event={event} />
        <GroupOrderChip entry={entry} />
        <SegmentTiles segments={listOf(entry.segments).slice(0, MAX_SEGMENTS)} event={event} />
      </div>
      <div className="presentation-person">
        <RankTiles entry={entry} />
        <h2 className="figures">{joinTexts(entry.name, entry.lastname) || t('Participant')}</h2>
        <p>{t('kiosk.bibOf', { bib: entry.bib || '---' })}</p>
        <div className="chips">
          <OriginChips entry={entry} />
        </div>
      </div>
      <footer>
        <span>{event.date}</span>
        <span className="one-line">{event.location}</span>
        <img src={brandLogoImage} alt="Tavik" />
      </footer>
    </div>
  );
}

function Countdown() {
  const [endsAt] = useState(() => Date.now() + PRESENTATION_MS);
  const now = useClockNow(endsAt);
  return <span className="chip">{Math.max(0, Math.ceil((endsAt - now) / 1000))}s</span>;
}
