import { EVENT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { Resolvers } from '../generated/resolvers';
import { Refusal, type RefusalReason } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import type { StoredPassing } from '../storage/records';
import { withoutSwitches } from '../storage/switches';
import { resetEvent, resetRace } from '../timing/resets';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf, type BackendContext } from './backendContext';

const CLEARED = ['start_timestamp', 'pauses', 'checkered_by'] as const;

/** Dashboards tell by it what they read before a reset. */
const nextGeneration = (store: EventStore) => ({
  values: { reset_generation: store.value('reset_generation', 0) + 1 },
});

/** Deletes some of an event's passings and decides anew about the rest. */
function removePassings(
  { backend }: BackendContext,
  draft: TimingDraft,
  isMeant: (passing: StoredPassing) => boolean,
) {
  for (const passing of draft.store.passings.values()) {
    if (isMeant(passing)) draft.removePassing(passing.passing_token);
  }
  return { processed_passing_rows: backend.timing.save(draft).removed.length };
}

export const resetResolvers: Resolvers = {
  Mutation: {
    resetRace: (_root, { event_token, race_token }, context) => {
      const { publisher, timing } = context.backend;
      const store = eventOf(context, event_token);
      const race = store.races.get(race_token);
      if (!race) throw new Refusal('The race was not found.');
      timing.preparation.during(event_token, { race_token }, () => {
        const draft = new TimingDraft(store);
        resetRace(draft, race);
        timing.save(draft, nextGeneration(store));
      });
      publisher.publish(
        'raceReset',
        { event_token, race_token, reset_scope: 'race-reset' },
        { event_token, race_token },
      );
      timing.announceRace(store, store.races.get(race_token) ?? race, CLEARED);
      return 'SUCCESS';
    },

    resetEvent: (_root, { event_token }, context) => {
      const { publisher, timing } = context.backend;
      const store = eventOf(context, event_token);
      // Only the cloud can take back what was published.
      if (store.event.status === EVENT_STATUS.PUBLISHED && !context.caller.isWeb)
        return 'A published event cannot be reset.' satisfies RefusalReason;
      timing.preparation.during(event_token, {}, () => {
        const draft = new TimingDraft(store);
        resetEvent(draft);
        timing.save(draft, nextGeneration(store));
      });
      publisher.publish(
        'raceReset',
        { event_token, race_token: null, reset_scope: 'event-reset' },
        { event_token },
      );
      for (const race of store.races.values()) timing.announceRace(store, race, CLEARED);
      return 'SUCCESS';
    },

    resetCheckpoint: (_root, { event_token, checkpoint_token, race_token }, context) => {
      const store = eventOf(context, event_token);
      const checkpoint = store.checkpoints.get(checkpoint_token);
      if (!checkpoint) throw new Refusal('The checkpoint was not found.');
      if (checkpoint.process_passings) return 'CheckpointIsProcessingPassings' satisfies RefusalReason;
      const work = { cleanup_scope: 'checkpoint-reset', checkpoint_token, race_token };
      const draft = new TimingDraft(store);
      // The other races still need to know when the checkpoint was open.
      if (!race_token) draft.putCheckpoint(withoutSwitches(checkpoint));
      context.backend.timing.preparation.during(event_token, work, () =>
        removePassings(
          context,
          draft,
          (passing) =>
            passing.checkpoint_token === checkpoint_token &&
            (!race_token || passing.race_token === race_token),
        ),
      );
      return 'SUCCESS';
    },

    purgeLocalDevicePassings: (_root, { event_token, device_token }, context) => {
      const store = eventOf(context, event_token);
      const work = { cleanup_scope: 'device-purge', device_token };
      const draft = new TimingDraft(store);
      const device = store.devices.get(device_token);
      if (device) draft.putDevice(withoutSwitches(device));
      context.backend.timing.preparation.during(event_token, work, () =>
        removePassings(context, draft, (passing) => passing.device_token === device_token),
      );
      return 'SUCCESS';
    },
  },

  Query: {
    getEventCompactPrewarmStatus: (_root, { event_token }, context) => {
      eventOf(context, event_token);
      return JSON.stringify(context.backend.timing.preparation.statusOf(event_token));
    },

    prewarmEventCompactState: async (_root, { event_token, wait }, context) => {
      const { readModels, timing } = context.backend;
      const results = readModels.ask(eventOf(context, event_token), 'eventCompactState', {});
      const prepared = timing.preparation.untilReady(event_token, results);
      if (wait) await prepared;
      return JSON.stringify(timing.preparation.statusOf(event_token));
    },
  },
};
