import { expect, onTestFinished, test } from 'vitest';
import { startTestCloud } from '../testing/testCloud';

test("stores the language that the account's owner chooses", async () => {
  const cloud = await startTestCloud();
  onTestFinished(() => cloud.stop());
  const { email } = cloud.owner;
  const post = async (form: Record<string, string>) =>
    (
      await fetch(`${cloud.url}/account/language`, { method: 'POST', body: new URLSearchParams(form) })
    ).text();
  const query = 'query ($email: AWSEmail!) { getUserInfoByEmail(email: $email) { preferred_language } }';
  const language = async () =>
    (await cloud.ask<{ preferred_language: string | null }>(query, { email })).preferred_language;

  expect(await language()).toBeNull();
  await post({ email });
  const page = await post({ email, code: /\d+/.exec(cloud.emails[0]!)![0] });
  const session = /name="session" value="(\w+)"/.exec(page)![1]!;
  expect(await post({ session, language: 'es' })).toContain('<option value="es" selected>');
  await post({ session, language: 'xx' });
  expect(await language()).toBe('es');
});
