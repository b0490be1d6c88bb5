import { useApolloClient } from '@apollo/client/react';
import { useRef, useState } from 'react';
import { PreviewShareEventAsAdminDocument, ShareEventAsAdminDocument } from '../../data/generated/graphql';
import { credentialsVar } from '../../data/reactiveVars';
import { errorText, showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { shareOptionsOf, shareProblems, type ShareEventPreview, type ShareForm } from './dangerZoneModel';
import { switchToEvent } from './switchToEvent';

export interface ShareEventProps {
  eventToken: string;
  defaultEventName: string;
  handleClose: () => void;
}

/** Shares exactly the copy of the event that was previewed. */
export function useShareEvent({ eventToken: event_token, defaultEventName, handleClose }: ShareEventProps) {
  const client = useApolloClient();
  const [form, setForm] = useState<ShareForm>({
    destinationEmail: '',
    eventName: defaultEventName,
    include_participants: true,
    include_passings: true,
    include_chip_bib_references: true,
    include_pexla_actions: true,
  });
  const [messages, setMessages] = useState({ destinationEmail: '', eventName: '' });
  const [preview, setPreview] = useState<ShareEventPreview | null>(null);
  const [failure, setFailure] = useState('');
  const [isLoading, setLoading] = useState(false);
  /** Increases with every edit of the form, so that previews of older versions are ignored. */
  const formVersion = useRef(0);

  function change(changes: Partial<ShareForm>): void {
    formVersion.current += 1;
    setForm((before) => ({ ...before, ...changes }));
    setMessages((before) => ({
      destinationEmail: 'destinationEmail' in changes ? '' : before.destinationEmail,
      eventName: 'eventName' in changes ? '' : before.eventName,
    }));
    setPreview(null);
  }

  async function loadPreview(): Promise<void> {
    const version = formVersion.current;
    const destination_email = form.destinationEmail.trim().toLowerCase();
    const variables = {
      event_token,
      destination_email,
      event_name: form.eventName.trim(),
      options: shareOptionsOf(form),
    };
    setFailure('');
    try {
      const { data } = await client.query({
        query: PreviewShareEventAsAdminDocument,
        variables,
        fetchPolicy: 'no-cache',
      });
      if (version === formVersion.current) setPreview(data?.previewShareEventAsAdmin ?? null);
    } catch (error) {
      if (version === formVersion.current) setFailure(errorText(error, 'Failed to load share preview'));
    }
  }

  async function share({ destination_user, copied_event_name, options }: ShareEventPreview): Promise<void> {
    const event_name = (copied_event_name || form.eventName).trim();
    const destination_email = destination_user?.email?.trim().toLowerCase() ?? '';
    const variables = {
      event_token,
      destination_email,
      event_name,
      options: options ? shareOptionsOf(options) : null,
    };
    const { data } = await client.mutate({ mutation: ShareEventAsAdminDocument, variables });
    const eventToken = data?.shareEventAsAdmin;
    if (!eventToken) throw new Error();

    showSuccessToast('Event shared successfully as', `"${event_name}"`);
    handleClose();
    if (destination_user?.company_api_token === credentialsVar().companyApiToken)
      await switchToEvent(eventToken);
    else showInfoToast('Shared event token: {{eventToken}}', { eventToken });
  }

  function accept(): void {
    const found = shareProblems(form);
    setMessages(found);
    if (found.destinationEmail || found.eventName) return;
    setLoading(true);
    void (preview ? share(preview) : loadPreview()).catch(showErrorToast).finally(() => setLoading(false));
  }

  return { form, messages, preview, failure, isLoading, change, accept };
}
