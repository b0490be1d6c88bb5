// Compares importing large files through the wizards with doing the same work with only the CSV library and the
// backend.
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Papa from 'papaparse';
import { startApplication } from '../e2e/support/application';
import { prepareEvent, signUp } from '../e2e/support/signUp';
import { formatWallClock, wallClockMillis } from '../renderer/domain/formats/wallClock';
import { withoutDriver } from './tools/withoutDriver';

/**
 * The labels passed to `compare` repeat these sizes as text and have to change with them.
 */
const PARTICIPANTS = 30_000;
const READINGS = 350_000;
const MAX_RATIO = 2;
const GUN = wallClockMillis('2026-05-01T10:00:00') as number;

/** Runs in the page. Clicks each button once it is enabled, and returns the longest time that the page was frozen. */
const clickThrough = (steps: string[]) => `(async () => {
  let last = performance.now();
  let longestPause = 0;
  const until = async (find) => {
    for (;;) {
      await new Promise((resolve) => setTimeout(resolve, 10));
      longestPause = Math.max(longestPause, performance.now() - last);
      last = performance.now();
      const found = find();
      if (found) return found;
    }
  };
  const inDialog = (selector, text) =>
    [...document.querySelectorAll('[role=dialog] ' + selector)].find((each) => each.textContent.includes(text));
  await until(() => inDialog('.MuiChip-label', '.csv'));
  for (const step of ${JSON.stringify(steps)}) (await until(() => inDialog('[type=submit]:enabled', step))).click();
  await until(() => !document.querySelector('[role=dialog]'));
  return longestPause;
})()`;

const folder = mkdtempSync(join(tmpdir(), 'tvk-bench-'));
const application = await startApplication();
/**
 * Reassigned after each wizard import. `button` and `choose` read the variable when they are
 * called, so they use the current page.
 */
let { page } = application;
const button = (name: string) => page.getByRole('button', { name, exact: true });

function writeList(name: string, header: string, count: number, line: (index: number) => string): string {
  const path = join(folder, name);
  // There is no line break after the last line, which the CSV parser would otherwise return as an
  // additional, empty row.
  writeFileSync(path, [header, ...Array.from({ length: count }, (_, index) => line(index))].join('\n'));
  return path;
}

/**
 * Reading and parsing happen in this call. The callers make it inside the timed work, because the
 * wizard has to parse the file too.
 */
const rowsOf = (path: string) =>
  Papa.parse<Record<string, string>>(readFileSync(path, 'utf8'), { header: true }).data;

async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const begin = performance.now();
  await work();
  return performance.now() - begin;
}

async function choose(label: string, option: string) {
  await page.getByRole('dialog').getByRole('combobox', { name: label }).click();
  // Searched in the whole page, unlike the combobox, which is searched in the dialog.
  await page.getByRole('option', { name: option, exact: true }).click();
}

/** Sends one live reading per second during the work. */
async function longestWaitDuring(
  work: Promise<unknown>,
  sendReading: () => Promise<unknown>,
): Promise<number> {
  const waits: Promise<number>[] = [];
  // The first reading goes out after one second, and the next ones do not wait for earlier
  // answers, so a blocked backend shows up as long waits.
  const timer = setInterval(() => waits.push(timeOf(sendReading)), 1000);
  await work.finally(() => clearInterval(timer));
  // Readings still under way when the work ends are awaited as well. The 0 is the result if the
  // work took less than a second and no reading was sent.
  return Math.max(0, ...(await Promise.all(waits)));
}

/** Compares an import through the wizard, including the clicks, with an import without it. */
async function compare(
  what: string,
  bare: number,
  path: string,
  steps: string[],
  sendReading: () => Promise<unknown>,
) {
  // Set inside the callback below, so it is valid only after `importing` has been awaited.
  let pause = 0;
  const importing = withoutDriver(page, application.profileFolder, async (send) => {
    // Without a request for values, an element comes back as an `objectId` and a number as its
    // `value`. `awaitPromise` makes the call last until the clicks in the page are finished.
    const evaluate = (expression: string) =>
      send<{ result: { objectId: string; value: number } }>('Runtime.evaluate', {
        expression,
        awaitPromise: true,
      });
    // The file input is looked up before the clock starts. The measured time runs from handing
    // over the file until the dialog has closed.
    const { objectId } = (await evaluate(`document.querySelector('[role=dialog] input[type=file]')`)).result;
    return timeOf(async () => {
      await send('DOM.setFileInputFiles', { objectId, files: [path] });
      pause = (await evaluate(clickThrough(steps))).result.value;
    });
  });
  const wait = await longestWaitDuring(importing, sendReading);
  // The import has already finished here; this only takes its duration from the settled promise.
  const own = await importing;
  page = await application.mainPage();
  const isGood = own <= bare * MAX_RATIO;
  console.log(
    `${isGood ? 'ok  ' : 'FAIL'}  ${what}: ${own.toFixed(0)} ms, without the wizard ${bare.toFixed(0)} ms, ${(own / bare).toFixed(2)} times as long ` +
      `(required: at most ${MAX_RATIO}). Longest pause of the window: ${pause.toFixed(0)} ms. Longest wait of a live reading: ${wait.toFixed(0)} ms`,
  );
  // Sets only the exit code, so that the remaining comparison still runs.
  if (!isGood) process.exitCode = 1;
}

try {
  const { call } = await signUp(application);
  // The checkpoint has to exist before the race, which refers to it by token. Both tokens are read
  // back from the lists of the new event.
  const createEvent = async (name: string) => {
    const event_token = await prepareEvent(call, { name, start_date: '2026-05-01' });
    await call('NewCheckpoint', {
      event_token,
      checkpoint: { name: 'Finish', bounce_time: 60, process_passings: true },
    });
    const { checkpoint_token } = (await call('GetCheckpointsList', { event_token }))[0]!;
    const checkpoints = [{ checkpoint_token, checkpoint_type: 'FINISH', lap_id: 9999 }];
    await call('NewRace', { event_token, race: { name: '10K', timing_format: 'CLASSICAL', checkpoints } });
    const { race_token } = (await call('GetRacesList', { event_token }))[0]!;
    const race = {
      process_passings: true,
      start_timestamp: formatWallClock(GUN),
      allow_finish_without_start: true,
    };
    await call('SaveRace', { event_token, race_token, race });
    return { event_token, race_token, checkpoint_token };
  };
  // Two events with the same setup: the direct imports go into the first, the wizard imports and
  // the live readings into the second. Neither import finds the records of the other.
  const { event_token, race_token, checkpoint_token } = await createEvent('Bare');
  const open = await createEvent('Marathon');
  let liveCount = 0;
  const sendReading = () => {
    // Each reading has the next bib and a time one second later. The first is for bib 1 at
    // 10:16:41, which is 1001 seconds after the gun.
    const passing = {
      bib: String(++liveCount),
      timestamp: formatWallClock(GUN + 1_000_000 + liveCount * 1000),
    };
    return call('AddManualPassingV2', {
      event_token: open.event_token,
      checkpoint_token: open.checkpoint_token,
      passing,
    });
  };
  // The events were created with direct calls, so the page is loaded again before one of them is
  // opened.
  await page.reload();
  await page.getByText('Marathon').click();

  const list = writeList(
    'list.csv',
    'bib,chip,name,lastname,gender,dob,country,city,club',
    PARTICIPANTS,
    (index) =>
      [
        index + 1,
        `E${index}`,
        `Name${index % 997}`,
        `Last${index % 4999}`,
        'MF'[index % 2],
        `${1950 + (index % 50)}-03-14`,
        'ES',
        `City ${index % 200}`,
        `Club ${index % 500}`,
      ].join(),
  );
  const bareList = await timeOf(() =>
    call('NewParticipantsFromList', { event_token, race_token, participants: rowsOf(list), clean: false }),
  );
  await button('Participants').click();
  await button('Add participants').click();
  await button('Import list').click();
  await choose('Assign race', '10K');
  await compare('30,000 participants', bareList, list, ['Next', 'Next', 'Import'], sendReading);

  // The chips are those of the list above, so the participants have to be imported first. Each
  // chip returns after 30,000 lines of 20 ms, which is 600 seconds, and has 11 or 12 readings in
  // total.
  const backup = writeList('backup.csv', 'num_passing,chip,timestamp', READINGS, (index) =>
    [index + 1, `E${index % PARTICIPANTS}`, `${formatWallClock(GUN + 1_800_000 + index * 20)}Z`].join(),
  );
  const device_token = 'bkp10000';
  // The direct import names its device in every passing, so the device is registered and tied to
  // the finish before the clock starts.
  await call('AddFileDevice', {
    event_token,
    device_token,
    device: { device_interface: 'FILE', bounce_time: 10, checkpoints: [checkpoint_token] },
  });
  const bareBackup = await timeOf(() => {
    const passings = rowsOf(backup).map(({ chip, timestamp }) => ({ chip, timestamp, device_token }));
    return call('AddPassingsFromListV2', { event_token, passings });
  });
  await button('Devices').click();
  await button('Backup file').click();
  await choose('Select file format', 'TAVIK Cloud device file');
  await choose('Assign checkpoint/s', 'Finish');
  await compare('350,000 readings', bareBackup, backup, ['Next', 'Import'], sendReading);
} finally {
  // The application is stopped before its input files are deleted, also when a step above has
  // failed.
  await application.stop();
  rmSync(folder, { recursive: true });
}
