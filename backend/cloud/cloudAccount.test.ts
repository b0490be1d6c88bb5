import { expect, onTestFinished, test } from 'vitest';
import { startTestCloud } from '../../cloud/testing/testCloud';
import { startTestBackend } from '../testing/testBackend';

test('reports each sign-in to the cloud', async () => {
  const cloud = await startTestCloud();
  const backend = await startTestBackend({ cloud });
  onTestFinished(async () => void (await Promise.all([backend.stop(), cloud.stop()])));
  const { email } = cloud.owner;
  const signIn = () => backend.call('RegisterLoginMetadata', { email, metadata: { platform: 'linux' } });

  await signIn();
  const query =
    'query ($email: AWSEmail!) { getUserInfoByEmail(email: $email) { last_login_meta { platform } } }';
  expect(await cloud.ask(query, { email })).toEqual({ last_login_meta: { platform: 'linux' } });
  await cloud.goAway();
  expect(await signIn()).toBe('SUCCESS');
});
