import InfoIcon from '@mui/icons-material/InfoOutlined';
import { IconButton, Tooltip } from '@mui/material';
import { useTranslation } from 'react-i18next';

export function StartTimeHint() {
  const { t } = useTranslation();
  const hint = t(
    'You can set individual start time for the participant. Start date will be taken from the race date. If you leave this field empty, the participant will start with the rest of the race.',
  );
  return (
    <Tooltip title={hint}>
      <IconButton size="small" tabIndex={-1} aria-label={hint}>
        <InfoIcon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}
