import { useMutation } from '@apollo/client/react';
import { useMemo, useState } from 'react';
import { GetRaceInfoDocument, GetRacesListDocument, SaveRaceDocument } from '../../data/generated/graphql';
import { mutationResult, isSaved } from '../../data/mutationResults';
import type { Race } from '../../domain/generated/records';
import { podiumSettingsFromPublication, type PodiumSettings } from '../../domain/results/podiumSettings';
import type { RaceScope } from '../../domain/contracts/readModels';
import { refetchAfterwards } from '../../participants/participantOperations';
import { showErrorToast } from '../../ui/toasts/toasts';

const REFETCH_RACE = refetchAfterwards([GetRaceInfoDocument, GetRacesListDocument]);

/** A change is shown immediately, and reverted if it cannot be saved. */
export function usePodiumSettings(scope: RaceScope, race: Race | undefined) {
  const { exclude_winners, podium_top_n } = race ?? {};
  const stored = useMemo(
    () => podiumSettingsFromPublication({ exclude_winners, podium_top_n }),
    [exclude_winners, podium_top_n],
  );
  /** Shown until the saved race has been refetched. */
  const [changed, setChanged] = useState<{ from: PodiumSettings; to: PodiumSettings } | null>(null);
  const settings = changed?.from === stored ? changed.to : stored;
  const [saveRace, { loading: isSaving }] = useMutation(SaveRaceDocument, REFETCH_RACE);

  async function save(change: Partial<PodiumSettings>): Promise<void> {
    if (isSaving) return;
    setChanged({ from: stored, to: { ...settings, ...change } });
    const variables = {
      ...scope,
      race: { exclude_winners: change.exclude_winners, podium_top_n: change.top_n },
      generate_segments: false,
      generate_results_views: false,
    };
    const result = await mutationResult(saveRace({ variables }), 'saveRace');
    if (isSaved(result)) return;
    setChanged(changed);
    if (result !== undefined) showErrorToast('FailedToSavePodiumSettings');
  }

  return { settings, isSaving, onSettingsChange: (change: Partial<PodiumSettings>) => void save(change) };
}
