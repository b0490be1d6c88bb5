import CakeRounded from '@mui/icons-material/CakeRounded';
import PhotoCameraRounded from '@mui/icons-material/PhotoCameraRounded';
import SpeedRounded from '@mui/icons-material/SpeedRounded';
import { useTranslation } from 'react-i18next';
import type { RaceCheckEntry } from '../../../domain/results/screenViews';
import { listOf } from '../../screenEntry';
import { formatStatusLabel } from '../kioskModel';
import { BibAndName, BibMatchPicker, GenderChip, KioskChip } from '../kioskParts';
import {
  GroupOrderChip,
  OriginChips,
  RaceChips,
  RankTiles,
  ResultFigure,
  resultText,
  SegmentTiles,
  timeText,
  type ResultProps,
} from './resultParts';

interface ResultPanelProps extends ResultProps {
  results: readonly RaceCheckEntry[];
  onSelect: (entry: RaceCheckEntry) => void;
  onPresent: () => void;
}

export function ResultPanel({ entry, event, results, onSelect, onPresent }: ResultPanelProps) {
  const { t } = useTranslation();
  const segments = listOf(entry.segments);
  const hasSeveralBibs = new Set(results.map(({ bib }) => bib)).size > 1;
  return (
    <>
      <div>
        <div className="result-top">
          <RaceChips entry={entry} event={event} />
          <button className="big-button is-main" onClick={onPresent}>
            <PhotoCameraRounded />
            {t('Presentation mode')}
          </button>
        </div>
        <div>
          <p className="caption one-line">{event.title}</p>
          <BibAndName person={entry} />
        </div>
        <div className="chips">
          <GenderChip gender={entry.gender} />
          <KioskChip icon={CakeRounded} text={entry.age_group} />
          <OriginChips entry={entry} />
        </div>
        <BibMatchPicker
          title={t('Results found for this bib')}
          found={results}
          shown={entry}
          onShow={onSelect}
        >
          {(each) => (
            <>
              <span className="one-line">
                {hasSeveralBibs && `#${each.bib} · `}
                {each.race_label}
                <small>{formatStatusLabel(each.participant_status)}</small>
              </span>
              <b className="figures">{resultText({ entry: each, event })}</b>
            </>
          )}
        </BibMatchPicker>
        <OfficialResult entry={entry} event={event} />
      </div>
      <div>
        <h3 className="caption">{t('Segment breakdown')}</h3>
        {segments.length > 0 ? (
          <SegmentTiles segments={segments} event={event} />
        ) : (
          <p className="result-detail">{t('No segment information available for this participant yet.')}</p>
        )}
      </div>
    </>
  );
}

function OfficialResult({ entry, event }: ResultProps) {
  const { t } = useTranslation();
  const initialSection = timeText(event, entry.initial_section?.time_millis);
  return (
    <div className="official-result panel">
      <div>
        <span className="caption">{entry.official_segment_name ? t('Official time') : t('Race result')}</span>
        <ResultFigure entry={entry} event={event} />
        <KioskChip text={initialSection && `${t('Initial section')}: ${initialSection}`} />
        <span className="result-detail">{entry.official_segment_name}</span>
        <GroupOrderChip entry={entry} />
      </div>
      <div>
        <RankTiles entry={entry} />
        <KioskChip icon={SpeedRounded} text={entry.pace && `${t('Pace')}: ${entry.pace}`} />
      </div>
    </div>
  );
}
