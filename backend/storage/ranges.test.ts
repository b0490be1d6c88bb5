import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { packedArchive } from '../testing/packedArchive';
import { at, CLASSICAL, createRaceDay, LAPS } from '../testing/raceDay';
import { startTestBackend, TEST_ACCOUNT, type TestBackend } from '../testing/testBackend';
import { MAX_LAPS, MAX_HISTORY } from './ranges';

let backend: TestBackend;
beforeAll(async () => void (backend = await startTestBackend()));
afterAll(() => backend.stop());

const runner = (fields: object) => ({ participant: { participant_token: '1', ...fields } });
const byHand = (lap: number) => ({
  participant_token: '1',
  passing: { timestamp: at('10:10:00'), checkpoint_token: 'F', lap_id: lap, lap_no: lap, virtual_lap: lap },
});

test.each([
  ['SaveParticipantInfo', runner({ individual_start_time: '-99999999999:00:00' }), 'is not valid'],
  [
    'SaveParticipantInfo',
    runner({ penalty_or_reward_time_seconds: 1e308 }),
    'penalty_or_reward_time_seconds',
  ],
  [
    'NewParticipantsFromList',
    { participants: [{ bib: '1', individual_start_time: '1e308:00:00' }] },
    '1e308:00:00',
  ],
  ['SaveGroup', { group_label: 'W2', group: { time_difference: 1e13 } }, 'time_difference'],
  ['SaveRace', { race_token: 'R', race: { target_laps: 2147483647 } }, 'target_laps'],
  ['SaveRace', { race_token: 'R', race: { duration_limit_ms: 1e16 } }, 'duration_limit_ms'],
  ['SaveCheckpoint', { checkpoint_token: 'F', checkpoint: { latitude: 91 } }, 'latitude'],
  ['SavePassing', byHand(2147483647), 'lap_id'],
])('refuses a value out of range: %s with %j', async (operation, variables, reason) => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1', group_id: 'W2' }]);
  const { revision } = day.store;
  await expect(day.call(operation, variables)).rejects.toThrow(reason);
  expect(day.store.revision).toBe(revision);

  await day.read('E1 F 10:40:00');
  expect(await day.results()).toHaveLength(1);
});

test('limits the total penalty when judges add seconds', async () => {
  const { event_token, store } = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  const penalize = (source_action_id: string, seconds: number) =>
    backend.call('AddPexlaActionExt', {
      action: { event_token, source_action_id, action_type: 'PENALTY_BONUS', bib: '1', seconds },
    });
  await expect(penalize('A', 1e308)).rejects.toThrow('seconds');
  await penalize('B', 2_000_000);
  await penalize('C', 2_000_000);
  expect(store.participants.get('1')?.penalty_or_reward_time_seconds).toBe(2_000_000);
});

test('refuses to simulate too many readings', async () => {
  const riders = Array.from({ length: 100 }, (_rider, index) => ({ bib: `${index + 1}` }));
  const { event_token } = await createRaceDay(backend, { ...LAPS, target_laps: MAX_LAPS }, riders);
  const input = { event_token, race_tokens: ['R'], participant_limit: 100 };
  await expect(backend.call('SimulateRace', { input })).rejects.toThrow('this many readings');
});

function manyReadings() {
  const reading = { bib: '1', timestamp: at('10:00:00'), status: 'VALID', type: 'MANUAL' };
  return {
    races: [{ race_token: 'R', checkpoints: Array.from({ length: 1000 }, (_, lap_id) => ({ lap_id })) }],
    participants: [{ participant_token: 'P', bib: '1', race_token: 'R' }],
    passings: Array.from({ length: 1001 }, (_, index) => ({ ...reading, passing_token: String(index + 1) })),
  };
}

/** The readings belong to nobody until the chip-to-bib table assigns their chip. */
function manyReadingsOfChip() {
  const { passings, ...others } = manyReadings();
  return {
    ...others,
    chipReferences: [{ id: '1', chip_code: 'c1', bib: '1' }],
    passings: passings.map((passing) => ({ ...passing, bib: null, chip: 'C1' })),
  };
}

const manyWinners = Array.from({ length: MAX_HISTORY + 1 }, (_, index) => `P${index}`);
const manySwitches = Array.from({ length: MAX_HISTORY + 1 }, () => ({
  at: at('10:00:00'),
  is_open: true,
}));

test.each([
  ['a record instead of a name', { name: {} }, {}],
  ['a number instead of a chip', {}, { participants: [{ participant_token: 'P', chip: 7 }] }],
  ['a record without its key', {}, { races: [{ name: 'Marathon' }] }],
  ['text instead of a list', {}, { races: 'all' }],
  ['a start wave out of range', {}, { groups: [{ label: 'W', time_difference: 1e13 }] }],
  ['a reading without a time', {}, { passings: [{ passing_token: '1', status: 'VALID', type: 'MANUAL' }] }],
  [
    'a typed penalty out of range',
    {},
    { participants: [{ participant_token: 'P', typed_penalties: [{ seconds: 1e9, at: '' }] }] },
  ],
  [
    'a race that was opened and closed too often',
    {},
    { races: [{ race_token: 'R', switches: manySwitches }] },
  ],
  [
    'too many former winners',
    {},
    {
      races: [
        {
          race_token: 'R',
          winner_word: { says: 'HAS_WON', participant_token: 'P', at: '', former_tokens: manyWinners },
        },
      ],
    },
  ],
  ['too many readings of a participant', {}, manyReadings()],
  ['too many readings of a chip', {}, manyReadingsOfChip()],
  [
    'a number instead of a list of opening times',
    {},
    { checkpoints: [{ checkpoint_token: 'C', switches: 1 }] },
  ],
  ['former places of a reader', {}, { devices: [{ device_token: 'R', stood: [] }] }],
])('refuses to import an archive with %s', async (_what, fields, lists) => {
  const events = () =>
    backend.call('GetCompanyEvents', { company_api_token: TEST_ACCOUNT.company_api_token });
  const before = await events();
  const file_path = join(backend.dataFolder, 'odd.tar.gz');
  const files = {
    'manifest.json': JSON.stringify({ format: 'tvk-event', version: 1 }),
    'event.json': JSON.stringify({ event: { event_token: 'OLD', name: 'Old', ...fields }, lists }),
  };
  writeFileSync(file_path, packedArchive(files));
  await expect(backend.call('ImportEventFromFile', { file_path })).rejects.toThrow('not an exported event');
  expect(await events()).toEqual(before);
});
