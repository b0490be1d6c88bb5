// Installs exactly the locked packages, once for each lock file.
import { existsSync, lstatSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { installDebianPackages } from './debian.mjs';
import { projectRoot, run, succeeds, whenChanged } from './run.mjs';

/** A link leads to another checkout's packages, which are not ours to replace. */
const hasLinkedPackages = () =>
  lstatSync(join(projectRoot, 'node_modules'), { throwIfNoEntry: false })?.isSymbolicLink() ?? false;

export function installPackages() {
  requireNode();
  if (hasLinkedPackages()) return;
  const inputs = ['package-lock.json'];
  const salt = `${process.version} ${process.platform} ${process.arch}`;
  whenChanged({ name: 'packages', inputs, result: 'node_modules/vite', salt }, () => {
    console.log('Installing the packages. This happens once and takes a few minutes.');
    run('npm', ['ci', '--ignore-scripts', '--no-audit', '--no-fund', '--loglevel=error']);
    installDatabase();
  });
}

/** With an older one the build tools would fail after the long installation, and not say why. */
function requireNode() {
  const { engines } = JSON.parse(readFileSync(join(projectRoot, 'package.json'), 'utf8'));
  const oldest = engines.node.replace('>=', '');
  const { node } = process.versions;
  if (node.localeCompare(oldest, 'en', { numeric: true }) >= 0) return;
  console.error(`TVK needs Node ${oldest} or newer, and this is Node ${node}.`);
  process.exit(1);
}

/** The one package with a part in machine code: it is downloaded ready-made, or else compiled here. */
function installDatabase() {
  const env = headersOfNode();
  const install = () => succeeds('npm', ['rebuild', 'better-sqlite3', '--loglevel=error'], env);
  if (install()) return;
  if (installDebianPackages(['python3', 'make', 'g++']) && install()) return;
  console.error('The database could not be installed: install Python 3 and a C++ compiler, then try again.');
  process.exit(1);
}

/** Node's own headers, where they came with it, so that compiling needs no download. */
function headersOfNode() {
  const folder = dirname(dirname(process.execPath));
  return existsSync(join(folder, 'include', 'node', 'node.h')) ? { npm_config_nodedir: folder } : {};
}
