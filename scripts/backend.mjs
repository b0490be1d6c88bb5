/*
 * Brings the programs up to date, then runs the backend with this command's arguments.
 */
import { build } from './build.mjs';
import { run } from './run.mjs';

await build(['programs']);
run(process.execPath, ['dist/programs/backend.js', ...process.argv.slice(2)]);
