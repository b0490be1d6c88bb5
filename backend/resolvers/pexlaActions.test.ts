import { afterAll, beforeAll, expect, test } from 'vitest';
import { MINUTE } from '../../renderer/domain/formats/calendar';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, TEST_ACCOUNT, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

test("applies a judge's decision only once, even if it is received twice", async () => {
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
  expect(await feed()).toBe('3421');
  expect(await feed({ limit: 2, before: 'action-4' })).toBe('21');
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

test("refuses a judge's status if it contradicts the passings", async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1', participant_token: 'runner' }]);
  await day.read('E1 S 10:00:05');
  let sent = 0;
  async function send(status: string) {
    sent += 1;
    const action = { event_token: day.event_token, action_type: 'STATUS_CHANGE', bib: '1', status };
    const stored = await backend.call('AddPexlaActionExt', { action: { ...action, action_id: `${sent}` } });
    return [stored!.outcome ?? null, (await day.classified('runner')).at(-1)];
  }
  expect(await send('FINISH')).toEqual(['FAILED', 'IN_RACE']);
  expect(await send('DSQ')).toEqual([null, 'DSQ']);
  expect(await send('FINISH')).toEqual(['FAILED', 'DSQ']);
  await day.read('E1 F 10:40:00');
  expect(await send('IN_RACE')).toEqual([null, 'FINISH']);
});

async function createJudgedParticipant() {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  const now = wallClockMillis(new Date())!;
  let sent = 0;
  return {
    participant: () => day.store.participants.get('1')!,
    setStatus: (status: string, status_reason?: string) =>
      day.call('ChangeParticipantsStatus', {
        participants_tokens: ['1'],
        new_status: { status, status_reason },
      }),
    restore: () => day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: ['1'] }),
    setPenalty: (penalty_or_reward_time_seconds: number) =>
      day.call('SaveParticipantInfo', {
        participant: { participant_token: '1', penalty_or_reward_time_seconds },
      }),
    report: (minutes: number, action: object) =>
      backend.call('AddPexlaActionExt', {
        action: {
          event_token: day.event_token,
          action_id: `${day.event_token}-${++sent}`,
          timestamp: formatWallClock(now + minutes * MINUTE),
          bib: '1',
          ...action,
        },
      }),
  };
}

test("the operator's status overrides earlier reports from judges", async () => {
  const { participant, setStatus, restore, report } = await createJudgedParticipant();
  const disqualify = async (minutes: number) =>
    (await report(minutes, { action_type: 'STATUS_CHANGE', status: 'DSQ' })).outcome;
  await setStatus('NOT_STARTED', 'a note decides nothing');
  expect([await disqualify(-5), participant().status]).toEqual([null, 'DSQ']);
  await restore();
  expect([await disqualify(-4), participant().status]).toEqual(['FAILED', 'NOT_STARTED']);
  await setStatus('DNF');
  expect([await disqualify(-3), participant().status]).toEqual(['FAILED', 'DNF']);
  expect([await disqualify(1), participant().status]).toEqual([null, 'DSQ']);
});

test.each<[what: string, typed: number[], reports: [minutes: number, seconds: number][], sum: number]>([
  ['the same penalty counts once', [30], [[-4, 30]], 30],
  [
    'a second report adds another penalty',
    [30],
    [
      [-4, 30],
      [-3, 30],
    ],
    60,
  ],
  ['different penalties are added up', [30], [[-4, 15]], 45],
  ['a later report adds another penalty', [30], [[5, 30]], 60],
  ['the clock of the judge’s phone may be slightly ahead', [30], [[0.5, 30]], 30],
  ['a penalty that the operator corrected does not count', [300, 30], [[-4, 30]], 30],
  ['a penalty that the operator removed does not return', [30, 0], [[-4, 30]], 0],
  [
    'two reported penalties that the operator entered as a total count once',
    [30, 45],
    [
      [-4, 15],
      [-3, 30],
    ],
    45,
  ],
])(
  'counts a penalty once, even if a judge and the operator both enter it: %s',
  async (_what, typed, reports, sum) => {
    const { participant, setPenalty, report } = await createJudgedParticipant();
    for (const seconds of typed) await setPenalty(seconds);
    for (const [minutes, seconds] of reports)
      await report(minutes, { action_type: 'PENALTY_BONUS', seconds });
    expect(participant().penalty_or_reward_time_seconds).toBe(sum);
  },
);
