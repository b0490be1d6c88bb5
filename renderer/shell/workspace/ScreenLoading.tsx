import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import { keyframes } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';

const appear = keyframes`to { opacity: 1; }`;

/** Stands in while a screen's code is loading; shows itself only when that takes noticeably long. */
export function ScreenLoading() {
  const { t } = useTranslation();
  return (
    <Box
      role="status"
      aria-label={t('Loading...')}
      sx={{
        display: 'grid',
        placeItems: 'center',
        height: 1,
        opacity: 0,
        animation: `${appear} 200ms 300ms forwards`,
      }}
    >
      <CircularProgress color="inherit" size={32} />
    </Box>
  );
}
