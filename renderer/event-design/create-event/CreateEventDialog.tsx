/*
 * Draws the form for a new event inside the shared dialog frame and keeps no state of its own.
 * useCreateEvent supplies the values, messages and handlers, and submitting runs its save, which
 * closes the dialog only after the event has been created.
 */
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { EventDetailsFields } from './EventDetailsFields';
import { useCreateEvent, type CreateEventDialogProps } from './useCreateEvent';

export function CreateEventDialog(props: CreateEventDialogProps) {
  const { t } = useTranslation();
  // The hook gets all the props because it also watches `open`, to clear the form.
  const { details, messages, isSaving, setField, save } = useCreateEvent(props);

  return (
    <FormDialog
      open={props.open}
      title={t('Create a new event from scratch')}
      width={560}
      onClose={props.handleClose}
      onSubmit={save}
      saving={isSaving}
    >
      <Typography sx={{ color: 'text.secondary', mb: 3 }}>
        {t('Enter your new event name and date. You can modify this information later.')}{' '}
        <LearnMore page="create-event" />
      </Typography>
      <EventDetailsFields details={details} messages={messages} setField={setField} withLocation />
    </FormDialog>
  );
}
