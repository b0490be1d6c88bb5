/*
 * Measures the processor time of importing 100,000 readings into a race with 20,000 participants.
 * `seed` fills a temporary database and closes it. The main code then opens it again, builds the
 * readings and takes two counters around `importReadings`: one for the main thread, one for the
 * whole process. Both are printed in milliseconds. Chips and device tokens must be formed alike in
 * `seed` and `allReadings`, since a reading carries no other sign of its participant or
 * checkpoint.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { TimingDatabase } from '../backend/storage/timingDatabase';
import { Publisher } from '../backend/server/publisher';
import { Timing } from '../backend/timing/timing';
import { formatWallClock, wallClockMillis } from '../renderer/domain/formats/wallClock';
const TEST_ACCOUNT = { company_api_token: 'C' };
const PARTICIPANTS = 20_000;
/**
 * `allReadings` covers these five checkpoints. Those in `LIVE` belong to the race too, but get no
 * readings from it.
 */
const IMPORTED = ['S', 'C1', 'C2', 'C3', 'C4'];
const LIVE = ['C5', 'F'];
const CHECKPOINTS = [...IMPORTED, ...LIVE];
const SINGLE_READINGS = 1600;
const SENDERS = 8;
const LIVE_SECONDS = Number(process.argv[2] ?? 60);
const LIVE_PER_SECOND = 500;
const EVENT = 'BENCH';
const RACE = 'R1';
const GUN = wallClockMillis('2025-06-01T10:00:00') as number;

/** One race, so that every live reading changes its results. */
function seed(dataFolder: string) {
  const database = new TimingDatabase(dataFolder);
  // The laps run from 0 for S to 5 for C5, and F has 9999. The segment below must use the same
  // values for its two ends.
  const race = {
    race_token: RACE,
    name: 'Benchmark',
    timing_format: 'CLASSICAL',
    process_passings: true,
    start_timestamp: formatWallClock(GUN),
    start_creation_mode: 'RACE_START_TIME',
    auto_create_missing_start: true,
    allow_finish_without_start: true,
    checkpoints: CHECKPOINTS.map((checkpoint_token, index) => ({
      checkpoint_token,
      checkpoint_type: index === 0 ? 'START' : checkpoint_token === 'F' ? 'FINISH' : 'INTERMEDIATE',
      lap_id: checkpoint_token === 'F' ? 9999 : index,
    })),
  };
  database.createEvent(
    { event_token: EVENT, company_api_token: TEST_ACCOUNT.company_api_token, name: 'Benchmark' },
    {
      put: {
        races: [race],
        checkpoints: CHECKPOINTS.map((checkpoint_token) => ({
          checkpoint_token,
          name: checkpoint_token,
          process_passings: true,
          bounce_time: 60,
        })),
        devices: CHECKPOINTS.map((token) => ({
          device_token: `reader-${token}`,
          device_name: `Reader ${token}`,
          device_interface: 'TCPSOCKET',
          process_passings: true,
          checkpoints: [token],
        })),
        segments: [
          {
            segment_token: 'race-time',
            race_token: RACE,
            name: 'Race',
            order: 1,
            checkpoint_from: 'S',
            lap_from: 0,
            checkpoint_to: 'F',
            lap_to: 9999,
            race_order_segment: true,
          },
        ],
        participants: Array.from({ length: PARTICIPANTS }, (_, index) => ({
          participant_token: `participant-${index}`,
          event_token: EVENT,
          race_token: RACE,
          bib: String(index + 1),
          chip: chipOf(index),
          name: `Name${index % 997}`,
          lastname: `Lastname${index % 4999}`,
          gender: index % 3 === 0 ? 'F' : 'M',
          age_group: `M${30 + (index % 8) * 5}`,
          city: `City ${index % 200}`,
          team: `Team ${index % 500}`,
          country: 'ES',
          status: 'NOT_STARTED',
          participant_status: 'NOT_STARTED',
        })),
      },
    },
  );
  database.close();
}

/**
 * Pads the number to ten digits, so participant 7 gets E2009A0000000007.
 */
const chipOf = (participant: number) => `E2009A${String(participant).padStart(10, '0')}`;

/** Every participant at the first checkpoints, 15 minutes apart, in the order of time. */
function allReadings() {
  // One leg spreads its participants over 20,000 × 40 = 800,000 ms, less than the 900,000 ms
  // between legs. The last reading at S therefore still comes before the first at C1, and the list
  // needs no sorting.
  return IMPORTED.flatMap((checkpoint, leg) =>
    Array.from({ length: PARTICIPANTS }, (_, participant) => ({
      chip: chipOf(participant),
      timestamp: formatWallClock(GUN + 1000 + leg * 900_000 + participant * 40),
      device_token: `reader-${checkpoint}`,
    })),
  );
}

const cpu = () => {
  // Works only on Linux, where the main thread's task id equals the process id. The text is cut
  // after the command name, so index 0 is the third field of the line, and indexes 11 and 12 are
  // user and system time in clock ticks. At the usual 100 ticks per second, a tick is 10 ms.
  const p = readFileSync(`/proc/self/task/${process.pid}/stat`, 'utf8').split(') ')[1]!.split(' ');
  return (Number(p[11]) + Number(p[12])) * 10;
};
/**
 * The parent folder must exist already, because `mkdtempSync` creates only the last part of the
 * path.
 */
const folder = mkdtempSync('/tmp/engine/core-');
seed(folder);
const database = new TimingDatabase(folder);
const timing = new Timing(new Publisher());
const store = database.openEvent(EVENT)!;
/**
 * Built before the counters start, so that this work is not measured. The round trip through JSON
 * yields plain parsed objects.
 */
const readings = JSON.parse(JSON.stringify(allReadings().map((r) => ({ ...r, type: 'BACKUP_FILE' }))));
const all = process.cpuUsage();
const t = cpu();
await timing.importReadings(store, readings);
/**
 * Counts the threads of the whole process, in microseconds, hence the division by 1000 below.
 */
const u = process.cpuUsage(all);
console.log('main', cpu() - t, 'all', Math.round((u.user + u.system) / 1000));
database.close();
rmSync(folder, { recursive: true });
void [SINGLE_READINGS, SENDERS, LIVE_SECONDS, LIVE_PER_SECOND];
