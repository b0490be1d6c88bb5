import CloseRounded from '@mui/icons-material/CloseRounded';
import InfoOutlined from '@mui/icons-material/InfoOutlined';
import TvOutlined from '@mui/icons-material/TvOutlined';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { isDesktopApp } from '../../data/runMode';
import { settings } from '../../settings';
import { DockButton, DockTitleBar } from '../../ui/docks/DockTitleBar';
import { FloatingDock } from '../../ui/docks/FloatingDock';
import { HelpLinkTooltip } from '../../ui/HelpLinkTooltip';
import { layout } from '../../ui/theme/layout';
import { errorText } from '../../ui/toasts/toasts';
import { screenPath } from '../screenPaths';
import { ScreenCreateForm } from './ScreenCreateForm';
import { ScreenListEntry } from './ScreenListEntry';
import { serverBaseOf } from './screenListModel';
import { ServerLine } from './ServerLine';
import { useScreenForm } from './useScreenForm';
import { useScreensManager, useScreensServerInfo } from './useScreensManager';

interface ScreensKiosksManagerProps {
  open: boolean;
  onClose: () => void;
  eventToken: string;
}

const placement = {
  top: 88,
  right: 32,
  width: 520,
  maxWidth: 'calc(100vw - 48px)',
  maxHeight: `calc(100vh - 96px - ${layout.footerHeight}px)`,
  '&:not(:hover) > *': { opacity: 0.9 },
};

/** The form keeps its values when the manager is closed. */
export function ScreensKiosksManager({ open, onClose, eventToken }: ScreensKiosksManagerProps) {
  const { t } = useTranslation();
  const manager = useScreensManager(eventToken, open);
  const form = useScreenForm(manager.event, manager.create);
  const server = useScreensServerInfo(open);
  if (!open) return null;

  const title = t('Screens & kiosks manager');
  return (
    <FloatingDock dockId="screens-manager" label={title} sx={placement}>
      <DockTitleBar
        sx={{ pl: 2, pt: 1 }}
        buttons={
          <>
            <Help />
            <DockButton label={t('Close')} icon={CloseRounded} onClick={onClose} />
          </>
        }
      >
        <TvOutlined />
        <Typography component="h2" sx={{ fontWeight: 700 }}>
          {title}
        </Typography>
      </DockTitleBar>
      <Stack spacing={1.5} sx={{ px: 2, pb: 1.5, overflowY: 'auto' }}>
        <Typography variant="caption" color="textSecondary" sx={{ pb: 0.5 }}>
          {t('Launch and manage live screens and interactive kiosks for spectators and athletes.')}
        </Typography>
        <ScreenCreateForm {...form} />
        <Divider />
        <ScreenList manager={manager} eventToken={eventToken} serverBase={serverBaseOf(server)} />
        <ServerLine eventToken={eventToken} server={server} />
      </Stack>
    </FloatingDock>
  );
}

function Help() {
  const { t } = useTranslation();
  return (
    <HelpLinkTooltip
      arrow
      describeChild
      placement="bottom"
      tooltipContent={t(
        'Screen & Kiosk Manager runs on Windows and macOS. Your race laptop is the source of truth, serving LAN links locally, publishing cloud snapshots for screens, and enabling cloud links for kiosks.',
      )}
      tooltipLink={`${settings.helpUrl}/screens`}
      tooltipLinkText={t('Learn more')}
    >
      <IconButton size="small" aria-label={t('Learn more')}>
        <InfoOutlined sx={{ fontSize: 18 }} />
      </IconButton>
    </HelpLinkTooltip>
  );
}

interface ScreenListProps {
  manager: ReturnType<typeof useScreensManager>;
  eventToken: string;
  serverBase: string;
}

function ScreenList({ manager, eventToken, serverBase }: ScreenListProps) {
  const { t } = useTranslation();
  const { screens, error } = manager;
  const noLanLink = isDesktopApp ? t('Not available') : t('LAN info is not available in the web app.');
  if (error) {
    return (
      <Alert severity="error" action={<Button onClick={() => void manager.reload()}>{t('Retry')}</Button>}>
        {errorText(error)}
      </Alert>
    );
  }

  return (
    <div>
      <Typography component="h3" variant="subtitle2">
        {t('Active screens & kiosks')} ({screens.length})
      </Typography>
      <Typography variant="caption" color="textSecondary">
        {screens.length > 0
          ? t('Click on a screen or kiosk to copy launch details to clipboard.')
          : t('No screens or kiosks launched for this event yet.')}
      </Typography>
      <Box
        component="ul"
        sx={{ display: 'grid', gap: 1, maxHeight: 260, overflowY: 'auto', m: 0, mt: 1, p: 0 }}
      >
        {screens.map((screen) => {
          const token = screen.screen_token;
          const path = screenPath(eventToken, token);
          const lanUrl = serverBase && serverBase + path;
          const cloudUrl = screen.cloud_enabled ? settings.publicScreens.url + path : '';
          return (
            <ScreenListEntry
              key={token}
              screen={screen}
              event={manager.event}
              links={{ lanUrl, lanText: lanUrl || noLanLink, cloudUrl }}
              isSwitching={manager.switching === token}
              onSwitchCloud={() => void manager.switchCloud(screen)}
              onDelete={() => void manager.remove(token)}
            />
          );
        })}
      </Box>
    </div>
  );
}
