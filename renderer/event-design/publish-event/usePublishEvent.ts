import { skipToken, useMutation, useQuery } from '@apollo/client/react';
import { useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { GetRacesListDocument, PublishEventDocument } from '../../data/generated/graphql';
import { isMutationSuccess, parseJsonObject } from '../../data/mutationResults';
import { uiStateVar } from '../../data/reactiveVars';
import { useSaveEventConfiguration } from '../../data/useSaveEventConfiguration';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { hasUnsavedSettings } from '../event-settings/eventSettingsModel';

interface PublishResult {
  description?: string;
  /** Why the event was not published, as a message for the operator. */
  details?: string;
  /** The event's name in its public link. */
  payload?: string | null;
}

export function usePublishEvent(
  eventToken: string | undefined,
  eventStatus: string | undefined,
  onStatusSaved?: () => void,
) {
  const { eventConfig } = useAppConfiguration();
  const [published, setPublished] = useState<{ eventToken?: string; slug: string | null }>({ slug: null });
  const [confirming, setConfirming] = useState(false);
  const [publishEvent, { loading }] = useMutation(PublishEventDocument);
  const { save, saving } = useSaveEventConfiguration();

  const publishedHere = eventToken !== undefined && published.eventToken === eventToken;
  const offered = Boolean(eventToken) && eventStatus === 'DRAFT' && !publishedHere;
  const races = useQuery(
    GetRacesListDocument,
    offered && eventToken
      ? { variables: { event_token: eventToken, include_all: false }, fetchPolicy: 'cache-and-network' }
      : skipToken,
  );

  /** Returns false if the event has no race. */
  function ask(): boolean {
    const hasRace = (races.data?.getRacesList?.length ?? 0) > 0;
    if (hasRace) return confirm();
    showInfoToast('You must have at least one race created to publish the event');
    return false;
  }

  /** Like `ask`, for callers that have already checked that there are races. */
  function confirm(): boolean {
    // Publishing locks the name, edition and start date, so changes to them have to be saved first.
    const isSaved = !hasUnsavedSettings(uiStateVar(), eventConfig);
    if (isSaved) setConfirming(true);
    else showInfoToast('Save your changes in the settings first');
    return isSaved;
  }

  async function publish(): Promise<void> {
    if (!eventToken) return;
    try {
      const { data } = await publishEvent({ variables: { event_token: eventToken } });
      const answer = readResult(data?.publishEvent);
      if (!isMutationSuccess(answer.description)) {
        return showErrorToast(answer.details ?? '', 'Failed to publish event');
      }
      setPublished({ eventToken, slug: answer.payload || null });
      showSuccessToast('Event successfully published');
      if (await save(eventToken, { status: 'PUBLISHED' })) onStatusSaved?.();
      setConfirming(false);
    } catch (error) {
      showErrorToast(error);
    }
  }

  return {
    offered,
    /** The status of an event that was published here may not have been refetched yet. */
    isPublished: eventStatus === 'PUBLISHED' || publishedHere,
    slug: publishedHere ? published.slug : null,
    publishing: loading || saving,
    confirming,
    ask,
    confirm,
    publish,
    cancel: () => setConfirming(false),
  };
}

export type EventPublishing = ReturnType<typeof usePublishEvent>;

function readResult(value: unknown): PublishResult {
  const answer = parseJsonObject<PublishResult>(value);
  if (!answer) throw new Error(String(value ?? ''));
  return answer;
}
