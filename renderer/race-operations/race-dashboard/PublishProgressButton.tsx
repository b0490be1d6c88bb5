import { useMutation } from '@apollo/client/react';
import { useTranslation } from 'react-i18next';
import { MakeProgressPublicationWithCoreDocument } from '../../data/generated/graphql';
import { isMutationSuccess } from '../../data/mutationAnswers';
import { answerOf } from '../../data/answerOf';
import { showPublicationSuccessToast } from '../../data/publicationToast';
import { showErrorToast } from '../../data/toasts';
import { PublishActionButton } from '../../grids/panels/PublishActionButton';
import { usePublicationActionState } from '../../shell/header/usePublicationActionState';

interface PublishProgressButtonProps {
  eventToken: string;
  raceToken: string;
}

/** Brings the race's live progress to the public pages. */
export function PublishProgressButton({ eventToken, raceToken }: PublishProgressButtonProps) {
  const { t } = useTranslation();
  const state = usePublicationActionState({ eventToken, raceToken, domain: 'progress' });
  const [makePublication, { loading }] = useMutation(MakeProgressPublicationWithCoreDocument);

  async function publish(): Promise<void> {
    if (state.disabled || !eventToken || !raceToken) return;
    state.beginManualCooldown();
    const request = makePublication({ variables: { event_token: eventToken, race_token: raceToken } });
    const answer = await answerOf(request, 'makeProgressPublicationWithCore');
    if (isMutationSuccess(answer)) showPublicationSuccessToast('notification.progressPublished');
    else if (answer !== undefined) showErrorToast(answer || 'FailedMakeProgressPublication');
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
