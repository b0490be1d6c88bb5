import { spawn } from 'node:child_process';
import { dirname } from 'node:path';

const FAILURE_WAIT_MS = 2_000;

type Command = [program: string, ...args: string[]];

const EXPLORER = 'explorer.exe';

export function openCommand(target: string, platform = process.platform): Command {
  if (platform === 'win32') return ['rundll32', 'url.dll,FileProtocolHandler', target];
  return [platform === 'darwin' ? 'open' : 'xdg-open', target];
}

export function showInFolderCommand(path: string, platform = process.platform): Command {
  if (platform === 'win32') return [EXPLORER, `/select,"${path}"`];
  if (platform === 'darwin') return ['open', '-R', path];
  return openCommand(dirname(path), platform);
}

/** Returns an error message, or an empty string on success. */
export function runOpener([program, ...args]: Command): Promise<string> {
  return new Promise((resolve) => {
    // Explorer accepts quotes only around the path, not around the whole argument as Node would put them.
    const windowsVerbatimArguments = program === EXPLORER;
    const opener = spawn(program, args, { stdio: 'ignore', detached: true, windowsVerbatimArguments });
    // Some open commands run as long as the program that they started.
    const timer = setTimeout(() => resolve(''), FAILURE_WAIT_MS);
    const finish = (text: string) => {
      clearTimeout(timer);
      resolve(text);
    };
    opener.on('error', () => finish(`Nothing can be opened, because "${program}" is not installed.`));
    opener.on('exit', (code) => finish(code === 0 ? '' : `No application can open "${args.at(-1)}".`));
    opener.unref();
  });
}
