/*
 * Serves the results views of a race. Most queries go straight to a read model through the shared
 * helpers. The swap preview is different: it swaps the times of two participants in a TimingDraft,
 * classifies that draft and hands the outcome to a read model, without saving the draft.
 */
import type { Resolvers } from '../generated/resolvers';
import { swapTimes } from '../timing/ownerChanges';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf } from './backendContext';
import { queryRecords, queryReadModels } from './readModels';

export const resultResolvers: Resolvers = {
  Query: {
    getResultsByRaceV2: queryRecords('resultsList'),
    getResultsByRacePage: queryReadModels('resultsPage'),
    getResultsPanelState: queryReadModels('panelState'),
    getResultsMenuSummary: queryReadModels('menuSummary'),
    getTimeVisualizationByRacePage: queryReadModels('timeVisualizationPage'),
    getPassingsByRaceSegmentPage: queryReadModels('segmentPage'),
    getParticipantRaceDetailState: queryReadModels('participantDetail'),
    getParticipantLiveTrackingProgress: queryReadModels('participantTracking'),

    getParticipantSwapRankingPreview: (_root, variables, context) => {
      const store = eventOf(context, variables.event_token);
      const source = store.participants.get(variables.source_participant_token);
      const target = store.participants.get(variables.target_participant_token);
      const race_token = source?.race_token;
      // Both participants must exist and be in the same race. Two participants without a race are
      // also turned down, although their race tokens would be equal.
      if (!source || !target || !race_token || race_token !== target.race_token) {
        return JSON.stringify({ available: false, participants: [] });
      }
      const draft = new TimingDraft(store);
      swapTimes(draft, source, target);
      const { participants, passings } = draft.classify().put;
      const swapped = [source.participant_token, target.participant_token];
      // The reclassified rows are passed as arguments because the swap exists only in the draft.
      return context.backend.readModels.query(store, 'swapPreview', {
        race_token,
        swapped,
        participants,
        passings,
      });
    },
  },
};
