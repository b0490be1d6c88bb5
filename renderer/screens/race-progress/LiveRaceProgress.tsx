import { useApolloClient, useReactiveVar } from '@apollo/client/react';
import { useEffect, useRef } from 'react';
import { AppConfigurationProvider } from '../../data/AppConfigurationProvider';
import { isBackendReachableVar } from '../../data/backendConnection';
import { EventDataProvider } from '../../data/event/EventDataProvider';
import { PassingsProvider } from '../../data/event/PassingsProvider';
import {
  GetEventConfigurationDocument,
  GetParticipantsRegistrationSummaryDocument,
  GetRaceInfoDocument,
  GetRacesListDocument,
} from '../../data/generated/graphql';
import { useLivePassings } from '../../data/live/livePassings';
import { useCatchUp } from '../../data/live/useCatchUp';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { useEventParticipantSummary } from '../../domain/stores/useEventData';
import { ConnectionNotice } from '../page/ConnectionNotice';
import type { ScreenEntryProps } from '../screenEntry';
import { ScreenRaceProgress } from './ScreenRaceProgress';

/** Unlike the other screens, this screen computes its data itself from the event's participants and passings. */
export function LiveRaceProgress(entry: ScreenEntryProps) {
  const event_token = entry.eventToken ?? '';
  return (
    <AppConfigurationProvider company_api_token="" event_token={event_token}>
      <PassingsProvider event_token={event_token}>
        <EventDataProvider event_token={event_token}>
          <ScreenPassingsFeed event_token={event_token} />
          <ScreenRaceProgress {...entry} />
        </EventDataProvider>
      </PassingsProvider>
    </AppConfigurationProvider>
  );
}

const REFRESH_MS = 5000;

/** The backend notifies displays of passings, but not of all changes to the event and its races. */
function useFreshSettings(): void {
  const client = useApolloClient();
  useEffect(() => {
    const include = [
      GetEventConfigurationDocument,
      GetRacesListDocument,
      GetRaceInfoDocument,
      GetParticipantsRegistrationSummaryDocument,
    ];
    const timer = setInterval(() => {
      client.refetchQueries({ include }).catch(() => undefined);
    }, REFRESH_MS);
    return () => clearInterval(timer);
  }, [client]);
}

/** Refetches the data when participants are added or deleted, because displays are not notified of this. */
function useFreshParticipants(event_token: string): void {
  const { summary } = useEventParticipantSummary(event_token);
  const counts = JSON.stringify(summary?.races_summary);
  const known = useRef(counts);
  useEffect(() => {
    if (known.current && known.current !== counts) emitPassingEvent({ event_token });
    known.current = counts;
  }, [counts, event_token]);
}

function ScreenPassingsFeed({ event_token }: { event_token: string }) {
  useLivePassings({ event_token, name: 'Screen' });
  useCatchUp(event_token);
  useFreshSettings();
  useFreshParticipants(event_token);
  return useReactiveVar(isBackendReachableVar) ? null : <ConnectionNotice />;
}
