/*
 * Holds the draft of a team chat message and sends it for one event. The trimmed draft decides
 * whether sending is possible and is also the text that is sent, while the field keeps the raw
 * text. After success the feed and summary queries are refetched, so the new message and total
 * appear; after a failure the draft stays for another attempt.
 */
import { useMutation, useQuery } from '@apollo/client/react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  GetLocalUserInfoDocument,
  GetPexlaActionsFeedDocument,
  GetPexlaActionsSummaryDocument,
  SendPexlaTeamChatMessageDocument,
} from '../../../data/generated/graphql';
import { showErrorToast } from '../../../ui/toasts/toasts';
import { trimmed } from './pexlaActions';
import { draftAfterSending, MAX_MESSAGE_LENGTH } from './raceNotificationsModel';

export function useTeamChat(event_token: string) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState('');
  const user = useQuery(GetLocalUserInfoDocument).data?.getLocalUserInfo;
  const [sendMessage, { loading: isSending }] = useMutation(SendPexlaTeamChatMessageDocument, {
    refetchQueries: [GetPexlaActionsFeedDocument, GetPexlaActionsSummaryDocument],
  });
  const message = draft.trim();
  const canSend = !isSending && message !== '' && message.length <= MAX_MESSAGE_LENGTH;

  async function send(): Promise<void> {
    // Only an overlong message gets an explanation. An empty message, or a second call during
    // sending, ends silently at the next check.
    if (message.length > MAX_MESSAGE_LENGTH) showErrorToast('Team chat message cannot exceed 500 characters');
    if (!canSend) return;
    // Empty name parts are dropped before joining, so no stray space remains. If nothing is left,
    // the translated fallback is used.
    const sender_name =
      [user?.name, user?.lastname].map(trimmed).filter(Boolean).join(' ') || t('Race control');
    try {
      await sendMessage({ variables: { event_token, message, sender_name, checkpoint_token: null } });
      // The user may have typed on during the request. The updater therefore receives the current
      // text of the field, while draft is still the text from when sending began.
      setDraft((field) => draftAfterSending(field, draft));
    } catch (error) {
      showErrorToast(error, 'Failed to send team chat message');
    }
  }

  return { draft, setDraft, canSend, isSending, send };
}

export type TeamChat = ReturnType<typeof useTeamChat>;
