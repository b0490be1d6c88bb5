// Opens the application, after building what changed.
import { ensureBrowser } from './browser.mjs';
import { build } from './build.mjs';

build(['programs', 'page', 'screens']);
await ensureBrowser();
await import('../dist/programs/main.js');
