import { useApolloClient } from '@apollo/client/react';
import { Box } from '@mui/material';
import { useMemo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { GetRacesListDocument } from '../../data/generated/graphql';
import type { Race } from '../../domain/generated/records';
import type { RaceScope } from '../../domain/contracts/readModels';
import { useEventRaces } from '../../domain/stores/useEventData';
import { EmptyStateCard } from '../../grids/panels/EmptyStateCard';
import { LoadingRow, ReadFailure } from './ViewStates';

export interface RaceTabProps {
  event_token: string;
  raceToken: string;
  tabId: string;
}

export interface RaceViewProps {
  scope: RaceScope;
  race: Race;
  tabId: string;
}

/** If the race or its timing format changes, the view is mounted again and loses its state. */
export function WithRace({
  event_token,
  raceToken,
  tabId,
  children,
}: RaceTabProps & { children: (view: RaceViewProps) => ReactNode }) {
  const { t } = useTranslation();
  const client = useApolloClient();
  const { races, loading, error } = useEventRaces(event_token);
  const scope = useMemo(() => ({ event_token, race_token: raceToken }), [event_token, raceToken]);
  const race = races.find(({ race_token }) => race_token === raceToken);

  if (race) {
    return (
      <Box
        key={`${raceToken} ${race.timing_format}`}
        sx={{ display: 'flex', flexDirection: 'column', gap: 1.5 }}
      >
        {children({ scope, race, tabId })}
      </Box>
    );
  }
  if (loading) return <LoadingRow text={t('Loading...')} />;
  if (!error) return <EmptyStateCard title={t('RaceNotFound')} />;
  const retry = () => client.refetchQueries({ include: [GetRacesListDocument] }).catch(() => undefined);
  return <ReadFailure text={t('An error occurred')} onRetry={retry} />;
}
