import { skipToken, useApolloClient, useQuery } from '@apollo/client/react';
import { useEffect, useRef, useState } from 'react';
import {
  GetEventConfigurationDocument,
  GetKioskParticipantsDocument,
  GetRacesListDocument,
} from '../../../data/generated/graphql';
import type { Participant } from '../../../domain/generated/records';
import type { BibRegistration } from '../../../domain/results/screensSnapshot';
import type { ScreenEntryProps } from '../../screenEntry';
import { useBibInput } from '../useBibInput';

export function useBibCheck({ eventToken, screenConfig, lookupRegistration }: ScreenEntryProps) {
  const client = useApolloClient();
  const input = useBibInput();
  const { setError } = input;
  const [found, setFound] = useState<BibRegistration | null>(null);
  const [isBusy, setIsBusy] = useState(false);
  /** Identifies the current search, so that responses to earlier searches are ignored. */
  const running = useRef<object | null>(null);

  const isLocal = eventToken && !lookupRegistration;
  const fetchPolicy = 'cache-and-network';
  const races = useQuery(
    GetRacesListDocument,
    isLocal ? { variables: { event_token: eventToken, include_all: true }, fetchPolicy } : skipToken,
  );
  const event = useQuery(
    GetEventConfigurationDocument,
    isLocal ? { variables: { event_token: eventToken }, fetchPolicy, errorPolicy: 'all' } : skipToken,
  );

  useEffect(
    () => () => {
      running.current = null;
      setFound(null);
      setError(null);
      setIsBusy(false);
    },
    [eventToken, screenConfig.screen_token, lookupRegistration, setError],
  );

  async function queryBackend(event_token: string, bib: string): Promise<BibRegistration> {
    // A kiosk runs all day, so its list of races may be outdated.
    races.refetch().catch(() => undefined);
    const variables = { event_token, bib };
    const { data } = await client.query({
      query: GetKioskParticipantsDocument,
      variables,
      fetchPolicy: 'no-cache',
    });
    const alike = data?.getKioskParticipants ?? [];
    return { participant: alike[0], alike };
  }

  async function search(): Promise<void> {
    if (!eventToken || running.current) return;
    const { bib } = input;
    setFound(null);
    if (!bib) return setError({ key: 'Enter a bib number.' });

    const request = (running.current = {});
    setError(null);
    setIsBusy(true);
    const result = await (lookupRegistration?.(bib) ?? queryBackend(eventToken, bib)).catch(() => null);
    if (running.current !== request) return;
    running.current = null;
    setIsBusy(false);
    if (!result) setError({ key: 'Unable to load registration information. Try again.' });
    else if (!result.participant) setError({ key: 'No registration found for bib #{{bib}}.', bib });
    else setFound(result);
  }

  function clear(): void {
    input.type('');
    setFound(null);
  }

  return {
    input,
    isBusy,
    search,
    clear,
    participant: found?.participant,
    alike: found?.alike ?? [],
    show: (participant: Participant) => setFound({ ...found, participant }),
    races: found?.races ?? races.data?.getRacesList,
    gender_mapping: found?.gender_mapping ?? event.data?.getEventConfiguration?.gender_mapping,
  };
}
