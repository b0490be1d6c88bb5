import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import type { Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { WebSocket } from 'ws';
import { sparePort } from '../../settings/testPorts';
import { readSettings } from '../../settings/settings';
import { openCloudDatabase } from '../cloudDatabase';
import { openCloudKeys } from '../cloudKeys';
import { createCloudServer } from '../cloudServer';
import { CloudDevices } from '../devices/cloudDevices';
import { Accounts } from '../accounts/accounts';
import type { PoolUser } from '../user-pool/poolUsers';
import { PoolTokens } from '../user-pool/tokens';

/** Starts the stand-in cloud itself, not a mock, on its own port, with a company owner already signed in. */
export async function startTestCloud(platformAdmins: string[] = []) {
  const folder = mkdtempSync(join(tmpdir(), 'tvk-cloud-'));
  const port = sparePort();
  const url = `http://127.0.0.1:${port}`;
  const settings = readSettings({ TVK_PAGE_CLOUD_URL: url, TVK_PAGE_CLOUD_API_KEY: 'public-key' });
  const connections = new Set<Socket>();
  const emails: string[] = [];
  const sendEmail = (_to: string, text: string) => void emails.push(text);
  let running: Awaited<ReturnType<typeof createCloudServer>> | null = null;

  async function comeBack(): Promise<void> {
    running = await createCloudServer({
      settings,
      folder,
      tokenLifeInSeconds: 3600,
      platformAdmins,
      sendEmail,
    });
    running.server.on('connection', (socket) => connections.add(socket));
    await once(running.server.listen(port, '127.0.0.1'), 'listening');
  }

  async function goAway(): Promise<void> {
    if (!running) return;
    const { server, closed } = running;
    running = null;
    server.close();
    for (const socket of connections) socket.destroy();
    await closed;
  }

  async function signUp(email: string) {
    const user = { user_id: randomUUID(), email, given_name: 'Ada', family_name: 'Timer' } as PoolUser;
    const database = openCloudDatabase(folder);
    const accounts = new Accounts(database);
    accounts.register(user);
    const { company_api_token } = accounts.find(user.user_id)!;
    database.close();
    const { idToken } = await new PoolTokens(settings.userPool, await openCloudKeys(folder), 3600).sign(user);
    return { email, company_api_token, idToken };
  }

  await comeBack();
  const owner = await signUp('timer@example.org');

  return {
    url,
    folder,
    settings,
    owner,
    signUp,
    goAway,
    comeBack,
    emails,
    /** By default, the device belongs to the owner's company. */
    addDevice(device_model: string, device_serial_number: string, company = owner.company_api_token) {
      const database = openCloudDatabase(folder);
      const device = { company, device_name: device_serial_number, device_model, device_serial_number };
      const added = new CloudDevices(database).add(device)!;
      database.close();
      return added;
    },
    /** Returns the value of the document's root field, or rejects with the refusal. */
    async ask<Value>(
      query: string,
      variables: object = {},
      headers: Record<string, string> = { Authorization: owner.idToken },
    ): Promise<Value> {
      const response = await fetch(settings.cloudApi.graphqlUrl, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json', ...headers },
        body: JSON.stringify({ query, variables }),
      });
      const { data, errors } = (await response.json()) as {
        data?: Record<string, Value>;
        errors?: { message: string }[];
      };
      if (errors || !data) throw new Error(errors?.[0]?.message ?? `HTTP ${response.status}`);
      return Object.values(data)[0] as Value;
    },
    /** Listens as a desktop page, or with "/dev/" as a web page. The returned list grows with each message. */
    async listen(event_token: string, user_api_token = owner.company_api_token, path = '/dev') {
      const query = new URLSearchParams({ event_token, user_api_token });
      const socket = new WebSocket(`${settings.notificationsUrl}${path}?${query}`);
      const messages: Record<string, unknown>[] = [];
      socket.on('message', (text: Buffer) => messages.push(JSON.parse(String(text)) as (typeof messages)[0]));
      await once(socket, 'open');
      return messages;
    },
    async stop() {
      await goAway();
      rmSync(folder, { recursive: true });
    },
  };
}

export type TestCloud = Awaited<ReturnType<typeof startTestCloud>>;
