import { useMemo } from 'react';
import {
  useEventAgeGroups,
  useEventGroups,
  useEventParticipantSummary,
  useEventRaces,
} from '../../domain/stores/useEventData';
import { ageGroupEntries, codeEntries, raceEntries } from './codeEntries';

/** Memoized, because large events have thousands of clubs. */
export function useRegistrationChoices(event_token: string) {
  const { races } = useEventRaces(event_token);
  const { ageGroups } = useEventAgeGroups(event_token);
  const { groups } = useEventGroups(event_token);
  const { summary } = useEventParticipantSummary(event_token);
  const choices = useMemo(
    () => ({
      raceOptions: raceEntries(races),
      ageGroupOptions: ageGroupEntries(ageGroups),
      teamOptions: codeEntries(summary?.teams_summary?.map((row) => row?.value)),
      clubOptions: codeEntries(summary?.clubs_summary?.map((row) => row?.value)),
    }),
    [races, ageGroups, summary],
  );
  return { ...choices, groupDefinitions: groups };
}
