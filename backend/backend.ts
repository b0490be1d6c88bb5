import { join, resolve } from 'node:path';
import { setFlagsFromString } from 'node:v8';
import { Worker } from 'node:worker_threads';
import { readSettings } from '../settings/settings';
import { createExampleEvent } from './exampleEvent';
import { openLog } from './log';
import { startBackend } from './server/startBackend';
import { handleStopRequests } from './server/stopRequests';

const { env } = process;
const settings = readSettings(env);
const log = openLog(env.TVK_DIAGNOSTICS_DIR, env.TVK_DIAGNOSTICS_SESSION_ID);

// This process should leave memory for the other programs on the race laptop. By default, Node lets its memory grow
// fourfold before it frees any.
setFlagsFromString('--heap-growing-percent=40');

const startThread = (program: string, databaseFile: string) =>
  new Worker(join(import.meta.dirname, program), { workerData: databaseFile });

/** This thread creates few short-lived objects. */
function startReadModels(databaseFile: string): Worker {
  setFlagsFromString('--max-semi-space-size=8');
  return startThread('readModels.js', databaseFile);
}

const dataFolder =
  env.TVK_DATA_DIR ||
  (env.TVK_TEST_PROFILE_DIR ? join(env.TVK_TEST_PROFILE_DIR, 'data') : resolve('.cache', 'backend', 'data'));

const backend = await startBackend({
  dataFolder,
  port: settings.backendPort,
  launch: settings.launch,
  screensPort: settings.screensPort,
  userPool: settings.userPool,
  cloudGraphqlUrl: settings.cloudApi.graphqlUrl,
  startReadModels,
  startArchiveWork: (databaseFile) => startThread('archiveWork.js', databaseFile),
  log,
  onDamage: (damage) => process.send?.({ type: 'tvk-damaged-data', ...damage }),
  onPortTaken: (isTaken) => {
    const port = settings.backendPort;
    process.send?.({ type: 'tvk-port-taken', port, isTaken });
    if (!isTaken) return console.log(`Port ${port} is free now. Timing has started.`);
    console.error(
      `Another program is using port ${port}, so TVK cannot start timing. It may be TVK, opened by another user of this computer. Close that program, or set TVK_PAGE_BACKEND_PORT to another port.`,
    );
  },
  developmentOrigins: settings.developmentOrigins,
});

handleStopRequests(process, backend, log);
// A failed step must not end the timing of a race. What was stored is still valid.
process.on('uncaughtException', (error) => log.error('unexpected failure', error));
process.on('unhandledRejection', (error) => log.error('unexpected failure', error));

if (!env.TVK_DATA_DIR) console.log(`Timing backend on port ${backend.port}, data in ${dataFolder}`);

if (process.argv.includes('--example')) {
  const { company_api_token } = await backend.accounts.owner;
  const hasEvents = backend.database.eventsOf(company_api_token).length > 0;
  if (!hasEvents) await createExampleEvent(backend, company_api_token);
}
