/*
 * Starts a race simulation and lets clients pause, resume or cancel it by event token. A
 * simulation is tied to the connection that started it and is cancelled when that connection
 * closes.
 */
import type { Resolvers } from '../generated/resolvers';
import type { RaceSimulator } from '../simulation/raceSimulator';
import { eventOf, type BackendContext } from './backendContext';

const command =
  (name: 'pause' | 'resume' | 'cancel') =>
  (_root: unknown, { event_token }: { event_token: string }, context: BackendContext) => {
    eventOf(context, event_token);
    const { simulator }: { simulator: RaceSimulator } = context.backend;
    return simulator[name](event_token);
  };

export const simulationResolvers: Resolvers = {
  Mutation: {
    simulateRace: async (_root, { input }, context) => {
      const { backend, connection } = context;
      const store = eventOf(context, input.event_token);
      // No other page can stop the simulation, and neither can the same page after a reload.
      const cancel = () => backend.simulator.cancel(store.token);
      // A connection that is already closed would not emit another close event, so the listener
      // below could never cancel the simulation.
      if (connection.destroyed) return { status: 'CANCELLED' };
      connection.once('close', cancel);
      try {
        // The await matters: without it, finally would remove the listener while the simulation is
        // still running.
        return await backend.simulator.simulate(store, backend.timing, input);
      } finally {
        connection.off('close', cancel);
      }
    },
    pauseRaceSimulation: command('pause'),
    resumeRaceSimulation: command('resume'),
    cancelRaceSimulation: command('cancel'),
  },
};
