// Makes sure that a browser is installed, because the application's window needs one.
import { installDebianPackages } from './debian.mjs';

/** The programs must already be built. Exits if there is no browser and none can be installed. */
export async function ensureBrowser() {
  const { findBrowser, MISSING_BROWSER } = await import('../dist/programs/browser.js');
  if (findBrowser()) return;
  if (!process.env.TVK_BROWSER && installDebianPackages(['chromium']) && findBrowser()) return;
  console.error(MISSING_BROWSER);
  process.exit(1);
}
