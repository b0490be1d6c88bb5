import Alert from '@mui/material/Alert';
import Autocomplete from '@mui/material/Autocomplete';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Slider from '@mui/material/Slider';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { RACE_SIMULATION_SELECT_RACE_ERROR } from '../../data/simulation/RaceSimulation';
import type { Race } from '../../domain/generated/records';
import { multipleChoiceFilter } from '../../ui/dialogs/choiceFilters';
import {
  MAX_MISSED_READS_PCT,
  SIMULATION_PARTICIPANT_LIMITS,
  SIMULATION_SPEED_MULTIPLIERS,
} from './simulationDialogModel';
import type { SimulationDialog } from './useSimulationDialog';

const labelOf = (race: Race) => race.name || race.race_token!;

/** The settings are disabled while a simulation is running or paused. */
export function SimulationSettings({ dialog }: { dialog: SimulationDialog }) {
  const { t } = useTranslation();
  const { config, updateConfig, isUnderWay, lastError } = dialog;
  return (
    <>
      <Section
        title={t('Simulation scope')}
        note={t('Choose the races that will receive simulated passings.')}
      >
        <RaceChoice dialog={dialog} />
      </Section>
      <Section
        title={t('Participants & speed')}
        note={t('Limit the simulation to a subset of participants and adjust the playback speed.')}
      >
        <NumberChoice
          label={t('Participant subset')}
          options={SIMULATION_PARTICIPANT_LIMITS}
          value={config.participantLimit}
          disabled={isUnderWay}
          onChange={(participantLimit) => updateConfig({ participantLimit })}
        />
        <NumberChoice
          label={t('Simulation speed')}
          options={SIMULATION_SPEED_MULTIPLIERS}
          unit="×"
          value={config.speedMultiplier}
          disabled={isUnderWay}
          onChange={(speedMultiplier) => updateConfig({ speedMultiplier })}
        />
      </Section>
      <Section
        title={t('Missing read simulation')}
        note={t('Simulate missed reads by dropping a percentage of generated passings.')}
      >
        <Stack direction="row" spacing={2} sx={{ alignItems: 'center', pl: 1 }}>
          <Slider
            size="small"
            aria-label={t('Missing read simulation')}
            max={MAX_MISSED_READS_PCT}
            value={config.missingReadingsPct}
            disabled={isUnderWay}
            onChange={(_event, missingReadingsPct) => updateConfig({ missingReadingsPct })}
          />
          <Typography variant="body2" sx={{ minWidth: 32, textAlign: 'right' }}>
            {config.missingReadingsPct}%
          </Typography>
        </Stack>
      </Section>
      {lastError && lastError !== RACE_SIMULATION_SELECT_RACE_ERROR && (
        <Alert severity="error">{t(lastError)}</Alert>
      )}
    </>
  );
}

/** Shown while the dialog is collapsed. */
export function SimulationSummary({ dialog: { config, selectedRaces } }: { dialog: SimulationDialog }) {
  const { t } = useTranslation();
  const labels = [
    selectedRaces.map(labelOf).join(', ') || t('No races selected'),
    config.participantLimit,
    `${config.speedMultiplier}×`,
    `${config.missingReadingsPct}%`,
  ];
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.75 }}>
      {labels.map((label, index) => (
        <Chip key={index} size="small" variant="outlined" label={label} />
      ))}
    </Box>
  );
}

function RaceChoice({
  dialog: { races, selectedRaces, updateConfig, isUnderWay, lastError },
}: {
  dialog: SimulationDialog;
}) {
  const { t } = useTranslation();
  const isMissing = lastError === RACE_SIMULATION_SELECT_RACE_ERROR && selectedRaces.length === 0;
  const hint =
    races.length === 0
      ? t('No races available for this event')
      : isMissing && t(RACE_SIMULATION_SELECT_RACE_ERROR);
  return (
    <Autocomplete
      multiple
      disableCloseOnSelect
      size="small"
      options={races}
      value={selectedRaces}
      filterOptions={multipleChoiceFilter((race) => selectedRaces.includes(race))}
      getOptionLabel={labelOf}
      getOptionKey={(race) => race.race_token!}
      disabled={isUnderWay || races.length === 0}
      onChange={(_event, chosen) =>
        updateConfig({ targetRaceTokens: chosen.map((race) => race.race_token!) })
      }
      // By default, the list would open behind the floating dialog.
      slotProps={{ popper: { sx: { zIndex: 'snackbar' } } }}
      renderInput={(field) => (
        <TextField
          {...field}
          label={t('Select races')}
          placeholder={selectedRaces.length > 0 ? t('Search races…') : t('Select…')}
          error={isMissing}
          helperText={hint}
        />
      )}
    />
  );
}

function Section({ title, note, children }: { title: string; note: string; children: ReactNode }) {
  return (
    <Stack spacing={1}>
      <div>
        <Typography variant="subtitle2" component="h3" sx={{ fontWeight: 700 }}>
          {title}
        </Typography>
        <Typography variant="caption" component="p" sx={{ color: 'text.secondary' }}>
          {note}
        </Typography>
      </div>
      {children}
    </Stack>
  );
}

interface NumberChoiceProps {
  label: string;
  options: readonly number[];
  unit?: string;
  value: number;
  disabled: boolean;
  onChange: (value: number) => void;
}

function NumberChoice({ label, options, unit = '', value, disabled, onChange }: NumberChoiceProps) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', gap: 1 }}>
      <Typography variant="body2">{label}</Typography>
      <ToggleButtonGroup
        exclusive
        size="small"
        aria-label={label}
        value={value}
        disabled={disabled}
        onChange={(_event, chosen: number | null) => onChange(chosen ?? value)}
      >
        {options.map((option) => (
          <ToggleButton key={option} value={option} sx={{ width: 44, py: 0.25 }}>
            {option + unit}
          </ToggleButton>
        ))}
      </ToggleButtonGroup>
    </Box>
  );
}
