// Measures how long work on a whole marathon blocks the backend, and with it the live readings of another event.
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { TimingDatabase } from '../backend/storage/timingDatabase';
import { startBackendProcess } from '../backend/testing/backendProcess';
import { createTestProfile, TEST_ACCOUNT } from '../backend/testing/testBackend';
import { formatWallClock } from '../renderer/domain/formats/wallClock';
import { allReadings, EVENT, GUN, PARTICIPANTS, RACE, seed } from './tools/marathon';
import { reportResult } from './tools/measuring';

const MAX_PAUSE_MS = 100;
/** The page sends this many readings in one request. */
const READINGS_PER_REQUEST = 5000;
const LIVE_EVENT = 'LIVE';

const dataFolder = await createTestProfile();
/**
 * The watcher inside the backend writes this file and longestPause reads it, so both must use the
 * same path.
 */
const loopFile = join(dataFolder, 'loop');

/**
 * Measures how long the backend's main thread is blocked. Each signal writes the maximum since the last signal to a
 * file.
 */
const WATCH = `
  const { monitorEventLoopDelay } = require('node:perf_hooks');
  if (require('node:worker_threads').isMainThread) {
    const delay = monitorEventLoopDelay({ resolution: 1 });
    delay.enable();
    process.on('SIGUSR2', () => {
      require('node:fs').writeFileSync(${JSON.stringify(loopFile)}, String(delay.max / 1e6));
      delay.reset();
    });
  }
`;

// All direct work on the database happens before the backend starts on the same folder, and the
// connection is closed first.
seed(dataFolder);
const database = new TimingDatabase(dataFolder);
database.createEvent(
  { event_token: LIVE_EVENT, company_api_token: TEST_ACCOUNT.company_api_token, name: 'Live' },
  { put: { checkpoints: [{ checkpoint_token: 'F', process_passings: true }] } },
);
database.close();
const watchFile = join(dataFolder, 'watch.cjs');
// The watcher has to be a file, because --require takes a path and not source text.
writeFileSync(watchFile, WATCH);
// Node reads this variable only at startup, so it must be set before the backend process is
// started. Options that are already present are kept.
process.env.NODE_OPTIONS = `${process.env.NODE_OPTIONS ?? ''} --require ${watchFile}`;
const backend = await startBackendProcess(dataFolder);
/**
 * The marathon is the default event. The variables are spread last, so a call can name another
 * event, as the one for the imported event does.
 */
const call: typeof backend.call = (name, variables) =>
  backend.call(name, { event_token: EVENT, ...variables });

/**
 * Asks the watcher for its maximum, in milliseconds, and at the same time starts a new period,
 * because the watcher resets itself after each signal.
 */
async function longestPause(): Promise<number> {
  // Without this, the loop could read the figure of the previous period before the new one is
  // written.
  rmSync(loopFile, { force: true });
  process.kill(backend.pid, 'SIGUSR2');
  for (;;) {
    await pause(20);
    try {
      // A file that exists but has no content yet gives NaN. Number('') would be 0, which would
      // pass as a perfect result, whereas NaN fails the comparison with the limit.
      return Number(readFileSync(loopFile, 'utf8') || NaN);
    } catch {
      // The file is not written yet.
    }
  }
}

let liveReadings = 0;
async function timeOfReading(): Promise<number> {
  // Each reading is one second later than the one before, so no two have the same timestamp. The
  // first is at GUN + 1000.
  const passing = { bib: '1', timestamp: formatWallClock(GUN + (liveReadings += 1) * 1000) };
  const begin = performance.now();
  await backend.call('AddManualPassingV2', { event_token: LIVE_EVENT, checkpoint_token: 'F', passing });
  return performance.now() - begin;
}

/** Live readings arrive every 20 ms during the work. */
async function measure<Answer>(what: string, work: () => Promise<Answer>): Promise<Answer> {
  // Discards the maximum so far, so that pauses from earlier steps do not count for this one.
  await longestPause();
  const waits: Promise<number>[] = [];
  // The timer does not wait for answers. While the backend is blocked, further requests pile up,
  // and each of them records its own wait.
  const sending = setInterval(() => waits.push(timeOfReading()), 20);
  // About ten readings are sent before the work begins, and about ten more after it ends.
  await pause(200);
  const begin = performance.now();
  const answer = await work();
  const duration = performance.now() - begin;
  await pause(200);
  clearInterval(sending);
  // Waits for the answers that are still outstanding, so the period measured below includes the
  // handling of all live readings.
  const wait = Math.max(...(await Promise.all(waits)));
  const longest = await longestPause();
  const figures = `longest pause ${longest.toFixed(0)} ms, longest wait of a live reading ${wait.toFixed(0)} ms, whole work ${duration.toFixed(0)} ms`;
  // Only the longest pause decides the result. The wait and the duration are printed for
  // information.
  reportResult(what, figures, longest <= MAX_PAUSE_MS, `a pause of at most ${MAX_PAUSE_MS} ms`);
  return answer;
}

// The steps share one event and run in order, so each starts from the state that the previous ones
// left behind.
try {
  await measure('opening the event', () => call('GetRacesList'));
  // Built before the measurement, so that creating the list does not delay the live readings sent
  // from this process.
  const readings = allReadings();
  await measure('importing 100,000 readings', async () => {
    // 100,000 readings make 20 requests. Each one is answered before the next is sent.
    for (let sent = 0; sent < readings.length; sent += READINGS_PER_REQUEST) {
      const passings = readings.slice(sent, sent + READINGS_PER_REQUEST);
      await call('AddPassingsFromListV2', { passings, quietly: true });
    }
  });

  const file_path = join(dataFolder, 'marathon.tar.gz');
  await measure('exporting the event', () => call('ExportEventToFile', { file_path }));
  // The imported copy has its own token, which the next step needs to address it instead of the
  // original.
  const { event_token } = await measure('importing the event', () =>
    call('ImportEventFromFile', { file_path }),
  );
  await measure('opening the imported event', () => call('GetRacesList', { event_token }));

  const saveRace = (race: object) => call('SaveRace', { race_token: RACE, race });
  await measure('changing the start time', () => saveRace({ start_timestamp: formatWallClock(GUN + 500) }));
  await measure('moving the start time after most readings', () =>
    saveRace({ start_timestamp: formatWallClock(GUN + 3_000_000) }),
  );
  // Returns to the original gun time, so the following steps do not work with a start that lies
  // after most readings.
  await measure('restoring the start time', () => saveRace({ start_timestamp: formatWallClock(GUN) }));
  await measure("changing a checkpoint's bounce time", () =>
    call('SaveCheckpoint', { checkpoint_token: 'C1', checkpoint: { bounce_time: 30 } }),
  );
  await measure('closing the race', () => saveRace({ process_passings: false }));

  await measure("changing a reader's bounce time", () =>
    call('SaveLocalDevice', { device_token: 'reader-C2', device: { bounce_time: 20 } }),
  );
  // Saving the style is preparation and stays outside the measurement. Only its application to the
  // participants is timed.
  await call('SaveEventConfiguration', { event_info: { participant_data_style: { name: 'UPPERCASE' } } });
  await measure('changing all names to upper case', () => call('ApplyParticipantDataStyleToParticipants'));
  // Twelve ranges of five years without gaps: 20 to 24, 25 to 29 and so on up to 75 to 79.
  const ages = Array.from({ length: 12 }, (_, index) => ({
    min_age: 20 + index * 5,
    max_age: 24 + index * 5,
  }));
  const age_groups = ages.map((range) => ({ ...range, code: `A${range.min_age}`, gender: 'ALL' }));
  await call('NewAgeGroupsFromList', { age_groups });
  await measure('assigning age groups to all participants', () => call('ApplyAgeGroupsToParticipants'));

  const rows = Array.from({ length: 1000 }, (_, index) => ({ bib: String(index + 1), city: 'Porto' }));
  await measure('importing 1,000 participants', () =>
    call('NewParticipantsFromList', { participants: rows, race_token: RACE, clean: false }),
  );
  await measure('fetching all participants', () => call('GetParticipantsList'));
  // Tokens count from 0, while the bibs above count from 1.
  const participants_tokens = Array.from({ length: PARTICIPANTS }, (_, index) => `participant-${index}`);
  await measure('changing the status of all participants', () =>
    call('ChangeParticipantsStatus', { participants_tokens, new_status: { status: 'DNF' } }),
  );
  await measure('recomputing the status of all participants', () =>
    call('ResetParticipantsStatusBasedOnPassings', { participants_tokens }),
  );
  await measure('resetting the event', () => call('ResetEvent'));
} finally {
  // Also runs when a step fails, so the backend process does not outlive the benchmark.
  await backend.stop();
}
