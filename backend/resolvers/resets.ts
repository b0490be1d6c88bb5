import { EVENT_STATUS, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import type { Resolvers } from '../generated/resolvers';
import { Refusal, type RefusalReason } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import type { StoredPassing, StoredRace } from '../storage/records';
import { withoutSwitches } from '../storage/switches';
import { resetEvent, resetRace } from '../timing/resets';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf, type BackendContext } from './backendContext';

const CLEARED = ['start_timestamp', 'pauses', 'checkered_by'] as const;

/** Dashboards use this number to recognise data from before a reset. */
const nextGeneration = (store: EventStore) => ({
  values: { reset_generation: store.value('reset_generation', 0) + 1 },
});

/** Call this again after each step of a reset, because the operator may have deleted the race in the meantime. */
function raceOf({ races }: EventStore, raceToken: string): StoredRace {
  const race = races.get(raceToken);
  if (!race) throw new Refusal('The race was not found.');
  return race;
}

/** A laps race is classified as a whole. Removing its passings in steps would change its checkered flag each time. */
const isOfLapsRace = ({ races }: EventStore, { race_token }: StoredPassing) =>
  races.get(race_token ?? '')?.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;

/**
 * Deletes most passings of a large race in steps, so that the reset itself is short. If the computer fails in between,
 * the operator can reset the race again.
 */
const removeInSteps = (
  { backend }: BackendContext,
  store: EventStore,
  isSelected: (passing: StoredPassing) => boolean = () => true,
) => backend.timing.remove(store, (passing) => isSelected(passing) && !isOfLapsRace(store, passing));

async function removePassings(
  context: BackendContext,
  store: EventStore,
  isSelected: (passing: StoredPassing) => boolean,
  changeSettings: (draft: TimingDraft) => void,
) {
  // Removing passings can move other passings to the same checkpoint. The moved passings must be kept, so the selection
  // is made first.
  const selected = [...store.passings.values()].filter(isSelected);
  context.backend.timing.transferDecisions(store, selected);
  await removeInSteps(context, store, isSelected);
  const draft = new TimingDraft(store);
  changeSettings(draft);
  for (const { passing_token } of selected) {
    if (store.passings.has(passing_token)) draft.removePassing(passing_token);
  }
  await context.backend.timing.saveSettings(draft);
  return { processed_passing_rows: selected.length };
}

export const resetResolvers: Resolvers = {
  Mutation: {
    resetRace: async (_root, { event_token, race_token }, context) => {
      const { publisher, timing } = context.backend;
      const store = eventOf(context, event_token);
      raceOf(store, race_token);
      await timing.preparation.during(event_token, { race_token }, async () => {
        await removeInSteps(context, store, (passing) => passing.race_token === race_token);
        const draft = new TimingDraft(store);
        resetRace(draft, raceOf(store, race_token));
        await timing.saveSettings(draft, nextGeneration(store));
      });
      publisher.publish(
        'raceReset',
        { event_token, race_token, reset_scope: 'race-reset' },
        { event_token, race_token },
      );
      timing.notifier.notifyRace(store, raceOf(store, race_token), CLEARED);
      return 'SUCCESS';
    },

    resetEvent: async (_root, { event_token }, context) => {
      const { publications, publisher, timing } = context.backend;
      const store = eventOf(context, event_token);
      // Only the cloud can withdraw published data.
      if (store.event.status === EVENT_STATUS.PUBLISHED && !context.caller.isWeb)
        return 'A published event cannot be reset.' satisfies RefusalReason;
      // The cloud deletes the public lists after this response.
      await publications.duringReset(store, async () => {
        await timing.preparation.during(event_token, {}, async () => {
          await removeInSteps(context, store);
          const draft = new TimingDraft(store);
          resetEvent(draft);
          await timing.saveSettings(draft, nextGeneration(store));
        });
        publisher.publish(
          'raceReset',
          { event_token, race_token: null, reset_scope: 'event-reset' },
          { event_token },
        );
        for (const race of store.races.values()) timing.notifier.notifyRace(store, race, CLEARED);
      });
      return 'SUCCESS';
    },

    resetCheckpoint: async (_root, { event_token, checkpoint_token, race_token }, context) => {
      const store = eventOf(context, event_token);
      const checkpoint = store.checkpoints.get(checkpoint_token);
      if (!checkpoint) throw new Refusal('The checkpoint was not found.');
      if (checkpoint.process_passings) return 'CheckpointIsProcessingPassings' satisfies RefusalReason;
      const work = { cleanup_scope: 'checkpoint-reset', checkpoint_token, race_token };
      await context.backend.timing.preparation.during(event_token, work, () =>
        removePassings(
          context,
          store,
          (passing) =>
            passing.checkpoint_token === checkpoint_token &&
            (!race_token || passing.race_token === race_token),
          (draft) => {
            const present = store.checkpoints.get(checkpoint_token);
            // The other races still need to know when the checkpoint was open.
            if (!race_token && present) draft.putCheckpoint(withoutSwitches(present));
          },
        ),
      );
      return 'SUCCESS';
    },

    purgeLocalDevicePassings: async (_root, { event_token, device_token }, context) => {
      const store = eventOf(context, event_token);
      const work = { cleanup_scope: 'device-purge', device_token };
      await context.backend.timing.preparation.during(event_token, work, () =>
        removePassings(
          context,
          store,
          (passing) => passing.device_token === device_token,
          (draft) => {
            const device = store.devices.get(device_token);
            if (device) draft.putDevice(withoutSwitches(device));
          },
        ),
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
      const results = readModels.query(eventOf(context, event_token), 'eventCompactState', {});
      const prepared = timing.preparation.untilReady(event_token, results);
      if (wait) await prepared;
      return JSON.stringify(timing.preparation.statusOf(event_token));
    },
  },
};
