/*
 * Lists the races of an event, or shows a hint when something has to be created first. Each row
 * displays the course status and the number of checkpoints, opens the race dashboard itself, and
 * hands editing back to the parent through onEdit.
 */
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import List from '@mui/material/List';
import { useTranslation } from 'react-i18next';
import type { Checkpoint, Race } from '../../domain/generated/records';
import { openRaceDashboard } from '../../tabs/openTabs';
import { MenuHint } from '../../ui/menus/MenuHint';
import { raceIcon } from '../../ui/menus/raceIcon';
import { RaceRow } from '../../ui/menus/RaceRow';
import { CourseStatusIcon } from './CourseStatusIcon';

interface RacesMenuListProps {
  racesList: readonly Race[];
  checkpoints: readonly Checkpoint[];
  onEdit: (race: Race) => void;
}

export function RacesMenuList({ racesList, checkpoints, onEdit }: RacesMenuListProps) {
  const { t } = useTranslation();

  // This check comes before the one for races because races depend on checkpoints: an event with
  // neither gets the checkpoint hint. Races are not listed either while the checkpoint list is
  // empty.
  if (checkpoints.length === 0) {
    const text = t('Races need checkpoints. Create a checkpoint first');
    return <MenuHint icon={PlaceOutlined} text={text} helpPage="create-races" />;
  }
  if (racesList.length === 0) {
    const text = t('No races defined. Creating races is an essential part of setting up an event');
    return <MenuHint icon={raceIcon('CLASSICAL')} text={text} helpPage="create-races" />;
  }
  // The status icon needs the checkpoints of the whole event, while the second line counts those
  // of the race itself and shows 0 if the race has none.
  return (
    <List disablePadding sx={{ maxWidth: 360 }}>
      {racesList.map((race) => (
        <RaceRow
          key={race.race_token}
          race={race}
          marks={<CourseStatusIcon race={race} checkpoints={checkpoints} />}
          secondLine={
            <>
              {race.checkpoints?.length ?? 0}
              <PlaceOutlined sx={{ fontSize: 16 }} titleAccess={t('Checkpoints')} />
            </>
          }
          onOpen={() => openRaceDashboard(race)}
          onEdit={() => onEdit(race)}
        />
      ))}
    </List>
  );
}
