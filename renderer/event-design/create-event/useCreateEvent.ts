/*
 * Holds the state of the new event form and saves it through a GraphQL mutation. save validates
 * the details, adds the company token and access metadata, creates the event, hands the returned
 * token to setEventToken and then closes the dialog. If a request fails, a toast appears and the
 * typed values stay in the open dialog.
 */
import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { authOperations } from '../../data/account/authOperations';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { GetCompanyEventsDocument, NewEventDocument } from '../../data/generated/graphql';
import { credentialsVar, type Credentials } from '../../data/reactiveVars';
import { accessMetadata } from '../../data/session/accessMetadata';
import { showErrorToast } from '../../ui/toasts/toasts';
import {
  emptyEventDetails,
  toNewEvent,
  validateNewEventDetails,
  type NewEventDetails,
} from './createEventModel';

export interface CreateEventDialogProps {
  open: boolean;
  handleClose: () => void;
  credentials: Credentials;
}

const { operations } = authOperations(credentialsVar);

export function useCreateEvent({ open, handleClose, credentials }: CreateEventDialogProps) {
  const { appVersion } = useAppConfiguration();
  const [details, setDetails] = useState<NewEventDetails>(emptyEventDetails);
  const [messages, setMessages] = useState<NewEventDetails>(emptyEventDetails);
  const [wasOpen, setWasOpen] = useState(open);
  // Runs during rendering when `open` changes, so the dialog starts blank without first painting
  // old values, as an effect could. Updating wasOpen makes the condition false in the next pass,
  // which prevents an endless loop.
  if (wasOpen !== open) {
    setWasOpen(open);
    setDetails(emptyEventDetails);
    setMessages(emptyEventDetails);
  }
  const [createEvent, { loading: isSaving }] = useMutation(NewEventDocument, {
    refetchQueries: [GetCompanyEventsDocument],
  });

  function setField(field: keyof NewEventDetails, value: string): void {
    setDetails((current) => ({ ...current, [field]: value }));
    // Removes only the edited field's error. The others stay until the next save.
    setMessages((current) => ({ ...current, [field]: '' }));
  }

  async function save(): Promise<void> {
    const check = validateNewEventDetails(details);
    // Set for valid input too, which clears the messages of an earlier attempt.
    setMessages(check.messages);
    if (!check.isValid) return;

    const newEvent = {
      ...toNewEvent(details),
      company_api_token: credentials.companyApiToken,
      admin_metadata: { created: accessMetadata(appVersion) },
    };
    try {
      const { data } = await createEvent({ variables: { event: newEvent } });
      // An answer without a token counts as a failure although nothing was thrown, so the dialog
      // stays open.
      if (!data?.newEvent) return showErrorToast('');
      await operations.setEventToken(data.newEvent);
      handleClose();
    } catch (error) {
      showErrorToast(error);
    }
  }

  return { details, messages, isSaving, setField, save };
}
