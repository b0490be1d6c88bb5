import Alert, { type AlertProps } from '@mui/material/Alert';
import { useTranslation } from 'react-i18next';
import { layout } from './theme/layout';

/**
 * A message between the header and the tabs. Unlike a toast, it does not disappear automatically, and it covers no
 * dock, menu or button.
 */
export function NoticeBar(props: AlertProps) {
  const { t } = useTranslation();
  return (
    <Alert
      variant="filled"
      closeText={t('Close')}
      sx={{
        ml: `${layout.railWidth}px`,
        // Keeps the message to the left of the participant drawer. Otherwise, the drawer would cover the close button.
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
