import { join, resolve } from 'node:path';
import { readSettings } from '../settings/settings';
import { loadCloudAccount } from './server/cloudAccount';
import { openLog } from './server/log';
import { startBackend } from './server/startBackend';

const { env } = process;
const settings = readSettings(env);
const log = openLog(env.TVK_DIAGNOSTICS_DIR, env.TVK_DIAGNOSTICS_SESSION_ID);

const dataFolder =
  env.TVK_DATA_DIR ||
  (env.TVK_TEST_PROFILE_DIR ? join(env.TVK_TEST_PROFILE_DIR, 'data') : resolve('.cache', 'backend', 'data'));

const backend = await startBackend({
  dataFolder,
  port: settings.backendPort,
  userPool: settings.userPool,
  loadAccount: loadCloudAccount(settings.cloudApi.graphqlUrl),
  log,
});
if (!env.TVK_DATA_DIR) console.log(`Timing backend on port ${backend.port}, data in ${dataFolder}`);
