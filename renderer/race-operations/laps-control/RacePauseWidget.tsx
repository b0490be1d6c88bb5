/*
 * Shows the pauses of a race beside a button that starts or stops one. `useRacePauses` supplies
 * the list, the open pause, the busy flags and the actions, so the components here hold no state
 * of their own. A pause is identified by its `start_ts`, which serves as list key, as argument for
 * deletion and as marker of the row being deleted.
 */
import DeleteIcon from '@mui/icons-material/DeleteOutlined';
import PauseIcon from '@mui/icons-material/PauseRounded';
import PlayIcon from '@mui/icons-material/PlayArrowRounded';
import { alpha, Box, CircularProgress, IconButton, Tooltip, Typography, useTheme } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { RacePause } from '../../domain/generated/records';
import { ToolbarButton } from '../../ui/ToolbarButton';
import { pauseDuration, pauseTime } from './racePauseModel';
import { useRacePauses, type RacePauseProps } from './useRacePauses';

/** Only races with a time limit can be paused. */
export function RacePauseWidget(props: RacePauseProps) {
  const { t } = useTranslation();
  const red = useTheme().palette.error.main;
  const pauses = useRacePauses(props);
  // `shown` can be shorter than the full list, and `hiddenCount` covers the rest. A
  // `blockingReason` of null means that the button may be used.
  const { open, shown, hiddenCount, blockingReason, isSwitching } = pauses;
  const label = open ? t('racePauseWidget.stopPauseButton') : t('racePauseWidget.startPauseButton');

  // The box is 40 high with a border of 1 on both sides, which leaves 38 for the list: exactly two
  // rows of 19, the rest by scrolling. Change these three numbers together. When the button is
  // blocked, its tooltip gives the reason in place of the label, and the span lets the tooltip
  // work on a disabled button.
  return (
    <Box
      role="group"
      aria-label={t('Pauses')}
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: 1,
        height: 40,
        pl: '1px',
        pr: 0.5,
        border: 1,
        borderRadius: 1,
        borderColor: open ? red : 'divider',
        bgcolor: open && alpha(red, 0.15),
      }}
    >
      <Tooltip describeChild title={blockingReason ? t(blockingReason) : label}>
        <span>
          <ToolbarButton
            aria-label={label}
            color={open ? 'error' : 'primary'}
            isBusy={isSwitching}
            disabled={isSwitching || blockingReason !== null}
            onClick={() => void pauses.toggleRacePause()}
          >
            {open ? <PlayIcon /> : <PauseIcon />}
          </ToolbarButton>
        </span>
      </Tooltip>
      <Typography
        variant="caption"
        component="div"
        sx={{ maxHeight: 38, overflow: 'hidden auto', scrollbarGutter: 'stable', color: 'text.secondary' }}
      >
        {shown.length === 0 && t('racePauseWidget.noPauses')}
        {shown.map((pause) => (
          <PauseRow key={pause.start_ts} pause={pause} pauses={pauses} />
        ))}
        {hiddenCount > 0 && t('racePauseWidget.morePauses', { count: hiddenCount })}
      </Typography>
    </Box>
  );
}

function PauseRow({ pause, pauses }: { pause: RacePause; pauses: ReturnType<typeof useRacePauses> }) {
  const { t } = useTranslation();
  // Compares object identity, so `open` must be the same object as the entry in `shown`; a copy
  // would be displayed as an ended pause.
  const isOpen = pause === pauses.open;
  const isDeleting = pauses.deleting === pause.start_ts;
  const start = pauseTime(pause.start_ts);
  // An open pause shows just its start, and its duration runs up to `pauses.now`: started at
  // 10:15:00, it reads 00:01:05 at 10:16:05. Deleting is disabled while a pause is being started
  // or stopped, so the two changes can't be triggered together. The narrowest screens leave out
  // the duration.
  return (
    <Box
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: 1,
        height: 19,
        whiteSpace: 'nowrap',
        fontVariantNumeric: 'tabular-nums',
        ...(isOpen && { color: 'error.light', fontWeight: 700 }),
      }}
    >
      <Box component="span" sx={{ flex: 1 }}>
        {isOpen ? `${t('racePauseWidget.activePause')} • ${start}` : `${start} → ${pauseTime(pause.end_ts)}`}
      </Box>
      <Box component="strong" sx={{ display: { xs: 'none', sm: 'inline' } }}>
        {pauseDuration(pause, pauses.now)}
      </Box>
      <Tooltip describeChild title={t('racePauseWidget.deletePause')}>
        <span>
          <IconButton
            aria-label={t('racePauseWidget.deletePause')}
            disabled={isDeleting || pauses.isSwitching}
            onClick={() => void pauses.deletePause(pause.start_ts!)}
            sx={{ display: 'flex', p: '2px', fontSize: 15 }}
          >
            {isDeleting ? <CircularProgress size={15} color="inherit" /> : <DeleteIcon fontSize="inherit" />}
          </IconButton>
        </span>
      </Tooltip>
    </Box>
  );
}
