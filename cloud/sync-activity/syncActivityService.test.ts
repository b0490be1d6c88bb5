import { expect, it, onTestFinished } from 'vitest';
import { startTestCloud } from '../testing/testCloud';

it('accepts upload reports only with the public key', async () => {
  const cloud = await startTestCloud();
  onTestFinished(() => cloud.stop());
  const report = (key: string) =>
    cloud.ask(
      'mutation { reportSyncActivity(event_token: "E", upload_pending: 2, status: UPLOADING) { status } }',
      {},
      { 'x-api-key': key },
    );
  expect(await report(cloud.settings.cloudApi.apiKey)).toEqual({ status: 'UPLOADING' });
  await expect(report('guessed')).rejects.toThrow('NotAuthorized');
});
