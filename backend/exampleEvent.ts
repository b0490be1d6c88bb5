import { formatWallClock, wallClockMillis } from '../renderer/domain/formats/wallClock';
import { PASSING_TYPE, RACE_TIMING_FORMAT } from '../renderer/domain/rules/domainConstants';
import { newParticipant } from './participants/participantRecord';
import type { Backend } from './resolvers/backendContext';
import { NEW_EVENT } from './resolvers/events';
import type { EventStore } from './storage/eventStore';
import type { StoredParticipant } from './storage/records';
import { newToken } from './storage/timingDatabase';
import type { NewReading } from './timing/newReadings';

const MINUTE = 60_000;
const RUNNERS = 60;
const RIDERS = 12;
const NAMES = [
  'Ana',
  'Bruno',
  'Carla',
  'Diego',
  'Eva',
  'Filipe',
  'Gabi',
  'Hugo',
  'Inês',
  'João',
  'Lena',
  'Marco',
];
const LASTNAMES = ['Almeida', 'Bravo', 'Costa', 'Dias', 'Esteves', 'Ferrari', 'Gómez'];
const TEAMS = ['Sul', 'Norte', 'Rio'];

/** Creates an event for developers who have no readers. Its two races started half an hour ago. */
export async function createExampleEvent({ database, timing }: Backend, company: string): Promise<void> {
  const now = wallClockMillis(new Date()) ?? 0;
  const gun = formatWallClock(now - 30 * MINUTE);
  const [start, half, finish, gate] = Array.from({ length: 4 }, newToken) as [string, string, string, string];
  const [run, laps] = [newToken(), newToken()];
  const checkpoint = {
    process_passings: true,
    show_notifications: true,
    bounce_time: 60,
    time_correction_seconds: 0,
  };
  const entry = (checkpoint_token: string, checkpoint_type: string, lap_id: number) => ({
    race_checkpoint_id: newToken(),
    checkpoint_token,
    checkpoint_type,
    lap_id,
  });
  const race = {
    process_passings: true,
    start_timestamp: gun,
    start_mode: 'INDIVIDUAL',
    flag: 'GREEN',
    pauses: [],
  };
  const event_token = newToken();
  const people = [...peopleOf(event_token, run, 1, RUNNERS), ...peopleOf(event_token, laps, 201, RIDERS)];

  const store = database.createEvent(
    {
      ...NEW_EVENT,
      name: 'Example event',
      start_date: gun.slice(0, 10),
      company_api_token: company,
      event_token,
    },
    {
      put: {
        checkpoints: [
          { ...checkpoint, checkpoint_token: start, name: 'Start' },
          { ...checkpoint, checkpoint_token: half, name: 'Half way' },
          { ...checkpoint, checkpoint_token: finish, name: 'Finish' },
          { ...checkpoint, checkpoint_token: gate, name: 'Lap gate' },
        ],
        races: [
          {
            ...race,
            race_token: run,
            name: '5 km run',
            type: 'RUN',
            timing_format: RACE_TIMING_FORMAT.CLASSICAL,
            auto_create_missing_start: true,
            allow_finish_without_start: true,
            start_creation_mode: 'RACE_START_TIME',
            checkpoints: [
              entry(start, 'START', 0),
              entry(half, 'INTERMEDIATE', 1),
              entry(finish, 'FINISH', 9999),
            ],
          },
          {
            ...race,
            race_token: laps,
            name: 'Laps race',
            type: 'BIKE',
            timing_format: RACE_TIMING_FORMAT.TIME_TRIAL,
            target_laps: 8,
            fixed_laps_checkered_on_winner: true,
            lap_length_meters: 2500,
            checkpoints: [{ ...entry(gate, 'LAP_GATE', 1), sector_seq: 1, closes_lap: true }],
          },
        ],
        segments: [
          {
            segment_token: newToken(),
            race_token: run,
            name: 'Net time',
            order: 1,
            checkpoint_from: start,
            lap_from: 0,
            checkpoint_to: finish,
            lap_to: 9999,
            discipline: 'RUNNING',
            distance: 5000,
            units: 'METERS',
            race_order_segment: true,
          },
        ],
        ageGroups: [
          { code: 'OPEN', label: 'Open', gender: 'ALL', min_age: 16, max_age: 39 },
          { code: 'MASTERS', label: 'Masters', gender: 'ALL', min_age: 40, max_age: 99 },
        ],
        participants: people,
      },
    },
  );
  await timing.importReadings(store, readingsOf(store, { start, half, finish, gate }, now));
}

function peopleOf(
  event_token: string,
  race_token: string,
  firstBib: number,
  count: number,
): StoredParticipant[] {
  return Array.from({ length: count }, (_, index) => ({
    ...newParticipant(event_token),
    race_token,
    race_id: race_token,
    bib: String(firstBib + index),
    chip: `EX${firstBib + index}`,
    name: NAMES[index % NAMES.length],
    lastname: LASTNAMES[index % LASTNAMES.length],
    gender: index % 2 === 0 ? 'F' : 'M',
    dob: `${1965 + (index % 40)}-05-17`,
    age_group: index % 40 < 19 ? 'MASTERS' : 'OPEN',
    team: TEAMS[index % TEAMS.length],
    country: 'PT',
  }));
}

function readingsOf(
  store: EventStore,
  { start, half, finish, gate }: Record<'start' | 'half' | 'finish' | 'gate', string>,
  now: number,
): NewReading[] {
  const gun = now - 30 * MINUTE;
  const readings = [...store.participants.values()].flatMap(({ bib }) => {
    const bibNumber = Number(bib);
    const pace = 1 + (bibNumber % 17) / 20;
    const passes: [string, number][] =
      bibNumber > 200
        ? Array.from({ length: 8 }, (_, lap) => [gate, (lap + 1) * 3.7 * pace])
        : [
            [start, (bibNumber % 10) / 20],
            [half, 9 * pace],
            [finish, 18.5 * pace],
          ];
    return passes.map(([checkpoint_token, minutes]) => ({
      bib,
      checkpoint_token,
      at: gun + minutes * MINUTE,
    }));
  });
  return readings
    .filter(({ at }) => at <= now)
    .map(({ at, ...reading }) => ({
      ...reading,
      timestamp: formatWallClock(Math.round(at)),
      type: PASSING_TYPE.LOCAL,
      device_token: 'EXAMPLE',
      device_name: 'Example reader',
    }));
}
