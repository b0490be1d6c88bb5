/*
 * Draws the fixed bar at the top of the page: logo, title, event controls and the menu of quick
 * actions. The home variant shows a plain title; otherwise a skeleton stands in while loading, and
 * EventHead then shows the event's title, status and publishing controls. useHeaderHeight measures
 * the bar and publishes its height, because a fixed bar takes up no room in the page flow. The
 * event's token and status are passed down as undefined when they are null, as the child
 * components expect.
 */
import CloudOutlined from '@mui/icons-material/CloudOutlined';
import Refresh from '@mui/icons-material/Refresh';
import AppBar from '@mui/material/AppBar';
import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import Skeleton from '@mui/material/Skeleton';
import Toolbar from '@mui/material/Toolbar';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import { cloudAccountUrl } from '../../data/publication/publication';
import brandLogoImage from '../../../assets/brandLogoImage.png';
import { AutoPublishToggle } from './AutoPublishToggle';
import { EventStatusChip } from './EventStatusChip';
import { eventTitle } from './eventTitle';
import { PublishEventToggle } from './PublishEventToggle';
import { QuickActionsMenu } from './QuickActionsMenu';
import { useHeaderHeight } from './useHeaderHeight';

interface WorkspaceHeaderProps {
  /**
   * Null and undefined both mean that there is no event. The title then falls back to a fixed
   * text.
   */
  eventData?: EventConfig | null;
  /** True only while there is no data yet. */
  loading?: boolean;
  /** True only if there is no data. */
  error?: boolean;
  /**
   * The retry button appears only if this is given and error is set.
   */
  onRetry?: () => void;
  /**
   * Handed on to QuickActionsMenu, which drops its entry for screens when this is missing.
   */
  onOpenScreenManager?: () => void;
  /**
   * With 'home', the loading, error and onRetry props have no effect, since neither the skeleton
   * nor EventHead is rendered.
   */
  variant?: 'event' | 'home';
  /** The title of the home page. */
  title?: string;
  /**
   * Leaves out the whole menu, including its sign-out entry.
   */
  hideMenu?: boolean;
}

export function WorkspaceHeader({
  eventData = null,
  loading = false,
  error = false,
  onRetry,
  onOpenScreenManager,
  variant = 'event',
  title,
  hideMenu = false,
}: WorkspaceHeaderProps) {
  const { t } = useTranslation();
  const bar = useRef<HTMLElement>(null);
  // The hook reads the ref in a layout effect and expects an element there, so AppBar has to be
  // rendered on every path.
  useHeaderHeight(bar);

  return (
    <AppBar
      ref={bar}
      position="fixed"
      elevation={0}
      sx={{ bgcolor: 'custom.menuBackground', borderBottom: 1, borderColor: 'divider', zIndex: 1203 }}
    >
      <Toolbar sx={{ gap: 1.5, px: { xs: 1, sm: 1 } }}>
        <Box
          component="img"
          src={brandLogoImage}
          alt={t('Tavik logo')}
          sx={{ height: 36, maxWidth: 36, objectFit: 'contain', flexShrink: 0 }}
        />
        {variant === 'home' ? (
          <Title>{title || t('TAVIK Korvel')}</Title>
        ) : loading ? (
          <Skeleton width={260} height={32} aria-label={t('Loading...')} />
        ) : (
          <EventHead event={eventData} error={error} onRetry={onRetry} />
        )}
        <Box sx={{ flex: 1 }} />
        {!hideMenu && (
          <QuickActionsMenu
            eventToken={eventData?.event_token ?? undefined}
            eventStatus={eventData?.status ?? undefined}
            onOpenScreenManager={onOpenScreenManager}
          />
        )}
      </Toolbar>
    </AppBar>
  );
}

/**
 * Takes a plain string because the text is also used as the title attribute, which shows it in
 * full when noWrap cuts it off. A minWidth of 0 lets the heading shrink inside the flex toolbar
 * instead of pushing the controls out.
 */
function Title({ children }: { children: string }) {
  return (
    <Typography
      component="h1"
      noWrap
      title={children}
      sx={{ fontSize: '1.125rem', fontWeight: 700, minWidth: 0 }}
    >
      {children}
    </Typography>
  );
}

interface EventHeadProps {
  event: EventConfig | null;
  /**
   * Chooses between the two fallback titles and allows the retry button. A title from the event
   * itself takes precedence over both texts.
   */
  error: boolean;
  onRetry?: () => void;
}

/**
 * Returns a fragment, so its parts become direct flex items of the toolbar and share its gap. For
 * a null event the status is undefined, and the chip and the cloud link are left out.
 */
function EventHead({ event, error, onRetry }: EventHeadProps) {
  const { t } = useTranslation();
  const eventToken = event?.event_token ?? undefined;
  const status = event?.status ?? undefined;
  return (
    <>
      <Title>{eventTitle(event) || t(error ? 'Unable to load event' : 'Untitled event')}</Title>
      {error && onRetry && (
        <Tooltip title={t('Retry')}>
          <IconButton size="small" aria-label={t('Retry')} onClick={onRetry}>
            <Refresh fontSize="small" />
          </IconButton>
        </Tooltip>
      )}
      {status && <EventStatusChip status={status} />}
      <PublishEventToggle eventToken={eventToken} eventStatus={status} />
      <AutoPublishToggle
        eventToken={eventToken}
        eventStatus={status}
        publicationAutoUpdate={event?.publication_auto_update}
      />
      {status === 'PUBLISHED' && (
        <Tooltip title={t('Open in your cloud account')}>
          <IconButton
            size="small"
            href={cloudAccountUrl(`/event/${eventToken}`)}
            target="_blank"
            rel="noopener noreferrer"
            aria-label={t('Open in your cloud account')}
          >
            <CloudOutlined fontSize="small" />
          </IconButton>
        </Tooltip>
      )}
    </>
  );
}
