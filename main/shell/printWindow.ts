import { setTimeout as wait } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import type { DevToolsSession } from './devtools';
import type { InstalledBrowser } from './InstalledBrowser';

const SIZE = { width: 1024, height: 768 };
const LOAD_TIMEOUT_MS = 10_000;
const POLL_MS = 50;
/** The viewer draws the document after it has loaded it. */
const VIEWER_PAUSE_MS = 350;

let lastNumber = 0;

/**
 * Shows the PDF in a window of its own with the print dialog over it. The browser does not tell whether the operator
 * printed; the window stays, so that after a cancelled dialog the document is still there.
 */
export async function openPrintWindow(browser: InstalledBrowser, path: string): Promise<void> {
  const url = `${pathToFileURL(path).href}#${++lastNumber}`;
  const { session, targetId } = await browser.openWindow(url, SIZE);
  await browser.placeWindow(targetId, SIZE, undefined);

  const deadline = performance.now() + LOAD_TIMEOUT_MS;
  while (!(await showsDocument(session, url))) {
    if (performance.now() > deadline) throw new Error('Failed to load PDF: -7 ERR_TIMED_OUT');
    await wait(POLL_MS);
  }
  await wait(VIEWER_PAUSE_MS);
  await session.send('Runtime.evaluate', { expression: 'window.print()', userGesture: true });
}

/** The viewer holds the document itself in a frame. */
async function showsDocument(session: DevToolsSession, url: string): Promise<boolean> {
  const { targetInfos } = await session.send('Target.getTargets', { filter: [{ type: 'iframe' }] });
  return targetInfos.some((target) => url.startsWith(target.url));
}
