/*
 * Walks through the device page of a running test cloud: sign in with an emailed code, add a
 * device, then try to add it again. Along the way it checks that the name is escaped and that the
 * key is neither shown again nor stored in readable form.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { startTestCloud } from '../testing/testCloud';

test('adds a device only after the user enters the code from their email', async () => {
  const cloud = await startTestCloud();
  onTestFinished(() => cloud.stop());
  const post = async (form: Record<string, string>) =>
    (await fetch(`${cloud.url}/account/devices`, { method: 'POST', body: new URLSearchParams(form) })).text();
  const { email } = cloud.owner;
  // The name contains markup, so the list shows whether it gets escaped.
  const device = { name: '<b>Finish', model: 'Drelix ONE', serial: 'S1' };

  expect(await post({ session: 'guessed', ...device })).toContain('Please sign in again.');
  // Requests the code, which arrives in `cloud.emails`. The wrong code that follows must not yield
  // a session, nor use up the right one.
  await post({ email });
  expect(await post({ email, code: 'wrong' })).not.toContain('name="session"');
  const page = await post({ email, code: /\d+/.exec(cloud.emails[0]!)![0] });
  const session = /name="session" value="(\w+)"/.exec(page)![1]!;

  const key = /id="key" readonly value="(\w+)"/.exec(await post({ session, ...device }))![1]!;
  const again = await post({ session, ...device });
  expect(again).toContain('This serial number is already in use.');
  expect(again).toContain('&#60;b&#62;Finish: Drelix ONE, S1');
  expect(again).not.toContain(key);
  // The prefix also matches files that SQLite may keep beside the database, such as its
  // write-ahead log. Reading as latin1 turns each byte into one character, so the key would be
  // found even amid binary data.
  const files = readdirSync(cloud.folder).filter((name) => name.startsWith('cloud.sqlite'));
  expect(files.map((name) => readFileSync(join(cloud.folder, name), 'latin1')).join('')).not.toContain(key);
});
