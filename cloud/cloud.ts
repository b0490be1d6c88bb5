import { resolve } from 'node:path';
import { isPortTaken } from '../settings/portTaken';
import { readSettings } from '../settings/settings';
import { createCloudServer } from './cloudServer';

const PORT_RETRY_MS = 500;
const SILENT_TRIES = 10;
const ONE_HOUR = 3600;

/** If this process hangs, the application can tell the operator at which step. */
const reportStep = (step: string | null) => void (process.connected && process.send!(step));

const settings = readSettings(process.env);
const { port, hostname } = new URL(settings.cloudUrl);

const { server } = await createCloudServer({
  settings,
  folder: resolve(process.env.TVK_CLOUD_DIR || '.cache/cloud'),
  tokenLifeInSeconds: Number(process.env.TVK_CLOUD_TOKEN_SECONDS) || ONE_HOUR,
  platformAdmins: process.env.TVK_CLOUD_PLATFORM_ADMINS?.split(','),
  sendEmail: (to, text) => console.log(`\n  E-mail to ${to}\n  ${text}\n`),
  reportStep,
});
// From now on, this process reports its problems itself.
reportStep(null);

// After a restart of the application, the previous stand-in may still use the port for a moment.
let failedTries = 0;
server.on('error', (error) => {
  if (!isPortTaken(error)) throw error;
  if (++failedTries === SILENT_TRIES) {
    console.error(
      `Another program is using port ${port}, so nobody can sign in. It may be TVK, opened by another user of this computer. Close that program, or set TVK_PAGE_STAND_IN_PORT to another port.`,
    );
  }
  setTimeout(listen, PORT_RETRY_MS);
});

function listen(): void {
  server.listen(Number(port), hostname);
}
listen();

process.on('disconnect', () => process.exit());
// The application may have ended while this process was still starting.
if (process.connected === false) process.exit();
