/*
 * Shows which steps of publishing an event to the cloud are open, as three buttons with a count, a
 * percentage and a progress bar. The facts decide which steps are open, while the publication
 * hooks supply the busy states and the actions. Participants and results need a published event,
 * so the first step unlocks the others. The progress counts open steps and not finished ones.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import CloudUploadOutlined from '@mui/icons-material/CloudUploadOutlined';
import EventAvailableOutlined from '@mui/icons-material/EventAvailableOutlined';
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import IconButton from '@mui/material/IconButton';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import { alpha, useTheme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { MouseEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { useResultsPublication } from '../../data/publication/usePublishResults';
import { podiumSettingsFromPublication } from '../../domain/results/podiumSettings';
import { PublishEventDialogs } from '../../event-design/publish-event/PublishEventDialogs';
import { usePublishEvent } from '../../event-design/publish-event/usePublishEvent';
import { useParticipantsPublication } from '../../participants/participants-view/usePublishParticipants';
import { areaIcons } from '../../tabs/areaIcons';
import { percentOf } from './guideCardModel';
import type { GuideFacts } from './guideFacts';
import { HelpButton, panelStyle, Tile } from './guideParts';
import { useRacePicker } from './pickers';

/**
 * Describes one button of the row. It accepts clicks only while the step is active, not done and
 * not busy.
 */
interface PublicationStep {
  label: string;
  icon: SvgIconComponent;
  isActive: boolean;
  /**
   * Only the event step sets this. The other steps have no final state, so they can be published
   * again.
   */
  isDone?: boolean;
  isBusy: boolean;
  onClick: (click: MouseEvent<HTMLElement>) => void;
}

export function CloudReadiness({ event_token, facts }: { event_token: string; facts: GuideFacts }) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  const { isPublished, publishableRaces } = facts;
  const event = usePublishEvent(event_token, isPublished ? 'PUBLISHED' : 'DRAFT');
  const participants = useParticipantsPublication(event_token);
  const results = useResultsPublication(event_token);
  // Results are published one race at a time, so the step opens a list of races first. The chosen
  // race also supplies the podium settings for its publication.
  const racePicker = useRacePicker({
    title: t('Publish race results to cloud'),
    races: publishableRaces,
    onChoose: (race) => void results.publish(race.race_token ?? '', podiumSettingsFromPublication(race)),
  });

  // An unpublished event with races and assigned participants opens just the first step. Once it
  // is published, the second step opens too, and the third needs at least one publishable race.
  const steps: PublicationStep[] = [
    {
      label: t('Event'),
      icon: EventAvailableOutlined,
      isActive: facts.has.races,
      isDone: isPublished,
      isBusy: event.publishing,
      onClick: event.confirm,
    },
    {
      label: t('Participants'),
      icon: areaIcons.participants,
      isActive: isPublished && facts.hasAssignedParticipants,
      isBusy: participants.loading,
      // The wrapper keeps the click event from being passed on as the argument.
      onClick: () => void participants.publish(null),
    },
    {
      label: t('Results'),
      icon: areaIcons.results,
      isActive: isPublished && publishableRaces.length > 0,
      isBusy: results.loading,
      onClick: racePicker.pick,
    },
  ];
  // For a published event with races and assigned participants but no publishable race, this is 2
  // of 3.
  const count = steps.filter(({ isActive }) => isActive).length;
  const percent = percentOf(count, steps.length);

  // The race menu and the publish dialogs belong to the hooks above and must stay in this tree, or
  // their buttons would have nothing to show. They are rendered at any stage, whether or not a
  // step is open.
  return (
    <Stack
      component="section"
      aria-label={t('Cloud readiness')}
      sx={{ ...panelStyle(palette.info.main), gap: 0.5, py: 1.5 }}
    >
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1.5 }}>
        <Tile color={palette.info.main}>
          <CloudUploadOutlined />
        </Tile>
        <Box sx={{ flex: 1 }}>
          <Typography component="h3" sx={{ fontWeight: 700 }}>
            {t('Cloud readiness')}
          </Typography>
          <Typography variant="caption" component="p" sx={{ color: 'text.secondary' }}>
            {t('Available {{count}} of {{total}} publication steps', { count, total: steps.length })}
          </Typography>
        </Box>
        <HelpButton page="publishing-in-the-tavik-omnivo/publishing-the-event" />
      </Stack>
      <div>
        <Typography variant="body2" sx={{ textAlign: 'right', fontWeight: 700 }}>
          {percent}%
        </Typography>
        <LinearProgress
          variant="determinate"
          value={percent}
          aria-label={t('Cloud readiness')}
          sx={{ height: 6, borderRadius: 1, '& .MuiLinearProgress-bar': { bgcolor: 'info.light' } }}
        />
      </div>
      <Stack direction="row" sx={{ pt: 0.5 }}>
        {steps.map((step) => (
          <StepButton key={step.label} {...step} />
        ))}
      </Stack>
      {racePicker.menu}
      <PublishEventDialogs publishing={event} event_token={event_token} />
    </Stack>
  );
}

function StepButton({ label, icon: Icon, isActive, isDone = false, isBusy, onClick }: PublicationStep) {
  const { info, text } = useTheme().palette;
  // Done wins over open, and open wins over closed. A done step gets the light info color, an open
  // one the main info color and a closed one the secondary text color.
  const openColor = isActive ? info.main : text.secondary;
  const color = isDone ? info.light : openColor;
  // The fill is the same color, stronger for a done step (0.35) than for the others (0.1). The
  // style is applied again for the disabled state, since Material UI would otherwise grey out a
  // done step, which is disabled.
  const look = { color, border: `1px solid ${color}`, bgcolor: alpha(color, isDone ? 0.35 : 0.1) };
  // A busy button shows a spinner and is disabled, so a second click cannot start the same
  // publication again. The caption is hidden from screen readers because the button already
  // carries the same label.
  return (
    <Stack sx={{ flex: 1, alignItems: 'center', gap: 0.5 }}>
      <IconButton
        aria-label={label}
        disabled={!isActive || isDone || isBusy}
        onClick={onClick}
        sx={{ ...look, '&.Mui-disabled': look }}
      >
        {isBusy ? <CircularProgress size={24} color="inherit" /> : <Icon />}
      </IconButton>
      <Typography variant="caption" aria-hidden sx={{ color }}>
        {label}
      </Typography>
    </Stack>
  );
}
