import { once } from 'node:events';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { startTestCloud, type TestCloud } from '../testing/testCloud';

let cloud: TestCloud;
beforeEach(async () => void (cloud = await startTestCloud()));
afterEach(() => cloud.stop());

it('accepts sockets only from pages on this computer that name an event and a known company', async () => {
  await cloud.listen('E1');
  await expect(cloud.listen('E1', 'guessed')).rejects.toThrow('403');
  await expect(cloud.listen('')).rejects.toThrow('403');

  const address = `${cloud.settings.notificationsUrl}/dev?event_token=E1&user_api_token=${cloud.owner.company_api_token}`;
  await expect(once(new WebSocket(address, { origin: 'https://example.org' }), 'open')).rejects.toThrow(
    '403',
  );
});

it('accepts large requests only from signed-in callers', async () => {
  const large = { filler: 'x'.repeat(1_000_000) };
  await expect(cloud.ask('{ __typename }', large)).resolves.toBe('Query');
  await expect(cloud.ask('{ __typename }', large, {})).rejects.toThrow();
});
