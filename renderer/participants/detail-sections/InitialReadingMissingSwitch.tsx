import HelpIcon from '@mui/icons-material/HelpOutlineRounded';
import { FormControlLabel, IconButton, Switch, Tooltip } from '@mui/material';
import { useTranslation } from 'react-i18next';

export interface InitialReadingControl {
  checked: boolean;
  disabled?: boolean;
  onChange: (isMissing: boolean) => void;
}

export function InitialReadingMissingSwitch({ checked, disabled, onChange }: InitialReadingControl) {
  const { t } = useTranslation();
  return (
    <>
      <FormControlLabel
        sx={{ ml: 0, mr: 0.5 }}
        slotProps={{ typography: { variant: 'body2' } }}
        label={t('Initial reading missing')}
        disabled={disabled}
        control={<Switch size="small" checked={checked} onChange={(_, isMissing) => onChange(isMissing)} />}
      />
      <Tooltip
        title={t(
          'Enable when the initial finish crossing was not recorded. The first recorded finish crossing counts as a complete lap. Saving reprocesses the existing readings; no initial reading is created.',
        )}
      >
        <IconButton size="small" aria-label={t('Initial reading missing help')}>
          <HelpIcon fontSize="small" />
        </IconButton>
      </Tooltip>
    </>
  );
}
