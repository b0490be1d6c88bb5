import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

test('a new event is there at once and after a restart', async () => {
  const event_token = await backend.call('NewEvent', {
    event: { name: 'Spring run', start_date: '2025-06-01', company_api_token: 'COMPANY1' },
  });
  const expected = {
    event_token,
    name: 'Spring run',
    status: 'DRAFT',
    start_date: '2025-06-01',
    edition: null,
  };
  expect(await backend.call('GetCompanyEvents', { company_api_token: 'COMPANY1' })).toEqual([expected]);
  await backend.restart();
  expect(await backend.call('GetCompanyEvents', { company_api_token: 'COMPANY1' })).toEqual([expected]);
  const configuration = await backend.call('GetEventConfiguration', { event_token });
  expect(configuration.welcome_guide).toEqual({ dismissed: false });
  expect(configuration.races).toEqual([]);
});
