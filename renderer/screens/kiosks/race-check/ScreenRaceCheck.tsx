import CalendarMonthRounded from '@mui/icons-material/CalendarMonthRounded';
import { alpha, useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import type { RaceCheckView } from '../../../domain/results/screenViews';
import { LiveMarker } from '../../parts/Display';
import type { ScreenEntryProps } from '../../screenEntry';
import { KioskFrame } from '../KioskFrame';
import { joinTexts } from '../kioskModel';
import { KioskChip } from '../kioskParts';
import { Presentation } from './Presentation';
import './raceCheck.css';
import { formatLongDate, isAnyRaceLive } from './raceCheckModel';
import { ResultPanel } from './ResultPanel';
import type { KioskEvent } from './resultParts';
import { useRaceCheck } from './useRaceCheck';

export function ScreenRaceCheck(entry: ScreenEntryProps<RaceCheckView>) {
  const { t } = useTranslation();
  const kiosk = useRaceCheck(entry.snapshotView);
  const { selected } = kiosk;
  const { name, edition, start_date, location, timekeeping } = entry.snapshotEvent ?? {};
  const date = formatLongDate(start_date);
  const event: KioskEvent = {
    title: joinTexts(name, edition),
    date: formatLongDate(selected?.race_date) || date,
    location,
    timekeeping,
  };

  return (
    <KioskFrame
      entry={entry}
      name="race-check"
      title={
        <>
          {t('Race Check')}
          {isAnyRaceLive(entry) && <LiveMarker text="LIVE" />}
        </>
      }
      subtitle={t(
        'Enter a bib number to display live results, rankings, and a photo-ready presentation mode.',
      )}
      chips={
        <div className="chips">
          <KioskChip text={event.title} />
          <KioskChip text={date} icon={CalendarMonthRounded} />
        </div>
      }
      hint={t('Type a bib number and tap Search to display live race results and rankings.')}
      lookup={{
        heading: t('Results lookup'),
        fieldName: 'race-check-bib-lookup',
        input: kiosk.input,
        onSearch: kiosk.search,
        onClear: kiosk.clear,
        onClearKey: kiosk.clear,
        note: kiosk.hasModeNote && <ModeNote isCloud={entry.cloudMode} />,
      }}
      found={kiosk.results.length > 0 ? kiosk.results : null}
      overlay={
        selected &&
        kiosk.isPresenting && <Presentation entry={selected} event={event} onEnd={kiosk.endPresentation} />
      }
    >
      {selected && (
        <ResultPanel
          entry={selected}
          results={kiosk.results}
          event={event}
          onSelect={kiosk.select}
          onPresent={kiosk.present}
        />
      )}
    </KioskFrame>
  );
}

function ModeNote({ isCloud }: { isCloud?: boolean }) {
  const { t } = useTranslation();
  const { light, main } = useTheme().palette[isCloud ? 'info' : 'warning'];
  return (
    <p className="mode-note" style={{ color: light, background: alpha(main, 0.12) }}>
      {isCloud
        ? t('Cloud mode uses the latest published live snapshot.')
        : t('Local mode loads the latest live results directly from the race laptop.')}
    </p>
  );
}
