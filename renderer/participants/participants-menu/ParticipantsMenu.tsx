/*
 * Shows the races of an event with their participant counts, and below them the panel for adding
 * participants. Races and summary come from the event stores, while an effect fetches fresh counts
 * from the network each time the menu opens.
 */
import { useApolloClient } from '@apollo/client/react';
import { useEffect } from 'react';
import { GetParticipantsRegistrationSummaryDocument } from '../../data/generated/graphql';
import { useEventParticipantSummary, useEventRaces } from '../../domain/stores/useEventData';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';
import { AddParticipantsPanel } from './AddParticipantsPanel';
import { ParticipantsRaceList } from './ParticipantsRaceList';

interface ParticipantsMenuProps {
  event_token: string;
  open: boolean;
}

export function ParticipantsMenu({ event_token, open }: ParticipantsMenuProps) {
  const client = useApolloClient();
  const { races, loading: racesLoading } = useEventRaces(event_token);
  const { summary, loading: summaryLoading } = useEventParticipantSummary(event_token);

  // The cached counts may be older than the last import.
  useEffect(() => {
    // A closed menu causes no request. A failed one is ignored, and the list goes on showing the
    // counts it has.
    if (!open || !event_token) return;
    client
      .query({
        query: GetParticipantsRegistrationSummaryDocument,
        variables: { event_token },
        fetchPolicy: 'network-only',
      })
      .catch(() => {});
  }, [open, event_token, client]);

  // The placeholder appears only while there is nothing complete to show: with races and a summary
  // at hand, a reload in the background leaves the list in place.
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
