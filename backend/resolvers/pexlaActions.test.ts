import { afterAll, beforeAll, expect, test } from 'vitest';
import { CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, TEST_ACCOUNT, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

test('what a judge decides reaches the participant once', async () => {
  const event = { event_token: 'E', company_api_token: TEST_ACCOUNT.company_api_token, name: 'Test' };
  const store = backend.backend.database.createEvent(event, {
    put: { participants: [{ participant_token: 'P', bib: '12', penalty_or_reward_time_seconds: 10 }] },
  });
  const send = (minute: number, action: Record<string, unknown>) =>
    backend.call('AddPexlaActionExt', {
      action: {
        event_token: 'E',
        action_id: `action-${minute}`,
        timestamp: `2025-06-01T10:0${minute}:00`,
        outcome: 'SUCCESS',
        bib: '12',
        ...action,
      },
    });
  const penalty = { action_type: 'PENALTY_BONUS', seconds: 30, reason: 'no light' };
  await send(1, penalty);
  await send(1, penalty);
  await send(2, { ...penalty, outcome: 'FAILED' });
  await send(4, { action_type: 'STATUS_CHANGE', status: 'dsq', reason: 'short cut', judge_name: 'Ana' });
  await send(3, {
    action_type: 'RACE_NOTIFICATION',
    notification_title: 'Help',
    checkpoint_tokens: ['C1', 'C2'],
  });

  expect(store.participants.get('P')).toMatchObject({
    penalty_or_reward_time_seconds: 40,
    penalty_or_reward_reason: 'no light',
    status: 'DSQ',
    participant_status_reason: 'short cut',
  });
  const feed = async (filter = {}) => {
    const actions = await backend.call('GetPexlaActionsFeed', { event_token: 'E', ...filter });
    return actions.map(({ source_action_id }) => source_action_id!.slice(-1)).join('');
  };
  expect(await feed()).toBe('4321');
  expect(await feed({ limit: 2, before: 'action-4' })).toBe('32');
  expect(await feed({ checkpoint_token: 'C2' })).toBe('3');
  expect(await feed({ judge_name: 'ana' })).toBe('4');
  expect(await backend.call('GetPexlaActionsSummary', { event_token: 'E' })).toEqual({
    total: 4,
    success: 3,
    failed: 1,
    penalty_bonus: 2,
    status_change: 1,
    race_notification: 1,
    team_chat: 0,
  });
});

test('a judge can take a disqualification back, but not give a status that the passings do not tell', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1', participant_token: 'runner' }]);
  await day.read('E1 S 10:00:05');
  let sent = 0;
  async function send(status: string) {
    sent += 1;
    const action = { event_token: day.event_token, action_type: 'STATUS_CHANGE', bib: '1', status };
    const stored = await backend.call('AddPexlaActionExt', { action: { ...action, action_id: `${sent}` } });
    return [stored!.outcome ?? null, (await day.decided('runner')).at(-1)];
  }
  expect(await send('FINISH')).toEqual(['FAILED', 'IN_RACE']);
  expect(await send('DSQ')).toEqual([null, 'DSQ']);
  expect(await send('FINISH')).toEqual(['FAILED', 'DSQ']);
  await day.read('E1 F 10:40:00');
  expect(await send('IN_RACE')).toEqual([null, 'FINISH']);
});
