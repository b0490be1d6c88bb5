/*
 * Writes a benchmark event straight into the timing database and supplies the readings to import
 * into it. The event is seeded first, and the readings then refer to it by chip and device token,
 * so both must number participants and name readers alike. The last two checkpoints have devices
 * but get no readings here, which leaves them free for live ones.
 */
import { TimingDatabase } from '../../backend/storage/timingDatabase';
import { TEST_ACCOUNT } from '../../backend/testing/testBackend';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { chipOf } from '../dashboard-page/raceDay';

/**
 * Above 22,500 the readings would no longer be in chronological order, because the field would
 * take longer than 15 minutes to pass a checkpoint.
 */
export const PARTICIPANTS = 20_000;
const IMPORTED = ['S', 'C1', 'C2', 'C3', 'C4'];
export const LIVE_CHECKPOINTS = ['C5', 'F'];
/**
 * The position sets the lap, so S must stay first with lap 0, while C5 gets lap 5. F has lap 9999
 * whatever its position, and the segment of the race relies on both ends.
 */
const CHECKPOINTS = [...IMPORTED, ...LIVE_CHECKPOINTS];
export const EVENT = 'BENCH';
export const RACE = 'R1';
export const GUN = wallClockMillis('2025-06-01T10:00:00') as number;

/** The event has a single race, so that every live reading changes its results. */
export function seed(dataFolder: string) {
  const database = new TimingDatabase(dataFolder);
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
          yob: 1950 + (index % 55),
          status: 'NOT_STARTED',
          participant_status: 'NOT_STARTED',
        })),
      },
    },
  );
  // Leaves no connection open on the folder once the event is stored.
  database.close();
}

/** All participants pass the first checkpoints, 15 minutes apart. The readings are in chronological order. */
export function allReadings() {
  // Five checkpoints give 100,000 readings. Participants follow each other by 40 ms, so the last
  // one passes about 800 s after the first, before the next checkpoint begins at 900 s.
  return IMPORTED.flatMap((checkpoint, leg) =>
    Array.from({ length: PARTICIPANTS }, (_, participant) => ({
      chip: chipOf(participant),
      timestamp: formatWallClock(GUN + 1000 + leg * 900_000 + participant * 40),
      device_token: `reader-${checkpoint}`,
    })),
  );
}
