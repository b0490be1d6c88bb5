import { useApolloClient } from '@apollo/client/react';
import { useEffect, useMemo, useState } from 'react';
import { countPassings } from '../../data/event/passingsCount';
import { usePassingsActions } from '../../data/event/PassingsProvider';
import type { RaceSimulationConfig } from '../../data/simulation/RaceSimulation';
import { useRaceSimulation, useRaceSimulationActions } from '../../data/simulation/RaceSimulationProvider';
import { isSpecificRace } from '../../domain/rules/raceRecord';
import { useEventRaces } from '../../domain/stores/useEventData';
import { uiOperations } from '../../tabs/uiState';
import { showErrorToast } from '../../ui/toasts/toasts';
import { resetRaces } from '../race-progress/resetRaces';
import { countdownLimitOf, restorableConfig } from './simulationDialogModel';

const WIDGET = 'raceSimulationDialog';

/** Asked before a simulation changes a race with real passings, or before a reset deletes real passings. */
interface SimulationQuestion {
  step: 'start' | 'reset';
  realPassings: number;
}

export type SimulationDialog = ReturnType<typeof useSimulationDialog>;

export function useSimulationDialog(eventToken: string) {
  const client = useApolloClient();
  const { refreshAllPassings } = usePassingsActions();
  const simulation = useRaceSimulationActions();
  const isOpen = useRaceSimulation((state) => state.isDialogOpen);
  const status = useRaceSimulation((state) => state.status);
  const { config, races, selectedRaces } = useSimulationConfig(eventToken);
  const [collapsed, setCollapsed] = useState(false);
  const [isResetting, setIsResetting] = useState(false);
  const [question, setQuestion] = useState<SimulationQuestion | null>(null);
  const isUnderWay = status === 'running' || status === 'paused';

  function close(): void {
    if (isUnderWay) return;
    simulation.restoreDefaults();
    simulation.closeDialog();
    setCollapsed(false);
  }

  function runMainAction(): void {
    if (status === 'completed') return close();
    if (status === 'running') return void simulation.pauseSimulation();
    if (status !== 'paused')
      return void askAboutRealPassings('start', eventToken, config.targetRaceTokens, start);
    void simulation.resumeSimulation();
    setCollapsed(true);
  }

  function start(): void {
    void simulation.startSimulation();
    setCollapsed(true);
  }

  async function askAboutRealPassings(
    step: SimulationQuestion['step'],
    event_token: string,
    race_tokens: readonly string[],
    run: () => unknown,
  ): Promise<void> {
    const count = await countPassings(client, { event_token, race_tokens: [...race_tokens] });
    if (!count) return;
    const realPassings = count.passings - count.simulated;
    if (realPassings > 0) setQuestion({ step, realPassings });
    else await run();
  }

  function reset(): Promise<void> {
    const { event_token, race_tokens } = simulation.lastRun;
    return askAboutRealPassings('reset', event_token, race_tokens, resetRun);
  }

  async function resetRun(): Promise<void> {
    const { event_token, race_tokens } = simulation.lastRun;
    setIsResetting(true);
    // Cancel first, because a paused simulation can no longer be cancelled after the reset.
    if (status === 'paused') await simulation.cancelSimulation();
    simulation.restoreDefaults();
    const { resetTokens, failures } = await resetRaces(client, event_token, race_tokens);
    if (failures.length > 0) showErrorToast('Unable to reset race');
    if (resetTokens.length > 0)
      await Promise.allSettled([client.refetchQueries({ include: 'active' }), refreshAllPassings()]);
    setIsResetting(false);
  }

  return {
    isOpen,
    isAvailable: simulation.isAvailable,
    status,
    isUnderWay,
    lastError: useRaceSimulation((state) => state.lastError),
    config,
    updateConfig: simulation.updateConfig,
    races,
    selectedRaces,
    collapsed,
    setCollapsed,
    isResetting,
    runMainAction,
    cancel: simulation.cancelSimulation,
    reset,
    close,
    question,
    dismiss: () => setQuestion(null),
    confirm: () => {
      setQuestion(null);
      if (question?.step === 'start') start();
      else void resetRun();
    },
  };
}

/** Stores the settings until the page is closed, and deselects deleted races. */
function useSimulationConfig(eventToken: string) {
  const simulation = useRaceSimulationActions();
  const config = useRaceSimulation((state) => state.config);
  const { races: eventRaces, loading } = useEventRaces(eventToken);
  const races = useMemo(() => eventRaces.filter(isSpecificRace), [eventRaces]);
  const selectedRaces = useMemo(
    () => config.targetRaceTokens.flatMap((token) => races.find((race) => race.race_token === token) ?? []),
    [config.targetRaceTokens, races],
  );

  useEffect(() => {
    const stored = uiOperations.getWidgetState<{ config?: Partial<RaceSimulationConfig> }>(WIDGET, {});
    simulation.updateConfig(restorableConfig(stored.config ?? {}, simulation.getSnapshot().config));
  }, [simulation]);
  useEffect(() => uiOperations.setWidgetState(WIDGET, { config }), [config]);

  const hasLostRaces = !loading && selectedRaces.length < config.targetRaceTokens.length;
  useEffect(() => {
    if (hasLostRaces)
      simulation.updateConfig({ targetRaceTokens: selectedRaces.map((race) => race.race_token!) });
  }, [simulation, hasLostRaces, selectedRaces]);

  const countdownLimit = countdownLimitOf(selectedRaces);
  useEffect(() => {
    simulation.setCountdownLimit(countdownLimit);
    return () => simulation.setCountdownLimit(null);
  }, [simulation, countdownLimit]);

  return { config, races, selectedRaces };
}
