import { useQuery } from '@apollo/client/react';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { formatDistanceToNow } from 'date-fns/formatDistanceToNow';
import { useTranslation } from 'react-i18next';
import type { ScreensServerInfo } from '../../../main/bridge/records';
import { GetScreensSnapshotMetaDocument } from '../../data/generated/graphql';
import { isDesktopApp } from '../../data/runMode';
import { ExternalLink } from './ScreenListEntry';
import { otherServerBasesOf, serverBaseOf } from './screenListModel';

export function ServerLine({ eventToken, server }: { eventToken: string; server: ScreensServerInfo | null }) {
  const { t } = useTranslation();
  const base = serverBaseOf(server);
  const otherBases = otherServerBasesOf(server);
  const desktopCaption =
    server?.host === '127.0.0.1'
      ? t('Available on this computer only')
      : t('Click on the server link to access the screens and kiosks index');
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: 'auto 1fr', columnGap: 1, alignItems: 'baseline' }}>
      <Box
        sx={{
          width: 9,
          height: 9,
          borderRadius: '50%',
          bgcolor: server?.running ? 'success.main' : 'error.main',
        }}
      />
      <Typography variant="body2">
        {t('Screens & kiosks server')}:{' '}
        {base ? <ExternalLink href={`${base}/${eventToken}/`} /> : t('Not available')}
        {!isDesktopApp && <LastSnapshot eventToken={eventToken} />}
      </Typography>
      <Typography variant="caption" color="textSecondary" sx={{ gridColumn: 2 }}>
        {isDesktopApp
          ? desktopCaption
          : t('Windows and macOS only. Generates LAN links, cloud snapshots, and cloud kiosk links.')}
      </Typography>
      {otherBases.length > 0 && (
        <Typography variant="caption" color="textSecondary" sx={{ gridColumn: 2 }}>
          {t('For displays on another network of this computer')}:
          {otherBases.map((otherBase) => (
            <div key={otherBase}>
              <ExternalLink href={`${otherBase}/${eventToken}/`} />
            </div>
          ))}
        </Typography>
      )}
    </Box>
  );
}

/** A separate component, because each poll renders it again. */
function LastSnapshot({ eventToken }: { eventToken: string }) {
  const { t } = useTranslation();
  const { data } = useQuery(GetScreensSnapshotMetaDocument, {
    variables: { event_token: eventToken },
    fetchPolicy: 'no-cache',
    pollInterval: 60_000,
  });
  const updatedAt = Date.parse(data?.getScreensSnapshot?.updated_at ?? '');
  return (
    <Box component="span" sx={{ display: 'block' }}>
      {t('Last cloud snapshot')}:{' '}
      {updatedAt ? formatDistanceToNow(updatedAt, { addSuffix: true }) : t('Never')}
    </Box>
  );
}
