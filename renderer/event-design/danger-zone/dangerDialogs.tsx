/*
 * Contains the dialogs that collect what an action on a whole event needs before it starts: a
 * typed confirmation for deleting and resetting, new details for cloning and a name for exporting.
 * They share the frame of EventActionDialog and pass their result to handleAccept without doing
 * the work themselves. The typed text is local state, so it is lost when the parent unmounts the
 * dialog.
 */
import FormControlLabel from '@mui/material/FormControlLabel';
import Switch from '@mui/material/Switch';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { applyNameCase } from '../../domain/formats/nameCase';
import {
  emptyEventDetails,
  validateNewEventDetails,
  type NewEventDetails,
} from '../create-event/createEventModel';
import { EventDetailsFields } from '../create-event/EventDetailsFields';
import { EventActionDialog } from './EventActionDialog';

/**
 * The parent controls both progress and visibility. Accepting does not close a dialog, so the
 * parent has to unmount it when the action is done.
 */
interface DialogProps {
  isLoading: boolean;
  handleClose: () => void;
}

interface ConfirmByNameProps extends DialogProps {
  /**
   * The name that the operator has to type before the action can be accepted.
   */
  eventName: string;
  handleAccept: () => void;
}

/**
 * Supplies only the texts. The check of the typed name is in ConfirmByName, which the reset dialog
 * uses too.
 */
export function DeleteEventDialog(props: ConfirmByNameProps) {
  const { t } = useTranslation();
  return (
    <ConfirmByName
      {...props}
      title={t('Do you really want to DELETE the event?')}
      operation={t(
        'This operation will remove the event and all related participants, passings and publications information. This operation is permanent and cannot be undone.',
      )}
    />
  );
}

export function ResetEventDialog(props: ConfirmByNameProps) {
  const { t } = useTranslation();
  return (
    <ConfirmByName
      {...props}
      title={t('Do you really want to RESET the event?')}
      operation={t(
        'This operation will delete all passings, participants and results publications and reset participants status to NOT_STARTED. This operation is permanent and cannot be undone.',
      )}
    />
  );
}

/** The page shows repeated spaces as one, so the operator cannot know how many to type. */
const withSingleSpaces = (name: string) => applyNameCase(name, 'NONE');

/**
 * Enables "Accept" only when the typed name matches the event's name. Both sides are normalized
 * first, so 'City Run' also matches a name that was stored with two spaces between the words.
 * Empty input is refused separately, because it would otherwise match an event whose name is
 * empty.
 */
function ConfirmByName({
  eventName,
  operation,
  handleAccept,
  ...frame
}: ConfirmByNameProps & { title: string; operation: string }) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const accept = () => {
    // Emptying the field disables "Accept" again, so another attempt needs the name typed anew.
    setTyped('');
    handleAccept();
  };
  return (
    <EventActionDialog
      {...frame}
      width={460}
      tone="error"
      acceptLabel={t('Accept')}
      canAccept={typed !== '' && withSingleSpaces(typed) === withSingleSpaces(eventName)}
      handleAccept={accept}
    >
      <Typography sx={{ color: 'error.light' }}>{operation}</Typography>
      <Typography sx={{ color: 'error.light' }}>{t("To proceed, type the event's name below:")}</Typography>
      <TextField
        autoFocus
        variant="outlined"
        label={t('Enter event name')}
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
      />
    </EventActionDialog>
  );
}

interface CloneEventDialogProps extends DialogProps {
  /**
   * Called only with valid details, but they are passed as typed: validation trims the name for
   * its checks and does not change it here.
   */
  handleAccept: (newEvent: NewEventDetails, copyParticipants: boolean) => void;
}

export function CloneEventDialog({ handleAccept, ...frame }: CloneEventDialogProps) {
  const { t } = useTranslation();
  // The form below has no location field, so eventLocation keeps its empty string.
  const [details, setDetails] = useState(emptyEventDetails);
  const [messages, setMessages] = useState(emptyEventDetails);
  const [copyParticipants, setCopyParticipants] = useState(false);

  // Updates the value and removes that field's message, leaving the errors of the other fields in
  // place until the next attempt.
  function setField(name: keyof NewEventDetails, value: string): void {
    setDetails((before) => ({ ...before, [name]: value }));
    setMessages((before) => ({ ...before, [name]: '' }));
  }

  // The button is not disabled for bad input here; the check runs on accepting. With the name 'ab'
  // and the date '31.04.2025', both messages appear together and handleAccept is not called.
  function accept(): void {
    const found = validateNewEventDetails(details);
    setMessages(found.messages);
    if (found.isValid) handleAccept(details, copyParticipants);
  }

  return (
    <EventActionDialog
      {...frame}
      width={560}
      title={t('Do you want to make a copy of the current event?')}
      acceptLabel={t('Clone')}
      handleAccept={accept}
    >
      <Typography>
        {t(
          'This operation will make a copy of the current event structure. Devices assignations will not be copied.',
        )}
      </Typography>
      <Typography>{t('To proceed, enter the new event details below:')}</Typography>
      <EventDetailsFields details={details} messages={messages} setField={setField} />
      <FormControlLabel
        label={t('Copy also the registered participants to the new event')}
        control={<Switch checked={copyParticipants} onChange={(_event, isOn) => setCopyParticipants(isOn)} />}
      />
    </EventActionDialog>
  );
}

interface ExportEventDialogProps extends DialogProps {
  defaultName: string;
  handleAccept: (name: string) => void;
}

/**
 * A name of spaces only disables the button, and the accepted name is trimmed: ' City Run ' is
 * passed on as 'City Run'.
 */
export function ExportEventDialog({ defaultName, handleAccept, ...frame }: ExportEventDialogProps) {
  const { t } = useTranslation();
  // The default is read only on mounting, so a later change of the prop does not overwrite what
  // the operator has typed.
  const [name, setName] = useState(defaultName);
  return (
    <EventActionDialog
      {...frame}
      width={480}
      tone="warning"
      title={t('Export event to file')}
      acceptLabel={t('Export')}
      canAccept={name.trim() !== ''}
      handleAccept={() => handleAccept(name.trim())}
    >
      <Typography>
        {t(
          'The exported event will include all participants and passings. Devices assigned to the event are not copied.',
        )}
      </Typography>
      <Typography>{t('Set a name for the exported event:')}</Typography>
      <TextField
        autoFocus
        variant="outlined"
        label={t('Event name')}
        value={name}
        onChange={({ target }) => setName(target.value)}
      />
    </EventActionDialog>
  );
}
