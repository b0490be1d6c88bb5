// Installs missing system packages on Debian, if the command runs as root.
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';

function isDebian() {
  try {
    // Matches the whole line, so a derived distribution with its own ID does not count. A missing
    // file means false.
    return /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'));
  } catch {
    return false;
  }
}

export function installDebianPackages(names) {
  // Windows has no `getuid`, so the result there is undefined and nothing is installed.
  if (process.getuid?.() !== 0 || !isDebian()) return false;
  console.log(`Installing ${names.join(', ')}.`);
  const options = {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  };
  spawnSync('apt-get', ['update', '-q'], options);
  // Only the installation decides the result.
  return spawnSync('apt-get', ['install', '-yq', '--no-install-recommends', ...names], options).status === 0;
}
