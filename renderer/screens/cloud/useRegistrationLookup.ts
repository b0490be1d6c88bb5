/*
 * Requests the registration for one bib and returns it in the form that the kiosk uses. The answer
 * has the same structure as a screens snapshot, so it is decoded in the same way and the view is
 * found through the key of the kiosk. An answer that does not belong to this event, kiosk and bib
 * ends in an error.
 */
import { useApolloClient } from '@apollo/client/react';
import { useCallback } from 'react';
import { GetScreenRegistrationDocument } from '../../data/generated/graphql';
import type { BibRegistration, ScreensSnapshotPayload } from '../../domain/results/screensSnapshot';
import { decodeScreensSnapshot } from './decodeScreensSnapshot';

type RegistrationPayload = ScreensSnapshotPayload<BibRegistration & { bib?: string }> | null;

/** The returned function stays the same until another access code is accepted. */
export function useRegistrationLookup(event_token: string, screen_token: string, access_code: string | null) {
  const client = useApolloClient();
  return useCallback(
    async (bib: string): Promise<BibRegistration> => {
      // Allows one to ten letters or digits of any script. `7` passes, while an empty string or `7
      // ` fails without a request.
      if (access_code === null || !/^[\p{L}\p{N}]{1,10}$/u.test(bib)) throw new Error('ScreenAccessDenied');
      const { data } = await client.query({
        query: GetScreenRegistrationDocument,
        variables: { event_token, screen_token, access_code, bib },
        fetchPolicy: 'no-cache',
      });
      const payload = (await decodeScreensSnapshot(data?.getScreensSnapshot?.payload)) as RegistrationPayload;
      const kiosk = payload?.screens?.find(
        (screen) => screen.screen_token === screen_token && screen.screen_type === 'bib-check',
      );
      const view = kiosk?.view_key ? payload?.views?.[kiosk.view_key] : undefined;
      // A participant of null passes this check; only a missing field counts as no answer.
      if (
        payload?.event?.event_token !== event_token ||
        view?.bib !== bib ||
        view.participant === undefined
      ) {
        throw new Error('SCREENS_REGISTRATION_UNAVAILABLE');
      }
      const { participant, alike, races = [], gender_mapping } = view;
      // If there are similar registrations, the first of them takes the place of the participant.
      return { participant: alike?.[0] ?? participant, alike, races, gender_mapping };
    },
    [client, event_token, screen_token, access_code],
  );
}
