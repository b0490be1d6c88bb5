import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import List from '@mui/material/List';
import { useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import type { Race } from '../../domain/generated/records';
import { isRaceStarted, raceStateText } from '../../domain/rules/raceRecord';
import { raceStatusColor } from '../../domain/rules/raceStatusColor';
import { hasScreen } from '../../shell/workspace/TabContent';
import { TAB_TYPE } from '../../shell/workspace/tabTypes';
import { uiOperations } from '../../shell/workspace/uiState';
import { MenuHint } from '../menu-parts/MenuHint';
import { MenuRow } from '../menu-parts/MenuRow';
import { isLapsRace, raceIcon } from '../menu-parts/raceIcon';
import { useNow } from '../menu-parts/useNow';

interface RacesMenuListProps {
  racesList: readonly Race[];
  hasCheckpoints: boolean;
  onEdit: (race: Race) => void;
}

/** Each race with its state; a click opens its dashboard. */
export function RacesMenuList({ racesList, hasCheckpoints, onEdit }: RacesMenuListProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const now = useNow();

  if (!hasCheckpoints) {
    const text = t('Races need checkpoints. Create a checkpoint first');
    return <MenuHint icon={PlaceOutlined} text={text} helpPage="create-races" />;
  }
  if (racesList.length === 0) {
    const text = t('No races defined. Creating races is an essential part of setting up an event');
    return <MenuHint icon={raceIcon('CLASSICAL')} text={text} helpPage="create-races" />;
  }
  return (
    <List disablePadding sx={{ maxWidth: 360 }}>
      {racesList.map((race) => {
        const isLaps = isLapsRace(race.timing_format);
        const tabType = isLaps ? TAB_TYPE.TT_RACE_DASHBOARD : TAB_TYPE.RACE_DASHBOARD;
        const started = isRaceStarted(race.start_timestamp, now);
        return (
          <MenuRow
            key={race.race_token}
            icon={raceIcon(race.timing_format)}
            iconColor={raceStatusColor(race.process_passings, started, theme)}
            iconTooltip={t(raceStateText(race))}
            name={race.name ?? ''}
            secondLine={
              <>
                {race.checkpoints?.length ?? 0}
                <PlaceOutlined sx={{ fontSize: 16 }} titleAccess={t('Checkpoints')} />
              </>
            }
            onOpen={hasScreen(tabType) ? () => openDashboard(race, tabType) : undefined}
            onEdit={isLaps ? undefined : () => onEdit(race)}
          />
        );
      })}
    </List>
  );
}

function openDashboard({ race_token, name }: Race, tabType: string): void {
  uiOperations.createNewTab({
    tabLabel: name ?? '',
    tabId: race_token ?? '',
    tabType,
    tabProps: { raceToken: race_token ?? undefined },
  });
}
