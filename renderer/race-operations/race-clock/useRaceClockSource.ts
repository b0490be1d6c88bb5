/*
 * Gathers what a race clock needs: the race record, its normalized pauses and the simulated clock.
 * The token is settled first, because both the details and the clock are looked up by it. The last
 * known race is kept in state and fills in only for the same token.
 */
import { useMemo, useState } from 'react';
import { useTimeTrialRaceDetails } from '../../data/event/raceResults';
import { useSimulatedRaceClock } from '../../data/simulation/useSimulatedRaceClock';
import type { Race } from '../../domain/generated/records';
import { normalizeRacePauses, type NormalizedPause } from '../../domain/rules/raceClock';

export interface RaceClockSource extends ReturnType<typeof useSimulatedRaceClock> {
  resolvedRace: Race | null;
  raceToken: string | null;
  raceName: string;
  raceStartTimestamp: string | null;
  normalizedPauses: NormalizedPause[];
  hasActivePause: boolean;
}

/** Keeps the last data if the race is briefly missing, for example during a refetch. */
export function useRaceClockSource({
  race,
  raceToken,
}: {
  race?: Race | null;
  raceToken?: string | null;
}): RaceClockSource {
  const token = raceToken || race?.race_token || null;
  const { raceDetails } = useTimeTrialRaceDetails(token, race);
  const current = raceDetails ?? race ?? null;

  const [last, setLast] = useState({ token, race: current });
  const isOther = token !== last.token;
  // Setting state while rendering makes React render again at once. It stops there, because the
  // token and race then equal the stored ones. A missing race is not stored unless the token has
  // changed.
  if (isOther || (current && current !== last.race)) setLast({ token, race: current });
  // In the render where the token changes, last still holds the former race, which must not appear
  // under the new token.
  const resolvedRace = current ?? (isOther ? null : last.race);

  const simulatedClock = useSimulatedRaceClock(token);
  const pauses = resolvedRace?.pauses;
  const normalizedPauses = useMemo(() => normalizeRacePauses(pauses), [pauses]);
  return {
    ...simulatedClock,
    resolvedRace,
    raceToken: resolvedRace?.race_token ?? token,
    raceName: resolvedRace?.name ?? '',
    raceStartTimestamp: resolvedRace?.start_timestamp || null,
    normalizedPauses,
    hasActivePause: (pauses ?? []).some((pause) => pause?.start_ts && !pause.end_ts),
  };
}
