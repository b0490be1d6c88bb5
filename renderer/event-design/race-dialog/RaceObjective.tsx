/*
 * Fields for how a laps race ends, by lap count or by time, and for an optional first crossing
 * that adds no lap. RaceObjective shows TargetLaps or TimeLimit according to objective_type and
 * adds InitialCrossing in both cases. The parts hold no state: they name a draft field, and
 * LapsNumberField or LapsSwitch reads its value and sends the new one to dialog.change. The
 * objective itself takes another path, through dialog.chooseObjective.
 */
import HelpIcon from '@mui/icons-material/HelpOutlineRounded';
import InfoOutlined from '@mui/icons-material/InfoOutlined';
import Box from '@mui/material/Box';
import FormControlLabel from '@mui/material/FormControlLabel';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import TextField from '@mui/material/TextField';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { HintIcon } from '../../ui/dialogs/HintIcon';
import type { Objective } from './lapsRaceModel';
import type { LapsRaceDialogState } from './useLapsRaceDialog';

interface PartProps {
  dialog: LapsRaceDialogState;
}

/** The fields that define when a laps race ends and how its first lap starts. */
export function RaceObjective({ dialog }: PartProps) {
  const { t } = useTranslation();
  const { objective_type } = dialog.draft;
  // An exclusive toggle group reports null when the button that is already chosen is clicked. The
  // check on "chosen" ignores this, so a race cannot end up without an objective.
  return (
    <Stack spacing={1} role="group" aria-label={t('Race objective')}>
      <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
        <Typography variant="subtitle2">{t('Race objective')}</Typography>
        <HintIcon
          icon={InfoOutlined}
          size={18}
          text={t('Choose whether the race ends after a lap count or after a time limit.')}
        />
        <ToggleButtonGroup
          exclusive
          size="small"
          value={objective_type}
          onChange={(_event, chosen: Objective | null) => chosen && dialog.chooseObjective(chosen)}
        >
          <ToggleButton value="TARGET_LAPS">{t('Target laps')}</ToggleButton>
          <ToggleButton value="TARGET_MINUTES">{t('Time Trial')}</ToggleButton>
        </ToggleButtonGroup>
      </Stack>
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: { sm: '250px 1fr' },
          alignItems: 'start',
          gap: 1.5,
          p: 2,
          border: 1,
          borderColor: 'divider',
          borderRadius: 1,
        }}
      >
        {objective_type === 'TARGET_LAPS' ? <TargetLaps dialog={dialog} /> : <TimeLimit dialog={dialog} />}
        <InitialCrossing dialog={dialog} />
      </Box>
    </Stack>
  );
}

/**
 * Returns exactly two grid items, the number on the left and the switch on the right, so that
 * InitialCrossing begins on a new row. TimeLimit has two switches and wraps them in one div to
 * keep the same count.
 */
function TargetLaps({ dialog }: PartProps) {
  const { t } = useTranslation();
  return (
    <>
      <LapsNumberField
        dialog={dialog}
        field="target_laps"
        label={t('Target laps')}
        hint={t('Enter the number of laps for the race')}
      />
      <LapsSwitch
        dialog={dialog}
        field="fixed_laps_checkered_on_winner"
        label={t('Show checkered flag when the winner finishes target laps')}
        tooltip={t(
          'When enabled, the race can trigger a global finish. Once the leader completes the target laps, everyone else finish only current lap.',
        )}
      />
    </>
  );
}

/**
 * The switch cutoff_marks_finish can be used only while cutoff_enforced is on. Disabling it does
 * not change its value in the draft, so it still displays the earlier choice.
 */
function TimeLimit({ dialog }: PartProps) {
  const { t } = useTranslation();
  return (
    <>
      <LapsNumberField
        dialog={dialog}
        field="duration_minutes"
        label={t('Target minutes')}
        hint={t('Enter total race time in minutes')}
      />
      <div>
        <LapsSwitch
          dialog={dialog}
          field="cutoff_enforced"
          label={t('Enforce cutoff at duration limit')}
          tooltip={t(
            'At duration limit the checkered flag is shown and the cutoff is applied after the participant with most laps crosses the LAP GATE checkpoint.',
          )}
        />
        <LapsSwitch
          dialog={dialog}
          field="cutoff_marks_finish"
          label={t('Mark participants as finished at cutoff')}
          disabled={!dialog.draft.cutoff_enforced}
        />
      </div>
    </>
  );
}

/**
 * The distance field is rendered only while the switch is on. Turning the switch off hides the
 * field, but nothing here clears the distance in the draft.
 */
function InitialCrossing({ dialog }: PartProps) {
  const { t } = useTranslation();
  // The texts have no full stop of their own, because the tooltip joins them with ". " and adds
  // the last one: A and B become "A. B."
  const help = [
    t('The first finish crossing records the initial section without adding a lap'),
    t('The initial section does not reset the configured race clock or count towards BEST LAP'),
  ];
  return (
    <>
      <Stack direction="row" sx={{ alignItems: 'center' }}>
        <LapsSwitch
          dialog={dialog}
          field="initial_finish_crossing"
          label={t('Initial finish crossing (no lap)')}
        />
        <Tooltip describeChild title={`${help.join('. ')}.`}>
          <IconButton size="small" aria-label={t('Initial finish crossing help')}>
            <HelpIcon fontSize="small" />
          </IconButton>
        </Tooltip>
      </Stack>
      {dialog.draft.initial_finish_crossing && (
        <LapsNumberField
          dialog={dialog}
          field="initial_section_distance_meters"
          label={t('Initial section distance (meters)')}
        />
      )}
    </>
  );
}

interface LapsNumberFieldProps extends PartProps {
  /**
   * Only draft fields that are edited as text in a number input belong here; on/off fields go to
   * LapsSwitch.
   */
  field: 'lap_length_meters' | 'target_laps' | 'duration_minutes' | 'initial_section_distance_meters';
  label: string;
  hint?: string;
  /**
   * The default suits the compact objective box. The race dialog passes "medium" for the lap
   * length, which stands beside the larger name and sport fields.
   */
  size?: 'small' | 'medium';
}

/**
 * Stores the text of the input without converting it, so an emptied field stays empty instead of
 * turning into 0. The minimum of 1 guides the arrows of the input but does not stop smaller typed
 * values; what is reported as wrong comes from dialog.problems.
 */
export function LapsNumberField({ dialog, field, label, hint, size = 'small' }: LapsNumberFieldProps) {
  const { t } = useTranslation();
  // A problem replaces the hint, so the helper text shows one of them at a time.
  const problem = dialog.problems[field];
  return (
    <TextField
      type="number"
      size={size}
      label={label}
      value={dialog.draft[field]}
      error={Boolean(problem)}
      helperText={problem ? t(problem) : hint}
      onChange={(event) => dialog.change({ [field]: event.target.value })}
      slotProps={{ htmlInput: { min: 1 } }}
    />
  );
}

interface LapsSwitchProps extends PartProps {
  /**
   * Only draft fields that hold true or false fit, because the value goes straight to "checked".
   */
  field:
    'fixed_laps_checkered_on_winner' | 'cutoff_enforced' | 'cutoff_marks_finish' | 'initial_finish_crossing';
  label: string;
  tooltip?: string;
  disabled?: boolean;
}

/**
 * The Switch has no handler of its own, because FormControlLabel passes its onChange on to the
 * control. Without a tooltip text, MUI shows no tooltip. With describeChild the tooltip becomes a
 * description, and the label remains the accessible name.
 */
function LapsSwitch({ dialog, field, label, tooltip, disabled }: LapsSwitchProps) {
  return (
    <Tooltip describeChild title={tooltip}>
      <FormControlLabel
        disabled={disabled}
        label={label}
        sx={{ display: 'flex', m: 0, minHeight: 32, gap: 0.5 }}
        slotProps={{ typography: { sx: { fontSize: 13 } } }}
        control={<Switch size="small" checked={dialog.draft[field]} />}
        onChange={(_event, checked) => dialog.change({ [field]: checked })}
      />
    </Tooltip>
  );
}
