/*
 * Shows the events of an account under a heading, with filter buttons and a search field.
 * useEventsList supplies the data, the filter state and the actions; this code turns them into a
 * view. The controls stay visible in each state, while the box below switches between an error, a
 * spinner, an empty notice and the rows. Choosing a filter or typing a search goes back to the
 * hook, which answers with a new set of shown events.
 */
import SearchIcon from '@mui/icons-material/Search';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import InputAdornment from '@mui/material/InputAdornment';
import List from '@mui/material/List';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import Typography from '@mui/material/Typography';
import { useMemo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { Credentials } from '../../../data/reactiveVars';
import { settings } from '../../../settings';
import { EventRow } from './EventRow';
import { EVENT_FILTERS, eventsHeading, type EventFilter } from './eventsListModel';
import { NoEvents } from './NoEvents';
import { useEventsList, type EventsSource } from './useEventsList';

/**
 * The token is left out because it is taken from the credentials, so callers cannot pass two that
 * differ.
 */
interface HomeEventsListProps extends Omit<EventsSource, 'companyApiToken'> {
  credentials: Credentials;
  onOpenNewEvent: () => void;
}

/** Only the list scrolls, not the whole page. */
const LIST_HEIGHT = 'clamp(180px, 100vh - 640px, 440px)';

/**
 * What remains in source, such as requireFreshDownload and its callback, goes to the hook
 * unchanged.
 */
export function HomeEventsList({ credentials, onOpenNewEvent, ...source }: HomeEventsListProps) {
  const { t } = useTranslation();
  const list = useEventsList({ companyApiToken: credentials.companyApiToken, ...source });
  const { events } = list;
  // Built from all events, not the shown ones, so filtering or searching does not change the
  // heading. The date is read again when events changes.
  const heading = useMemo(() => eventsHeading(events, new Date()), [events]);

  // The list box takes what a window leaves after 640px, within limits: a height of 900px gives
  // 260px, below 820px it stays at 180px and above 1080px at 440px.
  return (
    <Stack spacing={2.5}>
      <Stack spacing={0.75}>
        <Typography variant="h5" component="h1" sx={{ fontWeight: 700 }}>
          {t(heading.title)}
        </Typography>
        <Typography sx={{ color: 'text.secondary' }}>{t(heading.tagline)}</Typography>
      </Stack>

      <Stack direction={{ xs: 'column', sm: 'row' }} spacing={2} sx={{ alignItems: { sm: 'center' } }}>
        <ToggleButtonGroup
          exclusive
          size="small"
          value={list.filter}
          onChange={(_, next: EventFilter | null) => next && list.setFilter(next)}
        >
          {EVENT_FILTERS.map((filter) => {
            // Null means that there is no count to show. The comparison is with null and not with
            // a falsy value, so a count of zero still appears as (0).
            const count = list.countOf(filter);
            return (
              <ToggleButton key={filter} value={filter} sx={{ px: 1.5, whiteSpace: 'nowrap' }}>
                {t(filter)}
                {count !== null && ` (${count})`}
              </ToggleButton>
            );
          })}
        </ToggleButtonGroup>
        <TextField
          fullWidth
          size="small"
          type="search"
          name="tvk-event-search"
          placeholder={t('Search events')}
          value={list.search}
          onChange={(event) => list.setSearch(event.target.value)}
          autoComplete="off"
          slotProps={{
            htmlInput: { 'aria-label': t('Search events'), 'data-1p-ignore': true, 'data-lpignore': true },
            input: {
              startAdornment: (
                <InputAdornment position="start">
                  <SearchIcon />
                </InputAdornment>
              ),
            },
          }}
        />
      </Stack>

      <Box sx={{ height: LIST_HEIGHT, overflowY: 'auto' }}>
        <Events {...list} onOpenNewEvent={onOpenNewEvent} />
      </Box>
    </Stack>
  );
}

/**
 * Derived from the hook, so a field added there reaches Events without a change here.
 */
interface EventsProps extends ReturnType<typeof useEventsList> {
  onOpenNewEvent: () => void;
}

/**
 * The order of the checks matters: a failure wins over loading, and both come before the empty
 * case, so that an unfinished load is not reported as "no events".
 */
function Events({ onOpenNewEvent, events, shownEvents, ...list }: EventsProps) {
  const { t } = useTranslation();
  // A refused request gets an extra hint if settings.usesStandIn is set; the retry button appears
  // for each failure.
  if (list.hasFailed) {
    return (
      <Centred>
        <Typography role="alert" sx={{ color: 'error.light' }}>
          {t('Unable to load events')}
        </Typography>
        {list.isRefused && settings.usesStandIn && (
          <Typography sx={{ maxWidth: 480, textAlign: 'center', color: 'text.secondary' }}>
            {t(
              'The web app shows only the account that is open in TVK on this computer. Sign in there with this account.',
            )}
          </Typography>
        )}
        <Button onClick={list.reload}>{t('Retry')}</Button>
      </Centred>
    );
  }
  if (list.isLoading) {
    return (
      <Centred>
        <CircularProgress />
        <Typography role="status" sx={{ color: 'text.secondary' }}>
          {t(list.isPreparing ? 'Preparing downloaded data…' : 'Loading events')}
        </Typography>
      </Centred>
    );
  }
  if (shownEvents.length === 0) {
    // The offer to create a first event appears when the account has none. With four events and a
    // search that matches none of them, onCreate is undefined and the plain notice is shown.
    return <NoEvents onCreate={events.length === 0 ? onOpenNewEvent : undefined} />;
  }
  // The token serves as the row key and as the argument for opening, so each shown event must have
  // one; the exclamation mark merely tells the compiler so.
  return (
    <List component="div" disablePadding>
      {shownEvents.map((event) => (
        <EventRow
          key={event.event_token}
          event={event}
          onOpen={() => void list.openEvent(event.event_token!)}
        />
      ))}
    </List>
  );
}

/**
 * A height of 1 means 100% in sx, so the content is centred in the whole list box and not just at
 * its top.
 */
function Centred({ children }: { children: ReactNode }) {
  return (
    <Stack spacing={2} sx={{ height: 1, alignItems: 'center', justifyContent: 'center' }}>
      {children}
    </Stack>
  );
}
