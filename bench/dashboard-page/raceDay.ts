import { NEW_EVENT } from '../../backend/resolvers/events';
import type { StoredRace } from '../../backend/storage/records';
import { TimingDatabase } from '../../backend/storage/timingDatabase';
import { createTestProfile, TEST_ACCOUNT } from '../../backend/testing/testBackend';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';

export const EVENT = 'EVENT';
export const RACE = { race_token: 'RACE', name: '8 km run' };
export const POINTS = ['Start', '2 km', '4 km', '6 km', 'Finish'];
const NAMES = {
  F: ['Ana', 'Carla', 'Eva', 'Gabriela', 'Inês', 'Łucja', 'Marta', 'Nora', 'Sofía'],
  M: ['Bruno', 'Diego', 'Filipe', 'Hugo', 'João', 'Lukas', 'Marco', 'Óscar', 'Pablo'],
};
const LASTNAMES = (
  'Almeida Bravo Costa Dias Esteves Ferrari Gómez Herrera Iglesias Jansen Keller Lopes Moreno ' +
  'Navarro Ortega Pinto Quintana Ramos Silva Torres Urbina Vidal Weber'
).split(' ');

export function personOf(index: number) {
  const gender = index % 3 === 0 ? 'F' : 'M';
  const [names, number] = [NAMES[gender], Math.floor(index / 3)];
  return {
    gender,
    name: names[number % names.length],
    lastname: LASTNAMES[(index * 7) % LASTNAMES.length],
  };
}

export const chipOf = (participant: number) => `E2009A${String(participant).padStart(10, '0')}`;

/** Returns the folder of a profile with one event. The race has started, but nobody has been read yet. */
export async function createRaceDay(
  participants: number,
  minutesAgo = 0,
  race: Partial<StoredRace> = {},
): Promise<string> {
  const dataFolder = await createTestProfile();
  const database = new TimingDatabase(dataFolder);
  const gun = formatWallClock((wallClockMillis(new Date()) ?? 0) - minutesAgo * 60_000);
  const isFinish = (index: number) => index === POINTS.length - 1;
  const event = { event_token: EVENT, company_api_token: TEST_ACCOUNT.company_api_token };
  database.createEvent(
    {
      ...NEW_EVENT,
      ...event,
      name: 'City Run',
      edition: '2026',
      start_date: gun.slice(0, 10),
      // The guide would cover the dashboard.
      welcome_guide: { dismissed: true },
    },
    {
      put: {
        races: [
          {
            ...RACE,
            type: 'RUN',
            timing_format: 'CLASSICAL',
            process_passings: true,
            start_timestamp: gun,
            start_creation_mode: 'RACE_START_TIME',
            auto_create_missing_start: true,
            allow_finish_without_start: true,
            checkpoints: POINTS.map((checkpoint_token, index) => ({
              race_checkpoint_id: checkpoint_token,
              checkpoint_token,
              checkpoint_type: index === 0 ? 'START' : isFinish(index) ? 'FINISH' : 'INTERMEDIATE',
              lap_id: isFinish(index) ? 9999 : index,
            })),
            ...race,
          },
        ],
        checkpoints: POINTS.map((name) => ({
          checkpoint_token: name,
          name,
          process_passings: true,
          bounce_time: 60,
        })),
        devices: POINTS.map((name) => ({
          device_token: `reader ${name}`,
          device_name: `Reader ${name}`,
          device_interface: 'TCPSOCKET',
          process_passings: true,
          checkpoints: [name],
        })),
        segments: [
          {
            segment_token: 'time',
            race_token: RACE.race_token,
            name: 'Race',
            order: 1,
            checkpoint_from: 'Start',
            lap_from: 0,
            checkpoint_to: 'Finish',
            lap_to: 9999,
            discipline: 'RUNNING',
            distance: 8000,
            units: 'METERS',
            race_order_segment: true,
          },
        ],
        participants: Array.from({ length: participants }, (_, index) => ({
          ...personOf(index),
          participant_token: `participant-${index}`,
          event_token: EVENT,
          race_token: RACE.race_token,
          bib: String(index + 1),
          chip: chipOf(index),
          age_group: `M${30 + (index % 8) * 5}`,
          country: 'ES',
          status: 'NOT_STARTED',
          participant_status: 'NOT_STARTED',
        })),
      },
    },
  );
  database.close();
  return dataFolder;
}
