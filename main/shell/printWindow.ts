import { setTimeout as wait } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import type { DevToolsSession } from './devtools';
import type { InstalledBrowser } from './InstalledBrowser';

const SIZE = { width: 1024, height: 768 };
const LOAD_TIMEOUT_MS = 10_000;
const POLL_MS = 50;
/** The viewer needs some time to draw a loaded document. */
const VIEWER_PAUSE_MS = 350;

let lastNumber = 0;

/**
 * The browser does not report whether the operator printed. The window therefore stays open, so that they can try
 * again.
 */
export async function openPrintWindow(browser: InstalledBrowser, path: string): Promise<void> {
  const url = `${pathToFileURL(path).href}#${++lastNumber}`;
  const { session, targetId } = await browser.openWindow(url, SIZE);
  await browser.placeWindow(targetId, SIZE, undefined);

  const deadline = performance.now() + LOAD_TIMEOUT_MS;
  while (!(await showsDocument(session, url))) {
    if (performance.now() > deadline) {
      await browser.closeWindow(targetId);
      throw new Error('Failed to load PDF: -7 ERR_TIMED_OUT');
    }
    await wait(POLL_MS);
  }
  await wait(VIEWER_PAUSE_MS);
  await session.send('Runtime.evaluate', { expression: 'window.print()', userGesture: true });
}

/** The viewer shows the document itself in an inner frame. */
async function showsDocument(session: DevToolsSession, url: string): Promise<boolean> {
  const { targetInfos } = await session.send('Target.getTargets', { filter: [{ type: 'iframe' }] });
  return targetInfos.some((target) => url.startsWith(target.url));
}
