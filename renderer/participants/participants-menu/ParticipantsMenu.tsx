import { useApolloClient } from '@apollo/client/react';
import { useEffect } from 'react';
import { GetParticipantsRegistrationSummaryDocument } from '../../data/generated/graphql';
import { useEventParticipantSummary, useEventRaces } from '../../domain/stores/useEventData';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';
import { AddParticipantsPanel } from './AddParticipantsPanel';
import { ParticipantsRaceList } from './ParticipantsRaceList';

interface ParticipantsMenuProps {
  event_token: string;
  /** Whether the side drawer is open. */
  open: boolean;
}

/** The side menu. Shows the number of participants in each race, and the buttons that add participants. */
export function ParticipantsMenu({ event_token, open }: ParticipantsMenuProps) {
  const client = useApolloClient();
  const { races, loading: racesLoading } = useEventRaces(event_token);
  const { summary, loading: summaryLoading } = useEventParticipantSummary(event_token);

  // The cached counts may be older than the last import. The response updates them in the client's cache.
  useEffect(() => {
    if (!open || !event_token) return;
    client
      .query({
        query: GetParticipantsRegistrationSummaryDocument,
        variables: { event_token },
        fetchPolicy: 'network-only',
      })
      .catch(() => {});
  }, [open, event_token, client]);

  const isLoading = (racesLoading || summaryLoading) && !(races.length > 0 && summary);
  return (
    <>
      {isLoading ? (
        <MenuLoadingPlaceholder />
      ) : (
        <ParticipantsRaceList racesList={races} summaryData={summary} />
      )}
      <AddParticipantsPanel event_token={event_token} />
    </>
  );
}
