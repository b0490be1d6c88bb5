// Installs exactly the packages in the lock file, unless they are already installed.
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
/** This file is inside the packages' folder, so that it moves with the packages. */
const NOTE = '.installed.json';
/** New packages are installed here, and then replace the current ones. */
const INSTALLATIONS = join(projectRoot, '.cache', 'packages');

/** The Node versions for which a precompiled database package can be downloaded. */
const PRECOMPILED_FOR = ['22', '24'];

/** If the folder is a symbolic link, the packages belong to another checkout and must not be replaced. */
const hasLinkedPackages = () => lstatSync(PACKAGES, { throwIfNoEntry: false })?.isSymbolicLink() ?? false;

export async function installPackages() {
  requireNode();
  if (hasLinkedPackages()) return;
  const wanted = {
    lock: hashOf(['package-lock.json']),
    // A compiled database package works with every Node of the same major version.
    system: `${process.versions.modules} ${process.platform} ${process.arch}`,
  };
  const areInstalled = (packages) => {
    const { lock, system } = noteIn(packages);
    return lock === wanted.lock && system === wanted.system;
  };
  noteEarlierInstallation(wanted);
  await doOnce({ what: 'installing the packages', isDone: () => areInstalled(PACKAGES) }, () => {
    const ready = foldersIn(INSTALLATIONS).find((folder) => areInstalled(join(folder, 'node_modules')));
    replacePackages(ready ?? installBeside(wanted));
  });
}

/**
 * Installs the packages in a separate folder. The current packages stay in use until the new ones work. If the
 * installation fails at a venue, TVK therefore still starts.
 */
function installBeside(wanted) {
  console.log('Installing the packages. This happens once, needs the internet and takes a few minutes.');
  clearInstallations();
  mkdirSync(INSTALLATIONS, { recursive: true });
  // The name is unique, because processes of a killed installation may still be writing to the old folder.
  const folder = mkdtempSync(join(INSTALLATIONS, 'new-'));
  for (const file of ['package.json', 'package-lock.json', '.npmrc']) {
    copyFileSync(join(projectRoot, file), join(folder, file));
  }
  // First tries to install from npm's cache without a network. Otherwise npm would look up each package online, which
  // takes minutes without a connection.
  if (
    !installFrom(folder, ['--offline', '--loglevel=silent']) &&
    !installFrom(folder, ['--loglevel=error'])
  ) {
    giveUp('The packages could not be installed. Connect to the internet, then start TVK again.', wanted);
  }
  installDatabase(folder, wanted);
  writeNote(join(folder, 'node_modules'), wanted);
  return folder;
}

function installFrom(folder, options) {
  const isInstalled = succeeds('npm', ['ci', '--ignore-scripts', ...options], {}, folder);
  // If there is no network, some versions of npm create only the folders and report success.
  return isInstalled && existsSync(join(folder, BUILD_TOOL));
}

function replacePackages(folder) {
  try {
    if (existsSync(PACKAGES)) renameSync(PACKAGES, join(folder, 'former'));
    renameSync(join(folder, 'node_modules'), PACKAGES);
  } catch (error) {
    // Windows cannot move a folder from which a program is running.
    exitWith(
      `The new packages are ready, but the old ones are in use. Close TVK and everything else that runs from this folder, then start TVK again. (${error.code})`,
    );
  }
  clearInstallations();
}

function clearInstallations() {
  try {
    rmSync(INSTALLATIONS, { recursive: true, force: true, maxRetries: 3 });
  } catch {
    // If this fails, the next installation tries again.
  }
}

const foldersIn = (parent) =>
  existsSync(parent) ? readdirSync(parent).map((name) => join(parent, name)) : [];

/**
 * Older versions of this script created a stamp file instead of a note. Their packages are still valid, so they are not
 * installed again.
 */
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

/** Returns the note about the given packages. The note is empty if their installation was not finished. */
function noteIn(packages) {
  try {
    return JSON.parse(readFileSync(join(packages, NOTE), 'utf8'));
  } catch {
    return {};
  }
}

/**
 * If there is no internet, the quickest solution is to use the Node version for which the current packages were
 * installed.
 */
function giveUp(message, { lock }) {
  clearInstallations();
  const former = noteIn(PACKAGES);
  exitWith(former.lock === lock ? `${message} Or start TVK with Node ${former.node}, as before.` : message);
}

function exitWith(message) {
  console.error(message);
  process.exit(1);
}

/**
 * Older versions of Node are rejected here. Otherwise the build tools would fail after the long installation, without a
 * clear reason.
 */
function requireNode() {
  const { engines } = JSON.parse(readFileSync(join(projectRoot, 'package.json'), 'utf8'));
  const oldest = engines.node.replace('>=', '');
  const { node } = process.versions;
  if (node.localeCompare(oldest, 'en', { numeric: true }) >= 0) return;
  exitWith(`TVK needs Node ${oldest} or newer. This is Node ${node}.`);
}

/**
 * The database package is the only one with native code. It is downloaded precompiled if possible, and otherwise
 * compiled here.
 */
function installDatabase(folder, wanted) {
  const env = headersOfNode();
  const install = () =>
    succeeds('npm', ['rebuild', 'better-sqlite3', '--loglevel=error'], env, folder) &&
    succeeds(process.execPath, ['-e', "new (require('better-sqlite3'))(':memory:')"], {}, folder);
  if (install()) return;
  if (installDebianPackages(['python3', 'make', 'g++']) && install()) return;
  const version = process.versions.node.split('.')[0];
  const remedy = PRECOMPILED_FOR.includes(version)
    ? 'Connect to the internet'
    : `Install Node ${PRECOMPILED_FOR.join(' or ')} instead of Node ${version}`;
  giveUp(
    `The database could not be installed. ${remedy}, or install Python 3 and a C++ compiler. Then start TVK again.`,
    wanted,
  );
}

/** Returns the folder of Node's headers if they were installed with Node. Compiling then needs no download. */
function headersOfNode() {
  const folder = dirname(dirname(process.execPath));
  return existsSync(join(folder, 'include', 'node', 'node.h')) ? { npm_config_nodedir: folder } : {};
}
