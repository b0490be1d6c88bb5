// Installs exactly the locked packages, once for each lock file.
import { run, whenChanged } from './run.mjs';

export function installPackages() {
  const inputs = ['package-lock.json'];
  const salt = `${process.version} ${process.platform} ${process.arch}`;
  whenChanged({ name: 'packages', inputs, result: 'node_modules/vite', salt }, () => {
    console.log('Installing the packages. This happens once and takes a few minutes.');
    run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);
  });
}
