import ChevronRight from '@mui/icons-material/ChevronRight';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import CircularProgress from '@mui/material/CircularProgress';
import Stack from '@mui/material/Stack';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isDesktopApp } from '../../data/runMode';
import { CloudSyncDialog } from './CloudSyncDialog';
import { SyncStatusChip, syncStatusIcons, syncToneColor } from './SyncStatusChip';
import { useCloudSyncStatus, type CloudSyncStatusProps } from './useCloudSyncStatus';

/** Only the desktop application stores data that needs synchronization. */
export function CloudSyncStatus(props: CloudSyncStatusProps) {
  return isDesktopApp ? <CloudSyncControl {...props} /> : null;
}

function CloudSyncControl(props: CloudSyncStatusProps) {
  const { t } = useTranslation();
  const [detailsOpen, setDetailsOpen] = useState(false);
  const [hovered, setHovered] = useState(false);
  const status = useCloudSyncStatus(props);
  const { state } = status;
  const Icon = syncStatusIcons[state.icon];

  const openDetails = () => {
    setHovered(false);
    setDetailsOpen(true);
  };

  const summary = (
    <Stack spacing={1} sx={{ alignItems: 'flex-start', p: 0.5 }}>
      <Typography sx={{ fontWeight: 600 }}>{t('Cloud sync status')}</Typography>
      <SyncStatusChip state={state} surface="tooltip" />
      {status.tooltipDetail && <Typography variant="body2">{status.tooltipDetail}</Typography>}
      {props.authenticated && !props.sync.sync_disabled && (
        <Typography variant="caption" sx={{ color: 'grey.300' }}>
          {status.connection} · {t('Last completed sync')} {status.lastSync}
        </Typography>
      )}
      <Button
        size="small"
        endIcon={<ChevronRight />}
        onMouseDown={(event) => event.preventDefault()}
        onClick={openDetails}
      >
        {t('View synchronization details')}
      </Button>
    </Stack>
  );

  return (
    <>
      <Tooltip
        title={summary}
        arrow
        disableInteractive={false}
        placement="top"
        leaveDelay={500}
        open={hovered && !detailsOpen}
        onOpen={() => setHovered(true)}
        onClose={() => setHovered(false)}
      >
        <ButtonBase
          aria-label={`${t('Cloud sync status')}: ${state.label}`}
          onClick={openDetails}
          sx={(theme) => ({
            gap: 0.75,
            minWidth: 0,
            maxWidth: { xs: 165, sm: 300, md: 460 },
            px: 0.5,
            borderRadius: 1,
            color: syncToneColor(theme, state.tone, 'footer'),
          })}
        >
          <Icon fontSize="small" />
          {state.busy && (
            <CircularProgress size={12} color="inherit" aria-label={t('Synchronization in progress')} />
          )}
          <Box component="span" role="status" sx={{ minWidth: 0 }}>
            <Typography component="span" variant="caption" noWrap sx={{ display: 'block' }}>
              {state.label}
            </Typography>
          </Box>
        </ButtonBase>
      </Tooltip>
      <CloudSyncDialog
        {...status}
        open={detailsOpen}
        authenticated={props.authenticated}
        onClose={() => setDetailsOpen(false)}
      />
    </>
  );
}
