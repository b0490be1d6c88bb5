import { useQuery } from '@apollo/client/react';
import { useEffect, useMemo, useState } from 'react';
import { GetCompanyEventsDocument } from '../../../data/generated/graphql';
import { credentialsVar } from '../../../data/reactiveVars';
import { authOperations } from '../../../data/session/authOperations';
import { countEvents, findEvents, listEvents, type EventFilter } from './eventsListModel';

const RETRY_INTERVAL = 5000;

const { operations } = authOperations(credentialsVar);

export function useEventsList(companyApiToken: string) {
  const [filter, setFilter] = useState<EventFilter>('ALL');
  const [search, setSearch] = useState('');
  const { data, refetch } = useQuery(GetCompanyEventsDocument, {
    variables: { company_api_token: companyApiToken },
    skip: !companyApiToken,
    fetchPolicy: 'network-only',
  });

  // The backend may still be starting: the list goes on asking until it has an answer.
  const isWaiting = companyApiToken !== '' && !data;
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setInterval(() => void refetch().catch(() => {}), RETRY_INTERVAL);
    return () => clearInterval(timer);
  }, [isWaiting, refetch]);

  const events = useMemo(() => listEvents(data?.getCompanyEvents), [data]);
  const isLoading = !data;
  return {
    events,
    shownEvents: findEvents(events, filter, search),
    isLoading,
    filter,
    setFilter,
    search,
    setSearch,
    countOf: (value: EventFilter) => (isLoading ? null : countEvents(events, value)),
    openEvent: (eventToken: string) => operations.setEventToken(eventToken),
  };
}
