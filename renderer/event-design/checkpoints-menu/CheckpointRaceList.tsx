/*
 * Shows the races that pass one checkpoint, each as a row that opens the checkpoint in that race.
 * The passes are first grouped by race, so a race with several passes gets one row with an icon
 * for each pass.
 */
import List from '@mui/material/List';
import { useTranslation } from 'react-i18next';
import type { CheckpointAssignation } from '../../domain/generated/records';
import { useEventRaces } from '../../domain/stores/useEventData';
import { CHECKPOINT_TYPE_ICONS } from '../../grids/columns/checkpointTypeIcons';
import { openCheckpointInRace } from '../../tabs/openTabs';
import { MenuHint } from '../../ui/menus/MenuHint';
import { RaceRow } from '../../ui/menus/RaceRow';
import { racesOfCheckpoint } from './checkpointRaces';

interface CheckpointRaceListProps {
  /** Contains only the checkpoint to show. */
  filters: readonly CheckpointAssignation[];
  event_token: string;
}

export function CheckpointRaceList({ filters: [checkpoint], event_token }: CheckpointRaceListProps) {
  const { t } = useTranslation();
  const { races } = useEventRaces(event_token);
  // A missing checkpoint or missing races become an empty list, which leads to the hint below.
  const lines = racesOfCheckpoint(checkpoint?.races ?? []);

  if (!checkpoint || lines.length === 0) {
    return <MenuHint text={t('No races assigned to this checkpoint')} helpPage="create-races" />;
  }
  return (
    <List disablePadding sx={{ pl: 2 }}>
      {lines.map((line) => {
        // Can be undefined if the event's races do not contain this token. The row still has a
        // name, because that comes from the assignation.
        const race = races.find(({ race_token }) => race_token === line.race_token);
        return (
          <RaceRow
            key={line.race_token}
            race={race}
            name={line.race_name}
            secondLine={line.passTypes.map((type, index) => {
              // A type without an icon adds nothing to the line. The index serves as key because a
              // race can pass with the same type twice.
              const Icon = CHECKPOINT_TYPE_ICONS[type];
              return Icon && <Icon key={index} sx={{ fontSize: 16 }} titleAccess={t(type)} />;
            })}
            onOpen={() =>
              openCheckpointInRace(
                checkpoint,
                { race_token: line.race_token, name: line.race_name },
                String(line.lap_id),
              )
            }
          />
        );
      })}
    </List>
  );
}
