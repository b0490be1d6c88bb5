import { useMutation } from '@apollo/client/react';
import { useState, type FormEvent } from 'react';
import { NewEventDocument } from '../../data/generated/graphql';
import { credentialsVar, type Credentials } from '../../data/reactiveVars';
import { accessMetadata } from '../../data/session/accessMetadata';
import { authOperations } from '../../data/session/authOperations';
import { showErrorToast } from '../../data/toasts';
import { useAppConfiguration } from '../../shell/AppConfigurationProvider';
import {
  emptyEventDetails,
  toNewEvent,
  validateNewEventDetails,
  type NewEventDetails,
} from './createEventModel';

const { operations } = authOperations(credentialsVar);

export function useCreateEvent(credentials: Credentials, close: () => void) {
  const { appVersion } = useAppConfiguration();
  const [details, setDetails] = useState<NewEventDetails>(emptyEventDetails);
  const [messages, setMessages] = useState<NewEventDetails>(emptyEventDetails);
  const [createEvent, { loading: isSaving }] = useMutation(NewEventDocument, {
    refetchQueries: ['GetCompanyEvents'],
  });

  function setField(field: keyof NewEventDetails, value: string): void {
    setDetails((current) => ({ ...current, [field]: value }));
    setMessages((current) => ({ ...current, [field]: '' }));
  }

  async function save(event: FormEvent): Promise<void> {
    event.preventDefault();
    const check = validateNewEventDetails(details);
    setMessages(check.messages);
    if (!check.isValid) return;

    const newEvent = {
      ...toNewEvent(details),
      company_api_token: credentials.companyApiToken,
      admin_metadata: { created: accessMetadata(appVersion) },
    };
    try {
      const { data } = await createEvent({ variables: { event: newEvent } });
      if (!data?.newEvent) return showErrorToast('');
      await operations.setEventToken(data.newEvent);
      close();
    } catch (error) {
      showErrorToast(error);
    }
  }

  return { details, messages, isSaving, setField, save };
}
