import { expect, test } from 'vitest';
import type { EventScreen } from '../../renderer/domain/generated/records';
import type { EventStore } from '../storage/eventStore';
import { requestScreenView } from './requestScreenView';
import type { ReadModels } from './readModels';

test('uses the latest screen settings for all waiting requests', async () => {
  const store = { token: 'E', revision: 1, ageGroups: new Map() };
  const answers: (() => void)[] = [];
  const queryWithRevision = (_store: EventStore, _query: string, { screen }: { screen: EventScreen }) =>
    new Promise((resolve) => {
      const answer = JSON.stringify({ version: screen.screen_type });
      answers.push(() => resolve({ answer, revision: store.revision }));
    });
  const readModels = { queryWithRevision } as unknown as ReadModels;
  const ask = (screen_type: string) =>
    requestScreenView(
      readModels,
      store as unknown as EventStore,
      { screen_token: 'S', screen_type } as EventScreen,
    );
  const answerNext = async () => {
    await expect.poll(() => answers).toHaveLength(1);
    answers.shift()!();
  };

  const first = ask('old');
  await expect.poll(() => answers).toHaveLength(1);
  const others = [ask('old')];
  store.revision = 2;
  others.push(ask('new'));
  await answerNext();
  await first;
  await answerNext();
  expect(await Promise.all(others)).toEqual(['{"version":"new"}', '{"version":"new"}']);
});
