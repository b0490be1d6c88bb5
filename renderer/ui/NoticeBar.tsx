import Alert, { type AlertProps } from '@mui/material/Alert';
import { useTranslation } from 'react-i18next';
import { layout } from './theme/layout';

/** A message between the header and the tabs. Unlike a toast, it stays, and covers no controls. */
export function NoticeBar(props: AlertProps) {
  const { t } = useTranslation();
  return (
    <Alert
      variant="filled"
      closeText={t('Close')}
      sx={{
        ml: `${layout.railWidth}px`,
        // Otherwise, the participant drawer would cover the close button.
        mr: 'var(--tvk-participant-drawer-width, 0px)',
        py: 0,
        borderRadius: 0,
        flexShrink: 0,
        maxHeight: '20vh',
      }}
      {...props}
    />
  );
}
