/*
 * Form for creating or editing a laps race, built from the same frame, picker and grid as the
 * classical dialog. useLapsRaceDialog supplies the draft and the actions, and the parts below
 * receive that one object or single functions from it. The grid is switched to its sector columns,
 * and no submit label is passed, so FormDialog decides on the text.
 */
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { useTranslation } from 'react-i18next';
import { raceIcon } from '../../ui/menus/raceIcon';
import { CheckpointPicker } from './CheckpointPicker';
import { RaceCheckpointsGrid } from './RaceCheckpointsGrid';
import { NameAndSport, RaceDialogFrame } from './RaceDialogFrame';
import { namedEntries } from './raceModel';
import { LapsNumberField, RaceObjective } from './RaceObjective';
import { useLapsRaceDialog } from './useLapsRaceDialog';
import type { RaceDialogProps } from './useRaceDialog';

/**
 * Unlike a classical race, there is no START or FINISH role here: a lap gate closes the lap.
 */
const ROLES = [
  { role: 'SECTOR', label: 'Sector' },
  { role: 'LAP_GATE', label: 'Lap gate' },
] as const;

/** For races on a circuit, with a target number of laps or a time limit. */
export function TimeTrialRaceDialog(props: RaceDialogProps) {
  const { t } = useTranslation();
  const dialog = useLapsRaceDialog(props);
  // NameAndSport renders two fields without a wrapper, so together with the lap length they fill
  // the three columns on a wide screen. The limit of 20 is applied by the input itself, which
  // accepts no further typed letters.
  return (
    <RaceDialogFrame
      open={props.open}
      dialog={dialog}
      icon={raceIcon('TIME_TRIAL')}
      width={720}
      newTitle={t('Add new Laps/TT race')}
      introduction={t(
        'TT / Laps race: Configure fixed-lap or time-trial events with sector checkpoints and a single lap gate.',
      )}
      helpPage="laps-races"
    >
      <Stack spacing={2}>
        <Box
          sx={{
            display: 'grid',
            gap: 2,
            gridTemplateColumns: { sm: 'repeat(2, 1fr)', md: 'repeat(3, 1fr)' },
          }}
        >
          <NameAndSport dialog={dialog} sportLabel={t('Sport type')} maxNameLength={20} />
          <LapsNumberField
            dialog={dialog}
            field="lap_length_meters"
            label={t('Lap length (meters)')}
            size="medium"
          />
        </Box>
        <RaceObjective dialog={dialog} />
        <CheckpointPicker
          label={t('Add sectors to the race')}
          roles={ROLES}
          checkpoints={props.checkpoints}
          picked={dialog.picked}
          pick={dialog.pick}
          add={dialog.addPicked}
        />
        <RaceCheckpointsGrid
          showClosesLap
          checkpoints={namedEntries(dialog.draft.entries, props.checkpoints)}
          handleRemoveCheckpoint={dialog.removeEntry}
        />
      </Stack>
    </RaceDialogFrame>
  );
}
