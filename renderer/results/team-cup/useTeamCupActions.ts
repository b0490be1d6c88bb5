import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { MakeTeamCupPublicationWithCoreDocument } from '../../data/generated/graphql';
import { isMutationSuccess, succeeds } from '../../data/mutationResults';
import type { TeamCup } from '../../domain/generated/records';
import { EVENT_STATUS } from '../../domain/rules/domainConstants';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { useTeamCupChanges } from '../team-cup-editor/useTeamCupChanges';
import { withExclusion } from './teamCupModel';

/* Pass the cup from the list of cups to the hooks in this file. The cup in the standings may already be deleted. */

export interface TeamExclusions {
  excludedTeamIds: readonly string[];
  isUpdatingTeamExclusions: boolean;
  onToggleTeamExclusion: (teamName: string, isExcluded: boolean) => void;
}

export function useTeamExclusions(
  event_token: string,
  cup: TeamCup | undefined,
  refetch: () => unknown,
): TeamExclusions | null {
  const { saveTeamCup } = useTeamCupChanges(event_token);
  /** The view already shows the new exclusions while they are being saved. */
  const [pendingIds, setPendingIds] = useState<string[] | null>(null);
  if (!cup) return null;

  async function save(excludedTeamIds: string[]): Promise<void> {
    setPendingIds(excludedTeamIds);
    await saveTeamCup({ ...cup, excludedTeamIds }).then(refetch, (error: unknown) => showErrorToast(error));
    setPendingIds(null);
  }

  const excludedTeamIds = pendingIds ?? cup.excludedTeamIds ?? [];
  return {
    excludedTeamIds,
    isUpdatingTeamExclusions: pendingIds !== null,
    onToggleTeamExclusion: (teamName, isExcluded) =>
      void save(withExclusion(excludedTeamIds, teamName, isExcluded)),
  };
}

export function usePublishTeamCup(event_token: string, cup: TeamCup | undefined) {
  const { eventConfig } = useAppConfiguration();
  const [makePublication, { loading }] = useMutation(MakeTeamCupPublicationWithCoreDocument);

  async function publish(): Promise<void> {
    if (!cup?.id) return;
    const request = makePublication({ variables: { event_token, team_cup_id: cup.id } });
    const isDone = await succeeds(
      request,
      'makeTeamCupPublicationWithCore',
      isMutationSuccess,
      'FailedMakeResultsPublication',
    );
    if (isDone) showSuccessToast('notification.resultsPublished');
  }

  return { visible: cup !== undefined && eventConfig?.status === EVENT_STATUS.PUBLISHED, loading, publish };
}
