import { GraphQLError } from 'graphql';
import type { RealmSyncStatus } from '../../renderer/domain/generated/records';
import type { Resolvers } from '../generated/resolvers';
import type { Backend } from '../server/backendContext';

const GATE_MODE = 'upload_gate_mode';

/** Without a cloud behind this backend there is nothing to synchronise, and that is what it tells. */
export const syncStatus = ({ records }: Backend): RealmSyncStatus => ({
  phase: 'local_only',
  download_status: 'LOCAL_ONLY',
  upload_status: 'LOCAL_ONLY',
  sync_disabled: true,
  connected: false,
  connecting: false,
  has_synced: false,
  upload_queue_count: 0,
  upload_gate_mode: records.read<string>(GATE_MODE) ?? 'LIVE',
});

export const cloudSyncResolvers: Resolvers = {
  Query: {
    getStartupSyncDecision: () => JSON.stringify({ local_ready: true, status: 'LOCAL_ONLY' }),
  },
  Mutation: {
    // There is no download that could be repeated.
    resyncPowerSync: () => 'RESYNC_NOT_READY',

    setPowerSyncUploadGateMode: (_root, { mode }, { backend }) => {
      if (mode !== 'LIVE' && mode !== 'PAUSED') throw new GraphQLError(`There is no upload mode "${mode}".`);
      backend.records.write(GATE_MODE, mode);
      backend.publisher.publish('realmUpdated', syncStatus(backend));
      return 'SUCCESS';
    },
  },
};
