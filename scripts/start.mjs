// Opens the application, after building what changed.
import { build } from './build.mjs';
import { run } from './run.mjs';

build(['programs', 'page', 'screens']);
run(process.execPath, ['dist/programs/main.js', ...process.argv.slice(2)]);
