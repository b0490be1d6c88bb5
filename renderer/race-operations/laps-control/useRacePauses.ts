/*
 * Supplies the pauses of a race, the running clock and the actions to start, stop and delete a
 * pause. Each action sends its mutation through one shared reporter, which checks the answer,
 * refetches the race and shows a toast. The hook keeps no copy of the pauses: it only remembers
 * which request is under way, so that the caller can show it.
 */
import { useApolloClient } from '@apollo/client/react';
import { useTheme } from '@mui/material/styles';
import { useState } from 'react';
import {
  DeleteRaceRedFlagDocument,
  GetRaceInfoDocument,
  StartRaceRedFlagDocument,
  StopRaceRedFlagDocument,
} from '../../data/generated/graphql';
import type { Race } from '../../domain/generated/records';
import { computeRaceClockState, normalizeRacePauses } from '../../domain/rules/raceClock';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { useClockNow } from '../race-clock/useClockNow';
import { isPauseMutationSuccess, listPauses, startBlockingReason, startOf } from './racePauseModel';

export interface RacePauseProps {
  event_token: string;
  raceToken: string;
  race: Race;
}

/** The pauses always come from the race's record, which is refetched after each change. */
export function useRacePauses({ event_token, raceToken, race }: RacePauseProps) {
  const client = useApolloClient();
  const theme = useTheme();
  const variables = { event_token, race_token: raceToken };
  const [isSwitching, setSwitching] = useState(false);
  const [deleting, setDeleting] = useState<string | null>(null);

  const pauses = listPauses(race);
  const now = useClockNow(startOf(pauses.open));
  // A missing value counts as processing, but null, false and 0 do not.
  const processingPassings = race.process_passings === undefined || Boolean(race.process_passings);
  const clock = computeRaceClockState({
    raceStartTimestamp: race.start_timestamp,
    resolvedRace: race,
    normalizedPauses: normalizeRacePauses(race.pauses),
    processingPassings,
    theme,
    now,
  });

  async function report(
    action: 'Start' | 'Stop' | 'Delete',
    request: Promise<{ data?: object }>,
  ): Promise<void> {
    const failure = `racePauseWidget.pause${action}Error`;
    try {
      // Each mutation returns its answer under a different field name, so the first value is
      // taken. Without data the answer is undefined, which counts as success.
      const [answer] = Object.values(((await request).data ?? {}) as Record<string, unknown>);
      if (!isPauseMutationSuccess(answer)) return showErrorToast(failure);
    } catch (error) {
      // Returning here skips the refetch and the success message.
      return showErrorToast(error, failure);
    }
    // The change is already stored, so a failed refetch is not an error.
    await client
      .query({ query: GetRaceInfoDocument, variables, fetchPolicy: 'network-only' })
      .catch(() => undefined);
    // Comes after the refetch has settled, so the message does not run ahead of the updated list.
    showSuccessToast(`racePauseWidget.pause${action}Success`);
  }

  async function toggleRacePause(): Promise<void> {
    setSwitching(true);
    // The open pause decides the direction, so one button can serve for both. As report catches a
    // rejected request, the line that resets the switching state is still reached.
    if (pauses.open) await report('Stop', client.mutate({ mutation: StopRaceRedFlagDocument, variables }));
    else await report('Start', client.mutate({ mutation: StartRaceRedFlagDocument, variables }));
    setSwitching(false);
  }

  async function deletePause(pause_start_ts: string): Promise<void> {
    // The start time identifies the pause, both for the backend and for marking the entry that is
    // being deleted.
    setDeleting(pause_start_ts);
    await report(
      'Delete',
      client.mutate({ mutation: DeleteRaceRedFlagDocument, variables: { ...variables, pause_start_ts } }),
    );
    setDeleting(null);
  }

  // An open pause can always be stopped, even if passings are not processed or the time is over.
  // The reason concerns only a new start.
  const blockingReason = pauses.open ? null : startBlockingReason(clock, processingPassings);
  return { ...pauses, now, blockingReason, isSwitching, deleting, toggleRacePause, deletePause };
}
