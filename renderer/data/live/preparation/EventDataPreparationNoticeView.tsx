/*
 * Shows a preparation error as a lasting toast whose content stays live. The toast's body
 * subscribes to the notice stored under the state key, so later changes of that notice appear
 * without opening another toast. The function returned to the caller closes it.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import LinearProgress from '@mui/material/LinearProgress';
import Typography from '@mui/material/Typography';
import { closeSnackbar } from 'notistack';
import { useCallback, useSyncExternalStore } from 'react';
import { showLastingNotice } from '../../../ui/toasts/toasts';
import {
  getEventDataPreparationNotice,
  subscribeEventDataPreparationNotice,
  type EventDataPreparationNotice,
} from '../eventDataPreparation';

export function showPreparationError(stateKey: string, fallback: EventDataPreparationNotice): () => void {
  const body = <EventDataPreparationNoticeView stateKey={stateKey} fallback={fallback} />;
  const toast = showLastingNotice(body, { variant: 'error' });
  return () => closeSnackbar(toast);
}

function EventDataPreparationNoticeView({
  stateKey,
  fallback,
}: {
  stateKey: string;
  fallback: EventDataPreparationNotice;
}) {
  // Keeps the same function between renders, because React subscribes again whenever it receives a
  // new one.
  const subscribe = useCallback(
    (listener: () => void) => subscribeEventDataPreparationNotice(stateKey, listener),
    [stateKey],
  );
  // The fallback fills in while the store has no notice for the key. It has to remain the same
  // object between renders, since React compares snapshots by identity.
  const { title, detail, progress, failed, ready } = useSyncExternalStore(
    subscribe,
    () => getEventDataPreparationNotice(stateKey) ?? fallback,
  );
  // The spinner remains after a failure, in the error colour, while the bar disappears. A progress
  // of 0 is a real value and gives an empty bar; only null gives the moving one.
  return (
    <Box sx={{ width: 360, maxWidth: 'calc(100vw - 48px)' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1.25 }}>
        {!ready && (
          <CircularProgress size={16} sx={{ flexShrink: 0, color: failed ? 'error.light' : 'inherit' }} />
        )}
        <Box sx={{ minWidth: 0 }}>
          <Typography variant="body2" noWrap sx={{ fontWeight: 700 }}>
            {title}
          </Typography>
          <Typography variant="caption">{detail}</Typography>
        </Box>
      </Box>
      {!failed && !ready && (
        <LinearProgress
          variant={progress === null ? 'indeterminate' : 'determinate'}
          value={progress ?? 0}
          sx={{ mt: 1, height: 4 }}
        />
      )}
    </Box>
  );
}
