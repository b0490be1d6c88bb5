import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestCloud, type TestCloud } from '../../cloud/testing/testCloud';
import { addTestJudge } from '../../cloud/testing/testJudge';
import { HOUR } from '../../renderer/domain/formats/calendar';
import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import { at, CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

const PENALTY = { action_id: 'a', action_type: 'PENALTY_BONUS', bib: '1', seconds: 30 };

let cloud: TestCloud;
let backend: TestBackend;
let day: Awaited<ReturnType<typeof createRaceDay>>;
let judge: ReturnType<typeof addTestJudge>;

const feed = () => backend.call('GetPexlaActionsFeed', { event_token: day.event_token });
const catchUp = () => backend.backend.missedRaceActions.fetch();

beforeEach(async () => {
  cloud = await startTestCloud();
  backend = await startTestBackend({ cloud });
  day = await createRaceDay(backend, CLASSICAL, [{ bib: '1', participant_token: 'P', name: 'Ada' }]);
  judge = addTestJudge(cloud, cloud.owner.company_api_token, day.event_token);
  await day.read('E1 F 10:40:00');
});
afterEach(async () => {
  await backend.stop();
  await cloud.stop();
});

test('counts each penalty once, even if the socket delivered it twice', async () => {
  const stranger = await cloud.signUp('stranger@example.org');
  const heard = await cloud.listen(day.event_token);
  const overheard = [
    await cloud.listen('other'),
    await cloud.listen(day.event_token, stranger.company_api_token),
  ];
  const changes = await backend.subscribe('EventConfigurationUpdated', { event_token: day.event_token });
  await addTestJudge(cloud, stranger.company_api_token, day.event_token).post(PENALTY);
  for (const action of [PENALTY, PENALTY, { ...PENALTY, action_id: 'missed', seconds: 5 }]) {
    expect(await judge.post(action)).toBe(200);
  }
  await expect.poll(() => heard).toMatchObject([{ seconds: 30 }, { seconds: 5 }]);
  expect(overheard.map(({ length }) => length)).toEqual([0, 1]);

  for (const action of [heard[0], heard[0]]) await backend.call('AddPexlaActionExt', { action });
  await catchUp();
  await changes.next(({ changed_fields }) => changed_fields?.[0] === 'race_actions');
  await backend.restart();
  await feed();
  await catchUp();
  expect(await feed()).toMatchObject(
    [5, 30].map((seconds) => ({ seconds, participant_token: 'P', participant_name: 'Ada' })),
  );
  expect(
    backend.backend.database.openEvent(day.event_token)?.participants.get('P')
      ?.penalty_or_reward_time_seconds,
  ).toBe(35);
});

test('ignores a status report that is older than the current status', async () => {
  const status = (action_id: string, timestamp: string, bib = '1') =>
    judge.post({ action_id, action_type: 'STATUS_CHANGE', status: action_id, bib, timestamp });
  const inIndia = (time: string) => `${formatWallClock(new Date(at(time)).getTime() + 5.5 * HOUR)}+05:30`;
  await status('DNF', at('10:50:00'));
  await status('DSQ', inIndia('10:45:00'));
  await status('DNS', at('10:44:00'), '99');
  await status('ASLEEP', at('10:43:00'));
  await catchUp();
  expect(day.store.participants.get('P')?.status).toBe('DNF');
  expect((await feed()).map(({ error }) => error)).toEqual([
    'This status does not exist.',
    'No participant has this bib.',
    'The status was changed after this report.',
    null,
  ]);
});

test('hides chat messages that the cloud did not accept', async () => {
  const send = () => day.call('SendPexlaTeamChatMessage', { message: 'Leader at 5 km', sender_name: 'Ada' });
  await judge.post({
    action_id: 'c',
    action_type: 'TEAM_CHAT',
    judge_name: 'Bo',
    chat_message: 'Where are they?',
  });
  await send();
  expect(await judge.chat()).toEqual(['Bo: Where are they?', 'Ada: Leader at 5 km']);
  await cloud.goAway();
  await expect(send()).rejects.toThrow('CloudUnavailable');
  expect(await feed()).toMatchObject([
    { chat_sender_role: 'RACE_CONTROL', chat_direction: 'CONTROL_TO_APP' },
    { chat_sender_name: 'Bo' },
  ]);
});

test('the cloud rejects invalid race actions from a judge’s app', async () => {
  const unsound = [
    { action_id: '' },
    { action_type: 'OTHER' },
    { bib: null },
    { seconds: 1e9 },
    { seconds: '30' },
    { reason: 'x'.repeat(501) },
    { timestamp: 'noon' },
  ];
  for (const change of unsound) expect(await judge.post({ ...PENALTY, ...change })).toBe(400);
  expect(await addTestJudge(cloud, cloud.owner.company_api_token, null).post(PENALTY)).toBe(409);
  for (const key of ['guessed', cloud.addDevice('Drelix ONE', 'box').key]) {
    const response = await fetch(`${cloud.url}/judges/chat`, { headers: { Authorization: `Bearer ${key}` } });
    expect(response.status).toBe(401);
  }
});
