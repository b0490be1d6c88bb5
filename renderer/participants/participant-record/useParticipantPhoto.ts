import { skipToken, useQuery } from '@apollo/client/react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { GetParticipantPhotoAccessDocument } from '../../data/generated/graphql';
import { inCapitals } from '../../domain/formats/nameCase';
import type { Participant } from '../../domain/generated/records';
import { trimToNull } from '../../domain/rules/recordValues';

export function isCheckedIn(participant: Participant | null): boolean {
  return participant?.race_check_in_status?.toUpperCase() === 'CHECKED_IN';
}

export function initialsOf(...names: (string | null | undefined)[]): string {
  return inCapitals(names.map((name) => [...(name ?? '').trim()][0] ?? '').join(''));
}

/** The photo's URL expires soon, so it is not cached. */
export function useParticipantPhoto(event_token: string, participant: Participant | null) {
  const { eventConfig } = useAppConfiguration();
  const company_api_token = trimToNull(eventConfig?.company_api_token);
  const { participant_token, photo_asset_id, photo_status } = participant ?? {};
  const hasPhoto = isCheckedIn(participant) && photo_status?.toUpperCase() === 'READY';
  const { data, loading } = useQuery(
    GetParticipantPhotoAccessDocument,
    hasPhoto && participant_token && photo_asset_id && company_api_token
      ? {
          variables: { event_token, participant_token, company_api_token, photo_asset_id },
          fetchPolicy: 'no-cache',
        }
      : skipToken,
  );
  return { photoUrl: data?.getParticipantPhotoAccess?.url ?? null, loadingPhoto: loading };
}
