/*
 * Publishes the live progress of one race when its button is clicked. The shared publication state
 * decides when the button is disabled and which countdown or reason it shows, while the mutation
 * supplies the loading state.
 */
import { useMutation } from '@apollo/client/react';
import { useTranslation } from 'react-i18next';
import { MakeProgressPublicationWithCoreDocument } from '../../data/generated/graphql';
import { isMutationSuccess, succeeds } from '../../data/mutationResults';
import { usePublicationActionState } from '../../data/publication/usePublicationActionState';
import { PublishActionButton } from '../../grids/panels/PublishActionButton';
import { showPublicationSuccessToast } from '../../ui/toasts/publicationToast';

interface PublishProgressButtonProps {
  eventToken: string;
  raceToken: string;
}

export function PublishProgressButton({ eventToken, raceToken }: PublishProgressButtonProps) {
  const { t } = useTranslation();
  const state = usePublicationActionState({ eventToken, raceToken, domain: 'progress' });
  const [makePublication, { loading }] = useMutation(MakeProgressPublicationWithCoreDocument);

  async function publish(): Promise<void> {
    // Checked here as well, because the button itself is disabled only by `state.disabled` and not
    // by an empty token.
    if (state.disabled || !eventToken || !raceToken) return;
    // The cooldown starts before the request is sent, so it also runs after a failed attempt and
    // doesn't wait for a slow answer.
    state.beginManualCooldown();
    const request = makePublication({ variables: { event_token: eventToken, race_token: raceToken } });
    const field = 'makeProgressPublicationWithCore';
    // `succeeds` receives the running request, and the success toast depends on its result.
    if (await succeeds(request, field, isMutationSuccess, 'FailedMakeProgressPublication'))
      showPublicationSuccessToast('notification.progressPublished');
  }

  return (
    <PublishActionButton
      label={t('Publish')}
      tooltip={t('Publish live race progress to Cloud')}
      loading={loading}
      disabled={state.disabled}
      compact={state.compact}
      countdownLabel={state.cooldownLabel}
      disabledReason={state.disabledReason}
      onClick={() => void publish()}
    />
  );
}
