import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { GetRaceInfoDocument, GetRacesListDocument, SaveRaceDocument } from '../../data/generated/graphql';
import { isSaved, succeeds } from '../../data/mutationResults';
import { showSuccessToast } from '../../ui/toasts/toasts';

interface ProcessPassingsProps {
  eventToken: string | null | undefined;
  raceToken: string | null | undefined;
  /** The value that the backend has stored. */
  processPassings: boolean;
}

/** The switch shows the new value while it is being saved. */
export function useProcessPassings({ eventToken, raceToken, processPassings }: ProcessPassingsProps) {
  const client = useApolloClient();
  const [saveRace] = useMutation(SaveRaceDocument);
  const [newValue, setNewValue] = useState<boolean | null>(null);
  const isSaving = newValue !== null;

  async function change(process_passings: boolean): Promise<void> {
    if (!eventToken || !raceToken || isSaving) return;
    setNewValue(process_passings);
    const variables = { event_token: eventToken, race_token: raceToken, race: { process_passings } };
    if (await succeeds(saveRace({ variables }), 'saveRace', isSaved)) showSuccessToast('Race status saved');
    await refetchRace(client);
    setNewValue(null);
  }

  return { processPassings: newValue ?? processPassings, isSaving, change };
}

export async function refetchRace(client: ReturnType<typeof useApolloClient>): Promise<void> {
  // The change is already stored, so a failed refetch is not an error.
  await client
    .refetchQueries({ include: [GetRaceInfoDocument, GetRacesListDocument] })
    .catch(() => undefined);
}
