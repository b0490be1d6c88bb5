import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { StoredRace } from '../../backend/storage/records';
import { startBackendProcess } from '../../backend/testing/backendProcess';
import { signTestToken } from '../../backend/testing/testBackend';
import { buildBenchPage, launchBrowser } from '../tools/browserPage';
import { createRaceDay, EVENT, RACE } from './raceDay';

interface DashboardOptions {
  participants: number;
  startedMinutesAgo?: number;
  /** Overrides fields of the default classical race. */
  race?: Partial<StoredRace>;
  size?: { width: number; height: number };
  language?: string;
}

/** Uses a real browser, and a timing backend in a separate process. */
export async function openDashboard(options: DashboardOptions) {
  const { participants, startedMinutesAgo, size = { width: 1320, height: 925 }, language = 'en' } = options;
  const backend = await startBackendProcess(
    await createRaceDay(participants, startedMinutesAgo, options.race),
  );
  const folder = await buildBenchPage('dashboard-page', { TVK_PAGE_BACKEND_PORT: backend.port });
  const browser = await launchBrowser(['--allow-file-access-from-files']);
  const page = await browser.newPage({ viewport: size, locale: language });
  await page.goto(pathToFileURL(join(folder, 'index.html')).href);
  await page.waitForFunction(() => 'showDashboard' in window);
  await page.evaluate(
    (visit) => (window as unknown as { showDashboard: (visit: object) => void }).showDashboard(visit),
    { idToken: await signTestToken(), eventToken: EVENT, raceToken: RACE.race_token, raceName: RACE.name },
  );
  return {
    backend,
    page,
    async close() {
      await browser.close();
      await backend.stop();
    },
  };
}
