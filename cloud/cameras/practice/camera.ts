// A practice camera: npm run camera -- --key KEY
import { setTimeout as wait } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { readSettings } from '../../../settings/settings';
import { beginRecording, readPlaylist } from './practiceCamera';

const USAGE = `npm run camera -- [PLAYLIST] --key KEY

Uploads the segments of an HLS playlist as if a camera were filming them now. By default, uploads a test video.
The cloud shows the key when you add the camera to your devices.`;
/**
 * Relative to the working directory, like a playlist given on the command line.
 */
const TEST_VIDEO = 'e2e/support/clock-footage/clock.m3u8';
const RETRY_MS = 2000;

/** Retries until the cloud responds. `fetch` rejects with a TypeError when it cannot reach the cloud. */
async function untilReached<Value>(send: () => Promise<Value>): Promise<Value> {
  for (;;) {
    try {
      return await send();
    } catch (error) {
      // Other errors end the program. If the cloud responds but refuses, for example because of
      // the key, `beginRecording` throws a plain `Error`, and a retry would not help.
      if (!(error instanceof TypeError)) throw error;
      console.log('The cloud does not respond. Trying again.');
      await wait(RETRY_MS);
    }
  }
}

async function film(playlist: string, key: string): Promise<void> {
  const segments = readPlaylist(playlist);
  const { cloudUrl } = readSettings(process.env);
  const recording = await untilReached(() => beginRecording(cloudUrl, key));
  let start = Date.now();
  for (const [index, segment] of segments.entries()) {
    // A segment can be uploaded only once its last frame would have been filmed. With segments of
    // 2 seconds, the uploads are due 2, 4 and 6 seconds after the start.
    const end = start + 1000 * segment.seconds;
    await wait(Math.max(0, end - Date.now()));
    await untilReached(() => recording.upload(segment, start));
    console.log(`Uploaded segment ${index + 1} of ${segments.length}.`);
    // Continues from the planned end rather than the current time, so slow uploads and retries
    // leave no gaps between the segments' start times. After a delay, the wait is 0 until the
    // uploads have caught up.
    start = end;
  }
  await untilReached(recording.end);
  console.log('The recording is complete.');
}

try {
  const { positionals, values } = parseArgs({ allowPositionals: true, options: { key: { type: 'string' } } });
  if (!values.key) throw new Error(USAGE);
  await film(positionals[0] ?? TEST_VIDEO, values.key);
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
