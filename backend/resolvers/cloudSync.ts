import type { EventConfigurationChange, RealmSyncStatus } from '../../renderer/domain/generated/records';
import type { Resolvers } from '../generated/resolvers';
import { Refusal } from '../refusals';
import { companyOf, eventOf, type Backend } from './backendContext';

const GATE_MODE_KEY = 'upload_gate_mode';

/** All data is local, so there is nothing to synchronise. */
export const syncStatus = ({ records }: Backend): RealmSyncStatus => ({
  phase: 'local_only',
  download_status: 'LOCAL_ONLY',
  upload_status: 'LOCAL_ONLY',
  sync_disabled: true,
  connected: false,
  connecting: false,
  has_synced: false,
  upload_queue_count: 0,
  upload_gate_mode: records.read<string>(GATE_MODE_KEY) ?? 'LIVE',
});

function parseNotice(update: string): EventConfigurationChange {
  const text = (value: unknown) =>
    value == null || typeof value === 'string' ? value : JSON.stringify(value);
  try {
    const notice = JSON.parse(update) as EventConfigurationChange;
    return {
      ...notice,
      timing_deltas: text(notice.timing_deltas),
      device_deltas: text(notice.device_deltas),
      source: notice.source ?? 'cloud',
    };
  } catch {
    throw new Refusal('The notification is not valid.');
  }
}

export const cloudSyncResolvers: Resolvers = {
  Query: {
    getStartupSyncDecision: () => JSON.stringify({ local_ready: true, status: 'LOCAL_ONLY' }),
  },
  Mutation: {
    // The cloud's notice has no values, so the page refetches the changed fields from this backend.
    applyEventConfigurationUpdate: (_root, { update }, context) => {
      const change = parseNotice(update);
      const store = eventOf(context, change.event_token ?? '');
      context.backend.publisher.publish('eventConfigurationUpdated', change, { event_token: store.token });
      return change;
    },

    // All data is local, so there is no download to repeat.
    resyncPowerSync: () => 'RESYNC_NOT_READY',

    setPowerSyncUploadGateMode: (_root, { mode }, context) => {
      const { backend } = context;
      companyOf(context, null);
      if (mode !== 'LIVE' && mode !== 'PAUSED')
        throw new Refusal('The upload mode "{{name}}" does not exist.', mode);
      backend.records.write(GATE_MODE_KEY, mode);
      backend.publisher.publish('realmUpdated', syncStatus(backend));
      return 'SUCCESS';
    },
  },
};
