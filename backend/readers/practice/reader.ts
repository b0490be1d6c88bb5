// Starts a practice reader: npm run reader [-- --port 10000 | --connect 3097 | --key KEY]
import { createInterface } from 'node:readline';
import { parseArgs } from 'node:util';
import { readSettings } from '../../../settings/settings';
import { connectToBackend, simulateCloudDevice, serveReader } from './practiceLines';
import { PracticeReader } from './practiceReader';

const USAGE = `npm run reader                     waits for TVK to connect to 127.0.0.1, port 10000
npm run reader -- --port 10001     the same on another port
npm run reader -- --connect 3097   connects to TVK, for a reader with the address 0.0.0.0
npm run reader -- --key KEY        acts as the cloud device with this key`;

/**
 * Chooses the connection, where --key wins over --connect and --connect over --port, and returns
 * the words that complete the console message. Only listening is awaited, so a port that is in use
 * rejects here, while an unreachable backend or cloud is retried in the background.
 */
async function openLine(reader: PracticeReader): Promise<string> {
  const text = { type: 'string' } as const;
  const { port, connect, key } = parseArgs({ options: { port: text, connect: text, key: text } }).values;
  if (key) {
    const { cloudUrl } = readSettings(process.env);
    let lastProblem: string | null = null;
    const onReported = (problem: string | null) => {
      // Reports repeat about twice a second, so only a change is printed. A first success prints
      // nothing, because lastProblem starts as null.
      if (problem !== lastProblem) console.log(problem ?? 'The cloud responds again.');
      lastProblem = problem;
    };
    simulateCloudDevice(reader, { cloudUrl, key, onReported });
    return `reports to ${cloudUrl}`;
  }
  if (connect) {
    // The page has no "Start" button for a reader that connects to TVK.
    reader.handleLine('{"command":"START"}');
    connectToBackend(reader, Number(connect));
    return `connects to port ${connect} of this computer`;
  }
  return `waits for TVK at 127.0.0.1, port ${(await serveReader(reader, Number(port ?? 10_000))).port}`;
}

const reader = new PracticeReader();
try {
  const line = await openLine(reader);
  // With --connect the reader has already been started above. Otherwise it waits for a START
  // command.
  const start = reader.isReading ? 'Type' : 'Start it in TVK, then type';
  console.log(`The practice reader ${line}. ${start} a chip and press Enter.`);
} catch (error) {
  console.error(`${(error as Error).message}\n\n${USAGE}`);
  process.exit(1);
}

// Added after the line is open, so the status caused by the automatic START is not printed. The
// periodic status lines bypass the listeners and do not appear either.
reader.listeners.add((lines) => console.log(lines.join('\n')));
createInterface({ input: process.stdin }).on('line', (line) => {
  const chip = line.trim();
  if (chip && !reader.read(chip))
    console.log(`${chip} was not read, because the reader has not been started.`);
});
