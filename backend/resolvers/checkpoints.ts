import type {
  CheckpointRaceAssignation,
  RaceCheckpoint,
  RaceCheckpointPlacementUpdateInput,
} from '../../renderer/domain/generated/records';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration } from '../messages/announcements';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { changedFields, withFields } from '../storage/recordChanges';
import type { StoredCheckpoint } from '../storage/records';
import { newToken } from '../storage/timingDatabase';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf, type BackendContext } from './backendContext';

const NEW_CHECKPOINT = {
  process_passings: true,
  show_notifications: true,
  bounce_time: 60,
  time_correction_seconds: 0,
};

/**
 * Opening or closing a checkpoint only affects new readings. After a change of any field that is not listed here,
 * stored readings are classified again.
 */
const NOT_CLASSIFIED_AGAIN = ['name', 'latitude', 'longitude', 'show_notifications', 'process_passings'];

function racesUsing(store: EventStore, checkpointToken: string): CheckpointRaceAssignation[] {
  return [...store.races.values()].flatMap(({ race_token, name: race_name, checkpoints }) =>
    (checkpoints ?? [])
      .filter((entry) => entry.checkpoint_token === checkpointToken)
      .map(({ lap_id, checkpoint_type, multiple_laps }) => ({
        race_token,
        race_name,
        lap_id,
        checkpoint_type,
        multiple_laps,
      })),
  );
}

function announceCheckpoint(
  context: BackendContext,
  store: EventStore,
  checkpointToken: string,
  changed: readonly string[],
) {
  const path = `checkpoints.${checkpointToken}`;
  announceConfiguration(context.backend, store, {
    fields: changed.length > 0 ? changed.map((field) => `${path}.${field}`) : [path],
    checkpoints: [checkpointToken],
    structural: changed.includes('time_correction_seconds'),
  });
}

/** Updates without a known id are matched by checkpoint and position in the list. */
function isEntryOf(entry: RaceCheckpoint, index: number, update: RaceCheckpointPlacementUpdateInput) {
  const { race_checkpoint_id: id, checkpoint_token } = update;
  return (
    entry.race_checkpoint_id === id ||
    entry.checkpoint_token === (checkpoint_token ?? id) ||
    `${entry.checkpoint_token}:${index}` === id
  );
}

/**
 * All passes of a checkpoint get the same point. Placements in an older format are removed, because they would take
 * precedence.
 */
function withPlacements(
  entries: readonly RaceCheckpoint[],
  updates: readonly RaceCheckpointPlacementUpdateInput[],
): RaceCheckpoint[] {
  const pointOf = new Map<string | null | undefined, number | null>();
  entries.forEach((entry, index) => {
    const update = updates.find((each) => isEntryOf(entry, index, each));
    if (update) pointOf.set(entry.checkpoint_token, update.route_point_index ?? null);
  });
  return entries.map((entry) => {
    const route_point_index = pointOf.get(entry.checkpoint_token);
    if (route_point_index === undefined) return entry;
    const placement = { route_point_index, placed_at: new Date().toISOString() };
    return { ...entry, placement };
  });
}

export const checkpointResolvers: Resolvers = {
  Query: {
    getCheckpointsList: (_root, { event_token }, context) => [
      ...eventOf(context, event_token).checkpoints.values(),
    ],
    getCheckpointsRacesAssignationDetailed: (_root, { event_token }, context) => {
      const store = eventOf(context, event_token);
      return [...store.checkpoints.values()].map((checkpoint) => ({
        ...checkpoint,
        races: racesUsing(store, checkpoint.checkpoint_token),
      }));
    },
  },
  Mutation: {
    newCheckpoint: (_root, { event_token, checkpoint }, context) => {
      const store = eventOf(context, event_token);
      if (!checkpoint.name?.trim()) throw new Refusal('A name for the checkpoint is required');
      const checkpoint_token = newToken();
      const stored = withFields(NEW_CHECKPOINT, checkpoint);
      store.save({ put: { checkpoints: [{ ...stored, checkpoint_token }] } });
      announceCheckpoint(context, store, checkpoint_token, []);
      return 'SUCCESS';
    },

    saveCheckpoint: async (_root, { event_token, checkpoint_token, checkpoint }, context) => {
      const store = eventOf(context, event_token);
      const old = store.checkpoints.get(checkpoint_token);
      if (!old) throw new Refusal('CheckpointNotFound');
      const next = withFields<StoredCheckpoint>(old, checkpoint);
      if (!next.name?.trim()) throw new Refusal('A name for the checkpoint is required');
      const changed = changedFields(old, next);
      if (changed.length === 0) return 'NothingToSave';

      if (changed.some((field) => !NOT_CLASSIFIED_AGAIN.includes(field))) {
        const draft = new TimingDraft(store);
        draft.putCheckpoint(next);
        await context.backend.timing.saveSettings(draft);
      } else store.save({ put: { checkpoints: [next] } });
      announceCheckpoint(context, store, checkpoint_token, changed);
      return 'SUCCESS';
    },

    deleteCheckpoint: (_root, { event_token, checkpoint_token }, context) => {
      const store = eventOf(context, event_token);
      const [race] = racesUsing(store, checkpoint_token);
      if (race) throw new Refusal('The race "{{name}}" uses this checkpoint.', race.race_name);
      const devices = [...store.devices.values()]
        .filter((device) => device.checkpoints?.includes(checkpoint_token))
        .map((device) => ({
          ...device,
          checkpoints: device.checkpoints?.filter((token) => token !== checkpoint_token),
        }));
      store.save({ put: { devices }, remove: { checkpoints: [checkpoint_token] } });
      announceCheckpoint(context, store, checkpoint_token, []);
      return 'SUCCESS';
    },

    saveRaceCourse: (_root, { event_token, race_token, course, ...points }, context) => {
      const store = eventOf(context, event_token);
      const race = store.races.get(race_token);
      if (!race) throw new Refusal('RaceNotFound');
      const checkpoints = (points.checkpoint_positions ?? []).flatMap(
        ({ checkpoint_token, latitude, longitude }) => {
          const checkpoint = store.checkpoints.get(checkpoint_token);
          return checkpoint ? [{ ...checkpoint, latitude, longitude }] : [];
        },
      );
      const next = {
        ...race,
        course,
        checkpoints: withPlacements(race.checkpoints ?? [], points.checkpoint_placements ?? []),
      };
      store.save({ put: { races: [next], checkpoints } });
      announceConfiguration(context.backend, store, {
        fields: [`races.${race_token}.course`, 'checkpoints'],
        races: [race_token],
        checkpoints: checkpoints.map((checkpoint) => checkpoint.checkpoint_token),
      });
      return 'SUCCESS';
    },
  },
};
