import type { Resolvers } from '../generated/resolvers';
import { askReadModels } from './readModels';

export const resultResolvers: Resolvers = {
  Query: {
    getResultsByRacePage: askReadModels('resultsPage'),
  },
};
