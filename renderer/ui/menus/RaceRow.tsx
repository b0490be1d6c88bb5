import { useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import type { Race } from '../../domain/generated/records';
import { raceStateText } from '../../domain/rules/raceRecord';
import { raceStatusColor } from '../../domain/rules/raceStatusColor';
import { MenuRow, type MenuRowProps } from './MenuRow';
import { raceIcon } from './raceIcon';
import { useIsRaceStarted } from './useIsRaceStarted';

interface RaceRowProps extends Omit<MenuRowProps, 'icon' | 'iconColor' | 'iconTooltip' | 'name'> {
  race: Race | undefined;
  name?: string | null;
}

/** The colour of the icon shows whether the race has started, and whether it processes passings. */
export function RaceRow({ race, name = race?.name, ...row }: RaceRowProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const started = useIsRaceStarted(race?.start_timestamp);
  return (
    <MenuRow
      icon={raceIcon(race?.timing_format)}
      iconColor={raceStatusColor(race?.process_passings, started, theme)}
      iconTooltip={t(raceStateText(race ?? {}))}
      name={name ?? ''}
      {...row}
    />
  );
}
