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
    simulateRace: (_root, { input }, context) => {
      const { simulator, timing } = context.backend;
      return simulator.simulate(eventOf(context, input.event_token), timing, input);
    },
    pauseRaceSimulation: command('pause'),
    resumeRaceSimulation: command('resume'),
    cancelRaceSimulation: command('cancel'),
  },
};
