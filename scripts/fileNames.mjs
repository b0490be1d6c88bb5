// Rejects file names that differ only in letter case, because Windows and macOS treat them as the same name. There,
// `./Clock` would find `clock.ts` before `Clock.tsx`.
import { execFileSync } from 'node:child_process';
import { projectRoot } from './run.mjs';

const listed = execFileSync('git', ['ls-files', '-z'], { cwd: projectRoot, encoding: 'utf8' });

function importedNames(path) {
  const steps = path.replace(/\.(tsx?|[cm]?js|json)$/, '').split('/');
  return steps.map((_step, index) => steps.slice(0, index + 1).join('/'));
}

const spellings = new Map();
for (const name of listed.split('\0').flatMap(importedNames)) {
  const key = name.toLowerCase();
  spellings.set(key, (spellings.get(key) ?? new Set()).add(name));
}

for (const names of spellings.values()) {
  if (names.size === 1) continue;
  console.error(
    `These file names differ only in upper and lower case or in their extension: ${[...names].join(', ')}`,
  );
  process.exitCode = 1;
}
