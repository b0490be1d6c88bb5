/*
 * Publishes the results of a race and shows a toast on success. One hook sends the mutation, and
 * the other wraps it in the cooldown and automatic lock of a single race's button.
 */
import { useMutation } from '@apollo/client/react';
import type { PodiumSettings } from '../../domain/results/podiumSettings';
import { showPublicationSuccessToast } from '../../ui/toasts/publicationToast';
import { MakeResultsPublicationWithCoreDocument } from '../generated/graphql';
import { isMutationSuccess, succeeds } from '../mutationResults';
import { usePublicationActionState } from './usePublicationActionState';

/**
 * Neither checks nor starts a cooldown, so a caller that uses this hook directly must limit
 * repeated clicks itself.
 */
export function useResultsPublication(event_token: string) {
  const [makePublication, { loading }] = useMutation(MakeResultsPublicationWithCoreDocument);

  async function publish(race_token: string, { exclude_winners, top_n }: PodiumSettings): Promise<void> {
    const request = makePublication({
      variables: { event_token, race_token, exclude_winners, podium_top_n: top_n },
    });
    const field = 'makeResultsPublicationWithCore';
    if (await succeeds(request, field, isMutationSuccess, 'FailedMakeResultsPublication'))
      showPublicationSuccessToast('notification.resultsPublished');
  }

  return { loading, publish };
}

export function usePublishResults(event_token: string, race_token: string) {
  const state = usePublicationActionState({
    eventToken: event_token,
    raceToken: race_token,
    domain: 'results',
  });
  const publication = useResultsPublication(event_token);

  async function publish(podium: PodiumSettings): Promise<void> {
    if (state.disabled) return;
    // Starts before the request is sent, so the button counts down while the request runs. A
    // failed request does not end the cooldown early: the user still waits the full 30 seconds.
    state.beginManualCooldown();
    await publication.publish(race_token, podium);
  }

  return { ...state, loading: publication.loading, publish };
}
