/*
 * Draws the player of one recording: the video, notices, playback buttons, a form for jumping to a
 * time and a list of intervals. `useRecordingPlayer` supplies the state and the `playback` object.
 * The parts only read the state and call methods of `playback`, and the result comes back to them
 * as a new state. The status and the messages in the state are also translation keys, so changing
 * their text affects the translations.
 */
import ArrowForward from '@mui/icons-material/ArrowForward';
import InfoOutlined from '@mui/icons-material/InfoOutlined';
import Pause from '@mui/icons-material/Pause';
import PlayArrow from '@mui/icons-material/PlayArrow';
import Replay from '@mui/icons-material/Replay';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { FormEvent, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import {
  formatRecordingDuration,
  formatUtcDateTime,
  parseFootageTimestamp,
} from '../../../domain/formats/footage';
import { DateAndTimeMaskedInput } from '../../../ui/inputs/DateAndTimeMaskedInput';
import {
  estimateVideoUtc,
  footageWarning,
  intervalsOf,
  isLive,
  nextFootageTime,
  type PlayerState,
} from './playerModel';
import type { RecordingPlayback } from './RecordingPlayback';
import { useRecordingPlayer, type RecordingPlayerProps } from './useRecordingPlayer';

/**
 * Playback times are in milliseconds, so this is multiplied by 1000 before it is subtracted.
 */
const REWIND_SECONDS = 15;

interface PartProps {
  state: PlayerState;
  playback: RecordingPlayback;
}

export function VistrelRecordingPlayer(props: RecordingPlayerProps) {
  const { t } = useTranslation();
  const { videoRef, state, playback } = useRecordingPlayer(props);
  // The video element does not depend on `playback`, so `videoRef` is filled on the first render.
  // The controller starts playback by itself, which browsers often block for video with sound, so
  // `muted` matters. With `crossOrigin`, video from another origin is requested by CORS and
  // without cookies. The clock is read during rendering, so the live label can change only when
  // something renders the player again.
  return (
    <Stack spacing={0.75}>
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {t(isLive(state, props.recording, Date.now()) ? 'Live' : 'Replay')} · {t(state.status)}
      </Typography>
      <Box
        component="video"
        ref={videoRef}
        controls
        playsInline
        muted
        crossOrigin="anonymous"
        aria-label={t('Checkpoint video player')}
        sx={{ width: 1, aspectRatio: '16 / 9', bgcolor: 'common.black', borderRadius: 1 }}
      />
      {playback && (
        <>
          <Notices state={state} playback={playback} />
          <Transport state={state} playback={playback} />
          <JumpForm state={state} playback={playback} />
          <Intervals state={state} playback={playback} />
        </>
      )}
    </Stack>
  );
}

function Notices({ state: { error, isBusy, seekAnswer, status, source }, playback }: PartProps) {
  const { t } = useTranslation();
  const warning = footageWarning(seekAnswer);
  // Disabled during a request, because another retry would make the running one outdated and start
  // over.
  const retry = (
    <Button size="small" color="inherit" disabled={isBusy} onClick={() => void playback.retry()}>
      {t('Retry')}
    </Button>
  );
  // An error and a footage warning can appear together. The notice about the end of an interval
  // needs `windowInfo`, which a seek to recorded footage sets. It is missing when the whole
  // recording is played, so reaching the end shows no notice then.
  return (
    <>
      {error && (
        <Alert severity="error" action={retry}>
          {t(error)}
        </Alert>
      )}
      {warning && <Alert severity="warning">{t(warning)}</Alert>}
      {status === 'End of recorded interval' && source?.windowInfo && (
        <Alert severity="info">{t('End of this interval. Select the next footage or return to live.')}</Alert>
      )}
    </>
  );
}

function Transport({ state, playback }: PartProps) {
  const { t } = useTranslation();
  const { status, source, error, isBusy, timeline } = state;
  // Null if no time can be estimated. The rewind button is then disabled, which is why its click
  // handler can use `estimate!`. Rewinding is a seek by time and does not just move the video
  // element: from 12:00:10 it asks for 11:59:55, which may be in other footage or in a gap.
  const estimate = estimateVideoUtc(state);
  // Compared with null below, so that a time of 0 would still show the button.
  const next = nextFootageTime(state);
  // After an error the controller has been stopped and the video element has no source, so the
  // play button is disabled until recovery. The button for the latest footage stays enabled during
  // requests and errors, because `showLatest` drops the running request and clears the error.
  return (
    <>
      <Stack direction="row" sx={{ alignItems: 'baseline', justifyContent: 'space-between' }}>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {t('Estimated video time · UTC')}
        </Typography>
        <Typography
          component="time"
          variant="body2"
          sx={{ fontWeight: 700, fontVariantNumeric: 'tabular-nums' }}
        >
          {formatUtcDateTime(estimate)}
        </Typography>
      </Stack>
      <Stack direction="row" sx={{ alignItems: 'center', flexWrap: 'wrap', gap: 0.5 }}>
        <PlayerButton
          label={t(status === 'Playing' ? 'Pause video' : 'Play video')}
          disabled={!source || error !== null}
          onClick={() => playback.togglePause()}
        >
          {status === 'Playing' ? <Pause /> : <PlayArrow />}
        </PlayerButton>
        <PlayerButton
          label={t('Rewind 15 seconds')}
          disabled={isBusy || estimate === null || error !== null}
          onClick={() => void playback.seek(estimate! - 1000 * REWIND_SECONDS)}
        >
          <Replay fontSize="small" />
          <Typography variant="caption">{REWIND_SECONDS}</Typography>
        </PlayerButton>
        <Button size="small" onClick={() => playback.showLatest()}>
          {t(timeline?.finalized ? 'Latest footage' : 'Return to live')}
        </Button>
        {next !== null && (
          <Button size="small" disabled={isBusy} onClick={() => void playback.seek(next)}>
            {t('Next recorded interval')}
          </Button>
        )}
        <Tooltip
          describeChild
          title={`${t('Playback controls do not affect recording.')} ${t('Video times are recorder estimates. Capture-clock accuracy is not yet calibrated.')}`}
        >
          <IconButton size="small" aria-label={t('Playback information')} sx={{ ml: 'auto' }}>
            <InfoOutlined fontSize="small" />
          </IconButton>
        </Tooltip>
      </Stack>
    </>
  );
}

/**
 * The text is kept in the player's state and not in this form, because a seek or the first
 * timeline also fills it in.
 */
function JumpForm({ state: { jumpText, isBusy }, playback }: PartProps) {
  const { t } = useTranslation();
  function jump(event: FormEvent) {
    // Without this, the browser would submit the form itself and load a page.
    event.preventDefault();
    // The parsed time is passed on unchecked, because `seek` shows an error if it cannot format
    // the time.
    void playback.seek(parseFootageTimestamp(jumpText));
  }
  // The state has a `T` between date and time, and the field shows a space. For example,
  // `2001-01-01T00:05` is shown as `2001-01-01 00:05`, and typing changes it back. Both
  // replacements affect the first match only, so the text must not contain another one before it.
  return (
    <Folding summary={t('Jump to time · UTC')}>
      <Stack
        component="form"
        noValidate
        onSubmit={jump}
        direction="row"
        sx={{ alignItems: 'center', gap: 1, pt: 1.5 }}
      >
        <TextField
          fullWidth
          size="small"
          label={t('Jump to time · UTC')}
          value={jumpText.replace('T', ' ')}
          onChange={(event) => playback.setJumpText(event.target.value.replace(' ', 'T'))}
          slotProps={{ input: { inputComponent: DateAndTimeMaskedInput } }}
        />
        <PlayerButton type="submit" label={t('Go to time')} disabled={isBusy || !jumpText}>
          <ArrowForward />
        </PlayerButton>
      </Stack>
    </Folding>
  );
}

function Intervals({ state: { timeline, isBusy }, playback }: PartProps) {
  const { t } = useTranslation();
  // There is nothing to list until the first timeline has loaded.
  if (!timeline) return null;
  const length = formatRecordingDuration(timeline.recordedSeconds);
  const gaps = t('recordedGaps', { count: timeline.gaps?.length ?? 0 });
  // Gaps can be selected too, and selecting one asks for footage at its start. An interval without
  // a finite start has no time to seek to, so its button is disabled. The index is enough as a key
  // because the rows hold no input of their own.
  return (
    <Folding summary={`${t('Recorded intervals')} · ${length} · ${gaps}`}>
      <Stack sx={{ maxHeight: 160, overflowY: 'auto' }}>
        {intervalsOf(timeline).map(({ startUtcMs, endUtcMs, isGap }, index) => (
          <Button
            key={index}
            size="small"
            disabled={isBusy || !Number.isFinite(startUtcMs)}
            onClick={() => void playback.seek(startUtcMs)}
            sx={{
              justifyContent: 'flex-start',
              typography: 'caption',
              textTransform: 'none',
              color: isGap ? 'warning.main' : undefined,
            }}
          >
            {t(isGap ? 'No footage' : 'Recorded')} · {formatUtcDateTime(startUtcMs)} →{' '}
            {formatUtcDateTime(endUtcMs)}
          </Button>
        ))}
      </Stack>
    </Folding>
  );
}

/**
 * The browser keeps track of whether `details` is open, so frequent state changes during playback
 * do not fold it. The children are rendered even while it is closed.
 */
function Folding({ summary, children }: { summary: string; children: ReactNode }) {
  return (
    <details>
      <Typography component="summary" variant="caption" sx={{ cursor: 'pointer', color: 'text.secondary' }}>
        {summary}
      </Typography>
      {children}
    </details>
  );
}

/**
 * A disabled button sends no pointer events, so the tooltip is attached to the `span` around it
 * and still appears. The icon has no text, so `label` also names the button for screen readers.
 * The caller's properties come last and can replace the size or the name set here.
 */
function PlayerButton({ label, ...button }: IconButtonProps & { label: string }) {
  return (
    <Tooltip describeChild title={label}>
      <span>
        <IconButton size="small" aria-label={label} {...button} />
      </span>
    </Tooltip>
  );
}
