import Alert from '@mui/material/Alert';
import { useTranslation } from 'react-i18next';
import { pageLocale } from '../../domain/formats/pageLocale';
import type { Race } from '../../domain/generated/records';
import { clockChangeDuring } from '../../domain/rules/clockChange';
import { useClockNow } from '../race-clock/useClockNow';

/**
 * Warns if the clocks change during the race. If they go back, participants who finish after the change would appear to
 * win.
 */
export function ClockChangeNotice({ race }: { race: Race }) {
  const { t } = useTranslation();
  const now = useClockNow();
  const change = clockChangeDuring(race, now);
  if (!change) return null;
  const moment = change.toLocaleString(pageLocale(), { dateStyle: 'medium', timeStyle: 'short' });
  return (
    <Alert severity="warning">
      {change.getTime() > now
        ? t("This computer's clock will change: {{moment}}.", { moment })
        : t("This computer's clock has changed since the start: {{moment}}.", { moment })}{' '}
      {t('Times across the change are wrong. Keep the laptop and all readers on one fixed offset from UTC.')}
    </Alert>
  );
}
