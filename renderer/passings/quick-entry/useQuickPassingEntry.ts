import { useApolloClient } from '@apollo/client/react';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { AddFloatingPassingV2Document, AddManualPassingV2Document } from '../../data/generated/graphql';
import { isMutationSuccess } from '../../data/mutationResults';
import { useRaceSimulation } from '../../data/simulation/RaceSimulationProvider';
import { toLocalIsoString } from '../../domain/formats/dates';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { useTabState } from '../../tabs/tabMemory';
import { inputEventTime } from '../../ui/inputEventTime';
import { errorText } from '../../ui/toasts/toasts';
import { failedBibs } from './failedBibs';

export interface QuickPassingTarget {
  event_token: string;
  /** If missing, the backend chooses the checkpoint. */
  checkpointToken?: string | null;
  raceToken?: string | null;
}

/** Passings cannot be entered during a simulation, because they would mix with the simulated passings. */
function useIsSimulated({ checkpointToken, raceToken }: QuickPassingTarget): boolean {
  return useRaceSimulation(({ status, config }) => {
    const isRunning = status === 'running' || status === 'paused';
    return isRunning && (!checkpointToken || config.targetRaceTokens.includes(raceToken ?? ''));
  });
}

/** The operator can type the next bib while previous bibs are still being sent. */
export function useQuickPassingEntry(target: QuickPassingTarget, isDisabled: boolean) {
  const { event_token, checkpointToken, raceToken } = target;
  const isSimulated = useIsSimulated(target);
  const client = useApolloClient();
  const input = useRef<HTMLInputElement>(null);
  const [bib, setBib] = useTabState('bib of the next passing', '');
  const [isMissing, setMissing] = useState(false);
  const [pending, setPending] = useState(0);

  const change = (typed: string) => {
    setBib(typed);
    setMissing(false);
  };

  async function send(bib: string, timestamp: string): Promise<string> {
    const passing = { bib, chip: null, timestamp };
    if (!checkpointToken) {
      const variables = { event_token, passing };
      const { data } = await client.mutate({ mutation: AddFloatingPassingV2Document, variables });
      return data?.addFloatingPassingV2 ?? '';
    }
    const variables = { event_token, checkpoint_token: checkpointToken, passing };
    const { data } = await client.mutate({ mutation: AddManualPassingV2Document, variables });
    return data?.addManualPassingV2 ?? '';
  }

  async function add(bib: string, timestamp: string): Promise<void> {
    setPending((count) => count + 1);
    try {
      const answer = await send(bib, timestamp);
      if (!isMutationSuccess(answer)) throw new Error(answer || 'Passing submission was not confirmed');
      emitPassingEvent({
        event_token,
        race_token: raceToken || null,
        checkpoint_token: checkpointToken ?? null,
        source: 'manual-queued',
      });
    } catch (error) {
      // With the bib and the time, the operator can enter the passing again.
      const text = `#${bib} ${timestamp.slice(11, 19)}: ${errorText(error)}`;
      failedBibs.setSnapshot([...failedBibs.getSnapshot(), { event_token, text }]);
      giveBack(bib);
    } finally {
      setPending((count) => count - 1);
    }
  }

  /** Puts a bib that could not be saved back into the field, unless the operator has already typed another bib. */
  function giveBack(refused: string): void {
    const field = input.current;
    if (field?.value.trim() !== '') return;
    flushSync(() => setBib(refused));
    field.focus();
    field.select();
  }

  /** Clears the field immediately and keeps it focused, so that no digit of the next bib is lost. */
  function submit(event: { timeStamp: number }): void {
    if (isDisabled || isSimulated) return;
    const typed = input.current?.value.trim();
    if (!typed) return setMissing(true);
    change('');
    input.current?.focus();
    void add(typed, toLocalIsoString(inputEventTime(event)));
  }

  return { input, bib, isSimulated, change, isMissing, isPending: pending > 0, submit };
}
