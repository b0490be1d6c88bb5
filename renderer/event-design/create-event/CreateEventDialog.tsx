import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import InputAdornment from '@mui/material/InputAdornment';
import Link from '@mui/material/Link';
import Stack from '@mui/material/Stack';
import TextField, { type TextFieldProps } from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DateMaskedInput } from '../../data/DateMaskedInput';
import type { Credentials } from '../../data/reactiveVars';
import { settings } from '../../data/settings';
import { DraggableDialogPaper } from '../../shell/dialogs/DraggableDialogPaper';
import type { NewEventDetails } from './createEventModel';
import { useCreateEvent } from './useCreateEvent';

interface CreateEventDialogProps {
  open: boolean;
  handleClose: () => void;
  credentials: Credentials;
}

const surface = { bgcolor: 'custom.modalBackground' };

/** Starts an event with the few facts that each one needs, and opens it. */
export function CreateEventDialog({ open, handleClose, credentials }: CreateEventDialogProps) {
  return (
    <Dialog
      open={open}
      onClose={handleClose}
      PaperComponent={DraggableDialogPaper}
      aria-labelledby="draggable-dialog-title"
      slotProps={{ paper: { sx: { width: 560, ...surface } } }}
    >
      <CreateEventForm handleClose={handleClose} credentials={credentials} />
    </Dialog>
  );
}

/** Mounted with each opening, so that it always starts empty. */
function CreateEventForm({ handleClose, credentials }: Omit<CreateEventDialogProps, 'open'>) {
  const { t } = useTranslation();
  const { details, messages, isSaving, setField, save } = useCreateEvent(credentials, handleClose);
  const field = (name: keyof NewEventDetails, hint?: string): TextFieldProps => ({
    fullWidth: true,
    name,
    value: details[name],
    error: messages[name] !== '',
    helperText: messages[name] ? t(messages[name]) : hint,
    onChange: (event) => setField(name, event.target.value),
  });
  const icon = (content: ReactNode) => ({
    startAdornment: <InputAdornment position="start">{content}</InputAdornment>,
  });

  return (
    <form noValidate onSubmit={(event) => void save(event)}>
      <DialogTitle id="draggable-dialog-title" sx={{ ...surface, cursor: 'move' }}>
        {t('Create a new event from scratch')}
      </DialogTitle>
      <DialogContent sx={surface}>
        <Typography sx={{ color: 'text.secondary', mb: 3 }}>
          {t('Enter your new event name and date. You can modify this information later.')}{' '}
          <Link
            href={`${settings.helpUrl}/create-event`}
            color="inherit"
            target="_blank"
            rel="noopener noreferrer"
          >
            {t('Learn more')}
          </Link>
        </Typography>
        <Stack spacing={2.5}>
          <TextField label={`${t('Name')} *`} autoFocus {...field('eventName')} />
          <Stack direction={{ xs: 'column', sm: 'row' }} spacing={2.5}>
            <TextField label={t('Edition')} {...field('eventEdition')} />
            <TextField
              label={`${t('Start date')} *`}
              placeholder="DD.MM.YYYY"
              slotProps={{
                input: { inputComponent: DateMaskedInput, ...icon(<CalendarMonthOutlined />) },
              }}
              {...field('eventDate')}
            />
          </Stack>
          <TextField
            label={t('Event location')}
            slotProps={{ input: icon(<PlaceOutlined />) }}
            {...field('eventLocation', t('Optional. Example: Rio de Janeiro, Brazil'))}
          />
        </Stack>
      </DialogContent>
      <DialogActions sx={surface}>
        <Button onClick={handleClose}>{t('Cancel')}</Button>
        <Button type="submit" variant="contained" disabled={isSaving}>
          {isSaving ? (
            <>
              {t('Saving...')}&nbsp;
              <CircularProgress size={18} color="inherit" />
            </>
          ) : (
            t('Save')
          )}
        </Button>
      </DialogActions>
    </form>
  );
}
