// Installs exactly the locked packages, once for each lock file.
import { existsSync, lstatSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { installDebianPackages } from './debian.mjs';
import { projectRoot, succeeds, whenChanged } from './run.mjs';

const BUILD_TOOL = 'node_modules/vite/bin/vite.js';

/** The versions of Node whose database needs no compiler. */
const READY_MADE_FOR = ['22', '24'];

/** A link leads to another checkout's packages, which are not ours to replace. */
const hasLinkedPackages = () =>
  lstatSync(join(projectRoot, 'node_modules'), { throwIfNoEntry: false })?.isSymbolicLink() ?? false;

export function installPackages() {
  requireNode();
  if (hasLinkedPackages()) return;
  const inputs = ['package-lock.json'];
  const salt = `${process.version} ${process.platform} ${process.arch}`;
  whenChanged({ name: 'packages', inputs, result: BUILD_TOOL, salt }, () => {
    console.log('Installing the packages. This happens once, needs the internet and takes a few minutes.');
    const isInstalled = succeeds('npm', [
      'ci',
      '--ignore-scripts',
      '--no-audit',
      '--no-fund',
      '--loglevel=error',
    ]);
    // Without a network some versions of npm make only the folders, and call that a success.
    if (!isInstalled || !existsSync(join(projectRoot, BUILD_TOOL))) {
      endWith(
        'The packages could not be installed. The first start needs the internet: connect, then start again.',
      );
    }
    installDatabase();
  });
}

function endWith(message) {
  console.error(message);
  process.exit(1);
}

/** With an older one the build tools would fail after the long installation, and not say why. */
function requireNode() {
  const { engines } = JSON.parse(readFileSync(join(projectRoot, 'package.json'), 'utf8'));
  const oldest = engines.node.replace('>=', '');
  const { node } = process.versions;
  if (node.localeCompare(oldest, 'en', { numeric: true }) >= 0) return;
  endWith(`TVK needs Node ${oldest} or newer, and this is Node ${node}.`);
}

/** The one package with a part in machine code: it is downloaded ready-made, or else compiled here. */
function installDatabase() {
  const env = headersOfNode();
  const install = () =>
    succeeds('npm', ['rebuild', 'better-sqlite3', '--loglevel=error'], env) &&
    succeeds(process.execPath, ['-e', "new (require('better-sqlite3'))(':memory:')"]);
  if (install()) return;
  if (installDebianPackages(['python3', 'make', 'g++']) && install()) return;
  const version = process.versions.node.split('.')[0];
  const remedy = READY_MADE_FOR.includes(version)
    ? 'Connect to the internet'
    : `Install Node ${READY_MADE_FOR.join(' or ')}, for which it comes ready-made (this is Node ${version})`;
  endWith(
    `The database could not be installed. ${remedy}, or else install Python 3 and a C++ compiler; then start again.`,
  );
}

/** Node's own headers, where they came with it, so that compiling needs no download. */
function headersOfNode() {
  const folder = dirname(dirname(process.execPath));
  return existsSync(join(folder, 'include', 'node', 'node.h')) ? { npm_config_nodedir: folder } : {};
}
