import ErrorOutline from '@mui/icons-material/ErrorOutlineOutlined';
import Box from '@mui/material/Box';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';

/** Replaces the footer items that need the local timing backend. */
export function BackendUnreachableNotice() {
  const { t } = useTranslation();
  return (
    <Tooltip
      title={t(
        'The timing backend is not responding. What you see may be out of date, and nothing can be saved.',
      )}
    >
      <Box
        role="alert"
        tabIndex={0}
        sx={{ display: 'flex', alignItems: 'center', gap: 0.75, minWidth: 0, color: 'error.light' }}
      >
        <ErrorOutline fontSize="small" />
        <Typography variant="caption" noWrap sx={{ fontWeight: 700 }}>
          {t('Timing backend is not responding')}. {t('If it does not come back, restart TVK.')}
        </Typography>
      </Box>
    </Tooltip>
  );
}
