/*
 * Shows the state of the cloud synchronization, either as the body of a dialog or as a compact
 * embedded block. Both variants draw from one model, which syncPanelModel builds from the
 * subscribed status, the peak size of the upload queue and the translator. A local-only status
 * skips the model and gives at most one line of text. Only the dialog variant adds the mode
 * switch, which sends a mutation and takes the displayed mode from the model.
 */
import { useMutation } from '@apollo/client/react';
import CloudOutlined from '@mui/icons-material/CloudOutlined';
import DownloadOutlined from '@mui/icons-material/DownloadOutlined';
import UploadOutlined from '@mui/icons-material/UploadOutlined';
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { SetPowerSyncUploadGateModeDocument } from '../../data/generated/graphql';
import { useSubscription } from '../../data/live/SubscriptionProvider';
import { syncPanelModel, type SyncTone } from '../../data/live/syncPanelModel';
import { isLocalOnly } from '../../data/live/syncStatus';

type PanelModel = ReturnType<typeof syncPanelModel>;

/**
 * These are theme palette paths, which the sx prop resolves to colors. The Record type makes the
 * compiler demand an entry for each new tone.
 */
const colorOfTone: Record<SyncTone, string> = {
  none: 'text.secondary',
  info: 'info.light',
  success: 'success.light',
  warning: 'warning.main',
  error: 'error.light',
};

/** In the dialog, the panel also has a switch that pauses the synchronization. */
export function CloudSyncStatusPanel({ variant }: { variant: 'dialog' | 'embedded' }) {
  const { t } = useTranslation();
  const { realmSyncStatus } = useSubscription();
  // Stands before the local-only return because React needs the same hooks in the same order on
  // every render.
  const peak = usePeakUploadQueue(realmSyncStatus.upload_queue_count);
  if (isLocalOnly(realmSyncStatus)) {
    const line = `${t('Local only')} • ${t('Events stay on this computer.')}`;
    // The dialog already shows this text above the panel.
    return variant === 'dialog' ? null : <EmbeddedHead line={line} />;
  }
  const model = syncPanelModel(realmSyncStatus, peak, t);
  return variant === 'dialog' ? <DialogPanel {...model} /> : <EmbeddedPanel {...model} />;
}

// The largest size of the upload queue since it was last empty. All panels share this value.
let peakUploadQueueCount: number | null = null;

/**
 * Computes the peak while rendering and stores it afterwards. Queue sizes 5, 8 and 3 give peaks 5,
 * 8 and 8; a size of 0 then gives null, and a following 4 starts again at 4. An unknown size (null
 * or undefined) leaves the peak as it was, so a gap in the status does not reset the progress.
 */
function usePeakUploadQueue(queue: number | null | undefined): number | null {
  let peak = peakUploadQueueCount;
  if (queue === 0) peak = null;
  else if (queue != null) peak = Math.max(peak ?? queue, queue);

  // The shared value is written in an effect and not during rendering, so a render that React
  // discards leaves it alone. Because it lives outside the components, a panel that is closed and
  // opened again continues with the earlier peak.
  useEffect(() => {
    peakUploadQueueCount = peak;
  }, [peak]);
  return peak;
}

/**
 * Spreads the whole model into the error lines and the switch, which pick the fields they need.
 */
function DialogPanel(model: PanelModel) {
  const { t } = useTranslation();
  const { upload, download, connection, lastSync } = model;
  return (
    <Stack spacing={2}>
      <TransferSection icon={<UploadOutlined fontSize="small" />} title={t('Upload')} transfer={upload} />
      <TransferSection
        icon={<DownloadOutlined fontSize="small" />}
        title={t('Download')}
        transfer={download}
      />
      <Line
        left={
          <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
            <Box sx={{ width: 8, height: 8, borderRadius: '50%', bgcolor: colorOfTone[connection.tone] }} />
            <span>{connection.label}</span>
          </Stack>
        }
        right={`${t('Last completed sync')} ${lastSync}`}
      />
      <ErrorLines {...model} />
      <Divider />
      <SyncModeSwitch {...model} />
    </Stack>
  );
}

/**
 * Takes a finished line instead of the model, because the local-only case has no model to offer.
 */
function EmbeddedHead({ line }: { line: string }) {
  const { t } = useTranslation();
  return (
    <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
      <CloudOutlined fontSize="small" />
      <div>
        <Typography variant="body2" sx={{ fontWeight: 700 }}>
          {t('Cloud sync status')}
        </Typography>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {line}
        </Typography>
      </div>
    </Stack>
  );
}

/**
 * Uses the short summary of each transfer, where the dialog shows its state and detail. The grid
 * puts both bars side by side when there is room for two columns of 260 pixels and stacks them
 * otherwise.
 */
function EmbeddedPanel(model: PanelModel) {
  const { t } = useTranslation();
  const { upload, download, connection, lastSync } = model;
  return (
    <Stack spacing={1.5}>
      <EmbeddedHead line={`${connection.label} • ${t('Last completed sync')} ${lastSync}`} />
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: 'repeat(auto-fit, minmax(260px, 1fr))',
          gap: '12px 24px',
        }}
      >
        <div>
          <Line left={t('Upload progress')} right={upload.summary} />
          <Bar {...upload} label={t('Upload progress')} />
        </div>
        <div>
          <Line left={t('Download progress')} right={download.summary} />
          <Bar {...download} label={t('Download progress')} />
        </div>
      </Box>
      <ErrorLines {...model} />
    </Stack>
  );
}

/**
 * The transfer type is taken from the upload part, but the download part is passed here too, so
 * both must keep the same shape.
 */
interface TransferSectionProps {
  icon: ReactNode;
  title: string;
  transfer: PanelModel['upload'];
}

function TransferSection({ icon, title, transfer }: TransferSectionProps) {
  return (
    <div>
      <Line
        left={
          <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
            {icon}
            <strong>{title}</strong>
          </Stack>
        }
        right={<Box sx={{ color: colorOfTone[transfer.tone] }}>{transfer.state}</Box>}
      />
      <Bar {...transfer} label={title} />
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {transfer.detail}
      </Typography>
    </div>
  );
}

function Line({ left, right }: { left: ReactNode; right: ReactNode }) {
  return (
    <Stack direction="row" sx={{ justifyContent: 'space-between', gap: 2, typography: 'body2' }}>
      <div>{left}</div>
      <Box sx={{ textAlign: 'right' }}>{right}</Box>
    </Stack>
  );
}

/**
 * While bar.moving is true, the indeterminate variant animates and ignores the value. Of the
 * tones, only success has its own bar color; the others share the info color and are told apart by
 * the text around the bar.
 */
function Bar({ bar, tone, label }: PanelModel['upload'] & { label: string }) {
  return (
    <LinearProgress
      aria-label={label}
      variant={bar.moving ? 'indeterminate' : 'determinate'}
      value={bar.value}
      color={tone === 'success' ? 'success' : 'info'}
      sx={{ height: 6, borderRadius: 3, my: 0.75 }}
    />
  );
}

/**
 * The support code depends on the errors: with an empty list nothing is drawn, even if a code
 * exists. The error text serves as the React key, so the texts in one list must differ.
 */
function ErrorLines({ errors, supportCode }: PanelModel) {
  const { t } = useTranslation();
  if (errors.length === 0) return null;
  return (
    <div>
      {errors.map(({ text, tone }) => (
        <Typography key={text} variant="body2" sx={{ color: colorOfTone[tone] }}>
          {text}
        </Typography>
      ))}
      {supportCode && (
        <Typography variant="caption" sx={{ userSelect: 'text', overflowWrap: 'anywhere' }}>
          {t('Upload support code')}: {supportCode}
        </Typography>
      )}
    </div>
  );
}

/**
 * The pressed button follows gateMode, with no local copy of the choice. A click therefore shows
 * up only when a model with the new mode arrives.
 */
function SyncModeSwitch({ gateMode, paused }: PanelModel) {
  const { t } = useTranslation();
  const [setMode, { loading }] = useMutation(SetPowerSyncUploadGateModeDocument);

  // An exclusive ToggleButtonGroup reports null when the selected button is clicked again, which
  // the first test drops. The loading test keeps a second change from starting while one is under
  // way.
  function choose(mode: string | null): void {
    // If the change fails, the switch keeps showing the mode that the backend reports.
    if (mode && mode !== gateMode && !loading) setMode({ variables: { mode } }).catch(() => {});
  }

  return (
    <Line
      left={
        <>
          <Typography variant="body2" sx={{ fontWeight: 700 }}>
            {t('Sync mode')}
          </Typography>
          <Typography variant="caption" sx={{ color: 'text.secondary' }}>
            {t(paused ? 'Uploads and downloads are paused' : 'Uploads and downloads stay live')}
          </Typography>
        </>
      }
      right={
        <ToggleButtonGroup
          exclusive
          size="small"
          value={gateMode}
          onChange={(_event, mode: string | null) => choose(mode)}
          disabled={loading}
          aria-label={t('Sync mode')}
        >
          <ToggleButton value="LIVE">{t('Live')}</ToggleButton>
          <ToggleButton value="PAUSED">{t('Pause')}</ToggleButton>
        </ToggleButtonGroup>
      }
    />
  );
}
