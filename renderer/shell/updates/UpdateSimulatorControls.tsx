/*
 * Offers two pickers that configure the update simulator and shows the last action it captured.
 * The component keeps no state: a choice goes out through onChange, and the pickers show it once
 * the new simulator state comes back as a prop.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import MenuItem from '@mui/material/MenuItem';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { AppUpdateState, UpdateSimulatorSettings } from '../../../main/bridge/records';
import { TARGET_LABELS } from './updatesModel';

/**
 * The Record type requires a text for each scenario. The texts are translation keys, which the
 * picker translates when it draws the options.
 */
const UPDATE_SIMULATOR_SCENARIOS: Record<UpdateSimulatorSettings['scenario'], string> = {
  available: 'New version available',
  current: 'No update available',
  offline: 'Offline (keep cached update)',
  error: 'Failed release check',
  'missing-installer': 'Missing matching installer',
  installed: 'New version already installed',
};

interface UpdateSimulatorControlsProps {
  state: NonNullable<AppUpdateState['simulator']>;
  disabled: boolean;
  onChange: (settings: UpdateSimulatorSettings) => void;
}

/**
 * Separates lastAction from the rest, so that this report is not sent back as part of the
 * settings.
 */
export function UpdateSimulatorControls({
  state: { lastAction, ...settings },
  disabled,
  onChange,
}: UpdateSimulatorControlsProps) {
  const { t } = useTranslation();
  // Sends the full settings with one field replaced: choosing offline changes the scenario and
  // passes the current target along. It is called as a plain function, because a component defined
  // here would be a new type on each render and lose its fields' state.
  const picker = (name: keyof UpdateSimulatorSettings, label: string, options: Record<string, string>) => (
    <TextField
      select
      size="small"
      label={label}
      value={settings[name]}
      disabled={disabled}
      sx={{ flex: 1, minWidth: 220 }}
      onChange={({ target }) => onChange({ ...settings, [name]: target.value })}
    >
      {Object.entries(options).map(([value, text]) => (
        <MenuItem key={value} value={value}>
          {t(text)}
        </MenuItem>
      ))}
    </TextField>
  );
  return (
    <>
      <Alert severity="info">
        {t(
          'Update simulator: local fixtures only. Browser and installer actions are recorded, never executed.',
        )}
      </Alert>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 2 }}>
        {picker('scenario', t('Update scenario'), UPDATE_SIMULATOR_SCENARIOS)}
        {picker('target', t('Simulated computer'), TARGET_LABELS)}
      </Box>
      {lastAction && (
        <Box role="status" sx={{ overflowWrap: 'anywhere' }}>
          <Typography variant="subtitle2">
            {lastAction.kind === 'download'
              ? t('Captured download request')
              : t('Captured release notes request')}
          </Typography>
          <Typography variant="caption">{lastAction.url}</Typography>
        </Box>
      )}
    </>
  );
}
