import { useReactiveVar } from '@apollo/client/react';
import Box from '@mui/material/Box';
import { memo } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { credentialsVar } from '../../data/reactiveVars';
import { isDesktopApp } from '../../data/runMode';
import { useConnectivity } from '../../data/useConnectivity';
import { lazyComponent } from '../../ui/lazyComponent';
import { layout } from '../../ui/theme/layout';
import { Deferred } from '../Deferred';
import { AutoPublicationIndicator } from './AutoPublicationIndicator';
import { BackendUnreachableNotice } from './BackendUnreachableNotice';
import { CloudSyncStatus } from './CloudSyncStatus';
import { DataChangeNotice } from './DataChangeNotice';
import { NotificationsConnection } from './NotificationsConnection';
import { Reachability } from './Reachability';
import { ReferenceTableItem } from './ReferenceTableItem';
import type { StatusFooterProps } from './statusFooterProps';
import { useIsBackendUnreachable } from './useIsBackendUnreachable';

const AppUpdatesDialog = lazyComponent(() => import('../updates/AppUpdatesDialog'), 'AppUpdatesDialog');

const ConnectorStatusButton = lazyComponent(
  () => import('../connector/ConnectorStatusButton'),
  'ConnectorStatusButton',
);

export const StatusFooter = memo(function StatusFooter(props: StatusFooterProps) {
  const { appVersion, appUpdate, eventConfig } = useAppConfiguration();
  const online = useConnectivity('online');
  const internetStatus = useConnectivity('internetStatus');
  const { isAuthenticated } = useReactiveVar(credentialsVar);
  const isBackendUnreachable = useIsBackendUnreachable();

  return (
    <Box
      component="footer"
      sx={{
        position: 'fixed',
        left: 0,
        right: 0,
        bottom: 0,
        zIndex: 1201,
        boxSizing: 'border-box',
        height: layout.footerHeight,
        px: 1.5,
        display: 'flex',
        alignItems: 'center',
        justifyContent: 'space-between',
        gap: 2,
        bgcolor: 'custom.menuBackground',
        borderTop: 1,
        borderColor: 'divider',
      }}
    >
      <Box
        sx={{
          display: 'flex',
          alignItems: 'center',
          gap: 1.5,
          minWidth: 0,
          overflow: 'clip',
          overflowClipMargin: '6px',
        }}
      >
        <Reachability />
        <NotificationsConnection />
        <Deferred placeholder={<Box sx={{ width: 20, flexShrink: 0 }} />}>
          <ConnectorStatusButton />
        </Deferred>
        {isBackendUnreachable ? (
          <BackendUnreachableNotice />
        ) : (
          <>
            {isDesktopApp && eventConfig && <AutoPublicationIndicator event={eventConfig} />}
            {eventConfig && <ReferenceTableItem event={eventConfig} />}
            <DataChangeNotice {...props} />
            <CloudSyncStatus
              eventToken={eventConfig?.event_token ?? null}
              authenticated={isAuthenticated}
              online={online}
              internetStatus={internetStatus}
              freshSyncPending={props.freshSyncPending}
              freshSyncError={props.freshSyncError}
              sync={syncRecord(props)}
            />
          </>
        )}
      </Box>
      {appVersion && (
        <Deferred>
          <AppUpdatesDialog version={appVersion} state={appUpdate} />
        </Deferred>
      )}
    </Box>
  );
});

function syncRecord(props: StatusFooterProps) {
  return {
    connected: props.connected,
    connecting: props.connecting,
    has_synced: props.hasSynced,
    sync_disabled: props.syncDisabled,
    upload_gate_mode: props.uploadGateMode,
    download_status: props.downloadStatus,
    upload_status: props.uploadStatus,
    download_progress: props.downloadProgress,
    downloaded_ops: props.downloadedOps,
    total_ops: props.totalOps,
    upload_queue_count: props.uploadQueueCount,
    upload_queue_bytes: props.uploadQueueBytes,
    last_sync: props.lastSyncAt,
    download_error: props.downloadError,
    upload_error: props.uploadError,
    error: props.syncError,
  };
}
