// Installs exactly the locked packages, once for each lock file.
import { lstatSync } from 'node:fs';
import { join } from 'node:path';
import { projectRoot, run, whenChanged } from './run.mjs';

/** A link leads to another checkout's packages, which are not ours to replace. */
const hasLinkedPackages = () =>
  lstatSync(join(projectRoot, 'node_modules'), { throwIfNoEntry: false })?.isSymbolicLink() ?? false;

export function installPackages() {
  if (hasLinkedPackages()) return;
  const inputs = ['package-lock.json'];
  const salt = `${process.version} ${process.platform} ${process.arch}`;
  whenChanged({ name: 'packages', inputs, result: 'node_modules/vite', salt }, () => {
    console.log('Installing the packages. This happens once and takes a few minutes.');
    run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);
  });
}
