import { useMutation } from '@apollo/client/react';
import { MakeAthletesPublicationWithCoreDocument } from '../../data/generated/graphql';
import { isMutationSuccess, succeeds } from '../../data/mutationResults';
import { usePublicationActionState } from '../../data/publication/usePublicationActionState';
import { showPublicationSuccessToast } from '../../ui/toasts/publicationToast';

export function useParticipantsPublication(event_token: string) {
  const [makePublication, { loading }] = useMutation(MakeAthletesPublicationWithCoreDocument);

  async function publish(race_token: string | null): Promise<void> {
    const request = makePublication({ variables: { event_token, race_token } });
    const field = 'makeAthletesPublicationWithCore';
    if (await succeeds(request, field, isMutationSuccess, 'FailedMakeAthletesPublication'))
      showPublicationSuccessToast('notification.participantsPublished');
  }

  return { loading, publish };
}

/** After each use, the operator has to wait before publishing again. */
export function usePublishParticipants(event_token: string, raceToken: string) {
  const race_token = raceToken || null;
  const state = usePublicationActionState({
    eventToken: event_token,
    raceToken: race_token,
    domain: 'participants',
  });
  const publication = useParticipantsPublication(event_token);

  async function publish(): Promise<void> {
    if (state.disabled) return;
    state.beginManualCooldown();
    await publication.publish(race_token);
  }

  return { ...state, loading: publication.loading, publish };
}
