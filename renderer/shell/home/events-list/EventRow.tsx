/*
 * Renders one event as a clickable row with its title, date and status, plus a chip if it starts
 * soon. The values come from the list model; the row adds the wording and colours and leaves
 * opening to the caller.
 */
import EventOutlined from '@mui/icons-material/EventOutlined';
import Chip from '@mui/material/Chip';
import ListItemButton from '@mui/material/ListItemButton';
import ListItemIcon from '@mui/material/ListItemIcon';
import ListItemText from '@mui/material/ListItemText';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { format } from 'date-fns';
import { useTranslation } from 'react-i18next';
import type { EventSummary } from '../../../domain/generated/records';
import { eventStartDate, eventStatus, upcomingEventLabel } from './eventsListModel';

export function EventRow({ event, onOpen }: { event: EventSummary; onOpen: () => void }) {
  const { t } = useTranslation();
  const status = eventStatus(event);
  // Colours the icon and the status chip alike; a status other than 'PUBLISHED' counts as needing
  // attention.
  const color = status === 'PUBLISHED' ? 'primary' : 'warning';
  // Without a usable start date the row says 'No date' instead of passing null to format, which
  // would throw.
  const start = eventStartDate(event);
  // The trim removes the space left by a missing edition: 'City Run' with edition null gives 'City
  // Run ' and then 'City Run'.
  const title = `${event.name ?? t('Untitled event')} ${event.edition ?? ''}`.trim();
  // The clock is read on each render. 'Today' gets a filled chip, another label an outlined one.
  const label = upcomingEventLabel(event, new Date());

  return (
    <ListItemButton onClick={onOpen} sx={{ borderRadius: 1.5 }}>
      <ListItemIcon sx={{ minWidth: 44 }}>
        <EventOutlined color={color} />
      </ListItemIcon>
      <ListItemText
        disableTypography
        primary={
          <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
            <Typography noWrap sx={{ fontWeight: 600 }}>
              {title}
            </Typography>
            {label && (
              <Chip
                size="small"
                color="primary"
                variant={label === 'Today' ? 'filled' : 'outlined'}
                label={t(label)}
              />
            )}
          </Stack>
        }
        secondary={
          <Typography variant="body2" sx={{ color: 'text.secondary' }}>
            {start ? format(start, 'd MMM yyyy') : t('No date')}
          </Typography>
        }
      />
      <Chip size="small" color={color} variant="outlined" label={t(status)} sx={{ ml: 2 }} />
    </ListItemButton>
  );
}
