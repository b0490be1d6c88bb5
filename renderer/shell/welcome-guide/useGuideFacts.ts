/*
 * Collects everything the guide needs to know about one event and hands it to `deriveGuideFacts`.
 * The values come from the event stores, the devices and simulation contexts, the open tabs and
 * two queries, so a change in any of them renders the guide again with new facts. The rules
 * themselves stay in the plain function, which can be tested without React.
 */
import { useQuery } from '@apollo/client/react';
import { useMemo } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  GetParticipantsRegistrationSummaryDocument,
  GetPassingsStatisticsByEventDocument,
} from '../../data/generated/graphql';
import { useRaceSimulationActions } from '../../data/simulation/RaceSimulationProvider';
import { useDevices } from '../../devices/provider/DevicesProvider';
import { buildRaceLiveTrackingModel } from '../../domain/course/liveTracking';
import type { Race } from '../../domain/generated/records';
import { isRaceStarted, isSpecificRace } from '../../domain/rules/raceRecord';
import {
  REFETCH_MIN_INTERVAL_MS,
  REFETCH_SETTLE_MS,
  useRefetchOnPassingEvents,
} from '../../domain/stores/passingEvents';
import {
  useEventCheckpoints,
  useEventParticipantSummary,
  useEventRaces,
  useEventSegments,
} from '../../domain/stores/useEventData';
import { useUiState } from '../../tabs/uiState';
import { deriveGuideFacts, type GuideFacts } from './guideFacts';

/**
 * Must be called below the providers of the configuration, devices and simulation, since it reads
 * their contexts.
 */
export function useGuideFacts(event_token: string): GuideFacts {
  const { eventConfig } = useAppConfiguration();
  const { checkpoints } = useEventCheckpoints(event_token);
  const { races: listedRaces } = useEventRaces(event_token);
  const { segments } = useEventSegments(event_token);
  const { summary } = useEventParticipantSummary(event_token);
  const { devices } = useDevices();
  const simulation = useRaceSimulationActions();
  const openTabs = useUiState((ui) => ui.activeTabs);
  const passingsByStatus = useTimingFigures(event_token);

  // The filter creates a new array each time. Memoizing it keeps the reference stable, so the two
  // calculations below do not run again on every render.
  const races = useMemo(() => listedRaces.filter(isSpecificRace), [listedRaces]);
  const isStartTimeReached = useMemo(() => races.some(hasStartedByNow), [races]);
  // A tracking model is built for each race just to read one flag, so this is repeated only when
  // the races or checkpoints change.
  const trackableRaces = useMemo(
    () =>
      races.filter((race) => buildRaceLiveTrackingModel({ race, eventCheckpoints: checkpoints }).isTrackable),
    [races, checkpoints],
  );

  return deriveGuideFacts({
    checkpoints,
    races,
    trackableRaces,
    segments,
    summary,
    passingsByStatus,
    deviceCount: devices.length,
    openTabs,
    isPublished: eventConfig?.status === 'PUBLISHED',
    isStartTimeReached,
    isSimulatorAvailable: simulation.isAvailable,
  });
}

/** Also refetches the participants by status, because no other query does so when a participant finishes. */
function useTimingFigures(event_token: string) {
  // Cached figures appear at once, and a request still goes out to bring them up to date.
  const ofEvent = { variables: { event_token }, fetchPolicy: 'cache-and-network' } as const;
  const passings = useQuery(GetPassingsStatisticsByEventDocument, ofEvent);
  const participants = useQuery(GetParticipantsRegistrationSummaryDocument, ofEvent);
  useRefetchOnPassingEvents({
    minIntervalMs: REFETCH_MIN_INTERVAL_MS,
    settleMs: REFETCH_SETTLE_MS,
    // `allSettled` waits for both requests and does not reject, so one failing refetch neither
    // hides nor cancels the other.
    onRefetch: () => Promise.allSettled([passings.refetch(), participants.refetch()]),
  });
  // Stays undefined until the first answer arrives, so the facts must cope with unknown passings
  // as well as an empty list.
  return passings.data?.getPassingsStatisticsByEvent?.passings_statistics;
}

/**
 * Only an exact `true` counts as started; any other answer from the rule is treated as not
 * started.
 */
function hasStartedByNow({ start_timestamp }: Race): boolean {
  return isRaceStarted(start_timestamp, Date.now()) === true;
}
