// Installs exactly the locked packages, once for each lock file.
import {
  copyFileSync,
  existsSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join } from 'node:path';
import { installDebianPackages } from './debian.mjs';
import { doOnce, hashOf, projectRoot, succeeds } from './run.mjs';

const BUILD_TOOL = 'node_modules/vite/bin/vite.js';
const PACKAGES = join(projectRoot, 'node_modules');
/** Lies among the packages, so it moves with them. */
const NOTE = '.installed.json';
/** What is being installed, until it takes its place. */
const INSTALLATIONS = join(projectRoot, '.cache', 'packages');

/** The versions of Node whose database needs no compiler. */
const READY_MADE_FOR = ['22', '24'];

/** A link leads to another checkout's packages, which are not ours to replace. */
const hasLinkedPackages = () => lstatSync(PACKAGES, { throwIfNoEntry: false })?.isSymbolicLink() ?? false;

export async function installPackages() {
  requireNode();
  if (hasLinkedPackages()) return;
  const wanted = {
    lock: hashOf(['package-lock.json']),
    // The database fits every Node of the same main version.
    system: `${process.versions.modules} ${process.platform} ${process.arch}`,
  };
  const areThere = (packages) => {
    const { lock, system } = noteIn(packages);
    return lock === wanted.lock && system === wanted.system;
  };
  noteEarlierInstallation(wanted);
  await doOnce({ what: 'installing the packages', isDone: () => areThere(PACKAGES) }, () => {
    const ready = foldersIn(INSTALLATIONS).find((folder) => areThere(join(folder, 'node_modules')));
    replacePackages(ready ?? installBeside(wanted));
  });
}

/** The packages in use stay until the new ones work: with those of another Node this one could not start at a venue. */
function installBeside(wanted) {
  console.log('Installing the packages. This happens once, needs the internet and takes a few minutes.');
  clearInstallations();
  mkdirSync(INSTALLATIONS, { recursive: true });
  // With a name of its own: what an installation that was killed has started may still be writing.
  const folder = mkdtempSync(join(INSTALLATIONS, 'new-'));
  for (const file of ['package.json', 'package-lock.json', '.npmrc']) {
    copyFileSync(join(projectRoot, file), join(folder, file));
  }
  // What npm has kept needs no network, and npm would ask it for each package, for minutes where there is none.
  if (
    !installFrom(folder, ['--offline', '--loglevel=silent']) &&
    !installFrom(folder, ['--loglevel=error'])
  ) {
    giveUp(
      'The packages could not be installed. The first start needs the internet: connect, then start again.',
      wanted,
    );
  }
  installDatabase(folder, wanted);
  writeNote(join(folder, 'node_modules'), wanted);
  return folder;
}

function installFrom(folder, options) {
  const isInstalled = succeeds('npm', ['ci', '--ignore-scripts', ...options], {}, folder);
  // Without a network some versions of npm make only the folders, and call that a success.
  return isInstalled && existsSync(join(folder, BUILD_TOOL));
}

function replacePackages(folder) {
  try {
    if (existsSync(PACKAGES)) renameSync(PACKAGES, join(folder, 'former'));
    renameSync(join(folder, 'node_modules'), PACKAGES);
  } catch (error) {
    // Windows moves no folder from which a program runs.
    endWith(
      `The new packages are ready, but the former ones are in use. Close TVK and whatever else runs from this folder, then start again. (${error.code})`,
    );
  }
  clearInstallations();
}

function clearInstallations() {
  try {
    rmSync(INSTALLATIONS, { recursive: true, force: true, maxRetries: 3 });
  } catch {
    // Next time.
  }
}

const foldersIn = (parent) =>
  existsSync(parent) ? readdirSync(parent).map((name) => join(parent, name)) : [];

/** Before there were notes, a stamp told of a finished installation. Its packages are as good: none are installed anew. */
function noteEarlierInstallation(wanted) {
  const stampFile = join(projectRoot, '.cache', 'stamps', 'packages');
  if (
    !existsSync(stampFile) ||
    !existsSync(join(projectRoot, BUILD_TOOL)) ||
    existsSync(join(PACKAGES, NOTE))
  )
    return;
  const stamp = hashOf(['package-lock.json'], `${process.version} ${process.platform} ${process.arch}`);
  if (readFileSync(stampFile, 'utf8') === stamp) writeNote(PACKAGES, wanted);
}

const writeNote = (packages, wanted) =>
  writeFileSync(join(packages, NOTE), JSON.stringify({ ...wanted, node: process.version }));

/** For whom these packages were installed; nothing when their installation was not finished. */
function noteIn(packages) {
  try {
    return JSON.parse(readFileSync(join(packages, NOTE), 'utf8'));
  } catch {
    return {};
  }
}

/** Where there is no internet, the Node of the packages in use helps at once. */
function giveUp(message, { lock }) {
  clearInstallations();
  const former = noteIn(PACKAGES);
  endWith(former.lock === lock ? `${message} Or start TVK with Node ${former.node}, as before.` : message);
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
function installDatabase(folder, wanted) {
  const env = headersOfNode();
  const install = () =>
    succeeds('npm', ['rebuild', 'better-sqlite3', '--loglevel=error'], env, folder) &&
    succeeds(process.execPath, ['-e', "new (require('better-sqlite3'))(':memory:')"], {}, folder);
  if (install()) return;
  if (installDebianPackages(['python3', 'make', 'g++']) && install()) return;
  const version = process.versions.node.split('.')[0];
  const remedy = READY_MADE_FOR.includes(version)
    ? 'Connect to the internet'
    : `Install Node ${READY_MADE_FOR.join(' or ')}, for which it comes ready-made (this is Node ${version})`;
  giveUp(
    `The database could not be installed. ${remedy}, or else install Python 3 and a C++ compiler; then start again.`,
    wanted,
  );
}

/** Node's own headers, where they came with it, so that compiling needs no download. */
function headersOfNode() {
  const folder = dirname(dirname(process.execPath));
  return existsSync(join(folder, 'include', 'node', 'node.h')) ? { npm_config_nodedir: folder } : {};
}
