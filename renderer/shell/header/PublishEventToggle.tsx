/*
 * Renders a small header pill from which the operator starts publishing an event, along with the
 * dialogs for that step. usePublishEvent decides whether publishing is offered and supplies the
 * state that the pill and PublishEventDialogs share, while usePillExpansion decides when the
 * switch beside the icon is unfolded. The switch is never shown as on: flipping it only calls ask,
 * and the pill folds again if ask accepts.
 */
import CampaignOutlined from '@mui/icons-material/CampaignOutlined';
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Collapse from '@mui/material/Collapse';
import IconButton from '@mui/material/IconButton';
import { keyframes } from '@mui/material/styles';
import Switch from '@mui/material/Switch';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { PublishEventDialogs } from '../../event-design/publish-event/PublishEventDialogs';
import { usePublishEvent } from '../../event-design/publish-event/usePublishEvent';
import { usePillExpansion } from './usePillExpansion';

interface PublishEventToggleProps {
  eventToken: string | undefined;
  eventStatus: string | undefined;
}

/**
 * Only the starting state is given, so the browser animates towards the element's normal style.
 */
const dropIn = keyframes`from { opacity: 0; transform: translateY(-12px); }`;
/**
 * The ring spreads from 0 to 14px while it fades out. It plays once, because the animation below
 * sets no repeat count.
 */
const glow = keyframes`
  0% { box-shadow: 0 0 0 0 rgba(255, 167, 38, 0.7); }
  100% { box-shadow: 0 0 0 14px rgba(255, 167, 38, 0); }
`;

/** Shown only for a draft event. */
export function PublishEventToggle({ eventToken, eventStatus }: PublishEventToggleProps) {
  const { t } = useTranslation();
  // The whole object is also handed to PublishEventDialogs, so a request made with the switch is
  // seen by the dialogs.
  const eventPublishing = usePublishEvent(eventToken, eventStatus);
  const { offered, slug, publishing, ask } = eventPublishing;
  const { pill, expanded, setExpanded, markUse } = usePillExpansion(offered, eventToken);
  // This return must stay below the hooks, which have to run on every render. A slug without an
  // offer still renders the dialogs, just without the pill.
  if (!eventToken || (!offered && !slug)) return null;

  return (
    <>
      {offered && (
        <Box
          ref={pill}
          onMouseEnter={markUse}
          onClick={markUse}
          onFocus={markUse}
          sx={{
            display: 'flex',
            alignItems: 'center',
            height: 32,
            borderRadius: 4,
            border: 1,
            borderColor: 'warning.main',
            color: 'warning.main',
            animation: `${dropIn} 320ms, ${glow} 1700ms`,
            '@media (prefers-reduced-motion: reduce)': { animation: 'none' },
          }}
        >
          <Tooltip title={t('Publish to TAVIK Omnivo')}>
            <IconButton
              size="small"
              color="inherit"
              aria-label={t('Publish to TAVIK Omnivo')}
              aria-expanded={expanded}
              onClick={() => setExpanded(!expanded)}
            >
              <CampaignOutlined fontSize="small" />
            </IconButton>
          </Tooltip>
          <Collapse in={expanded} orientation="horizontal" unmountOnExit>
            <Box sx={{ display: 'flex', alignItems: 'center', pr: 0.5, whiteSpace: 'nowrap' }}>
              <Typography variant="body2">{t('Publish event')}</Typography>
              <Switch
                size="small"
                checked={false}
                disabled={publishing}
                slotProps={{ input: { 'aria-label': t('Publish event') } }}
                onChange={() => {
                  // A falsy answer leaves the pill expanded, so the switch stays within reach.
                  if (ask()) setExpanded(false);
                }}
              />
              {publishing && <CircularProgress size={16} color="inherit" />}
            </Box>
          </Collapse>
        </Box>
      )}
      <PublishEventDialogs publishing={eventPublishing} event_token={eventToken} />
    </>
  );
}
