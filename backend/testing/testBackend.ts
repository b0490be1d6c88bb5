import { exportJWK, generateKeyPair, SignJWT } from 'jose';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Settings } from '../../settings/settings';
import { readSettings } from '../../settings/settings';
import type { LoadAccount } from '../accounts/accounts';
import { serveArchiveWork } from '../archives/archiveWork';
import { serveReadModels } from '../readmodels/readModelService';
import { startBackend, type RunningBackend } from '../server/startBackend';
import { ProfileRecords } from '../storage/profileRecords';
import { runInThisThread } from './runInThisThread';
import { createTestClient } from './testClient';

export const USER_POOL = { issuer: 'http://localhost:9/test-pool', clientId: 'test-client' };
export const TEST_ACCOUNT = { email: 'timer@example.org', company_api_token: 'COMPANY1' };

const keys = generateKeyPair('RS256', { extractable: true });

export async function signTestToken(
  email = TEST_ACCOUNT.email,
  expiresAt: string | number = '1h',
  signedAt?: number,
) {
  return new SignJWT({ email, email_verified: true, token_use: 'id' })
    .setProtectedHeader({ alg: 'RS256', kid: 'test' })
    .setSubject(`subject of ${email}`)
    .setIssuer(USER_POOL.issuer)
    .setAudience(USER_POOL.clientId)
    .setIssuedAt(signedAt)
    .setExpirationTime(expiresAt)
    .sign((await keys).privateKey);
}

export async function createTestProfile(hasOwner = true): Promise<string> {
  const dataFolder = mkdtempSync(join(tmpdir(), 'tvk-backend-'));
  const records = new ProfileRecords(dataFolder);
  if (hasOwner) records.write('user_info', TEST_ACCOUNT);
  const publicKey = { ...(await exportJWK((await keys).publicKey)), kid: 'test', alg: 'RS256' };
  records.write('user_pool_keys', { keys: [publicKey] });
  return dataFolder;
}

interface TestBackendOptions {
  hasOwner?: boolean;
  loadAccount?: LoadAccount;
  /** A running `startTestCloud` and the owner's account there. If missing, the cloud is unavailable. */
  cloud?: { settings: Settings; owner: { email: string; company_api_token: string; idToken: string } };
}

/** Uses a free port and its own database in a temporary folder. */
export async function startTestBackend(options: TestBackendOptions = {}) {
  const { hasOwner = true, loadAccount, cloud } = options;
  const dataFolder = await createTestProfile(hasOwner);
  if (cloud) {
    const { email, company_api_token } = cloud.owner;
    const records = new ProfileRecords(dataFolder);
    records.write('user_info', { email, company_api_token });
    records.write('user_pool_keys', null);
  }

  const ownToken = cloud?.owner.idToken ?? (await signTestToken());
  const failures: unknown[] = [];
  const start = (port: number) =>
    startBackend({
      screensPort: readSettings({}).screensPort,
      dataFolder,
      port,
      userPool: cloud?.settings.userPool ?? USER_POOL,
      cloudGraphqlUrl: cloud?.settings.cloudApi.graphqlUrl ?? 'http://localhost:9/graphql',
      loadAccount,
      startReadModels: runInThisThread(serveReadModels),
      startArchiveWork: runInThisThread(serveArchiveWork),
      log: { info: () => undefined, error: (_message, error) => failures.push(error) },
    });
  let running: RunningBackend = await start(0);
  if (cloud) cloud.settings.backendPort = running.port;
  const { requestOf, call, subscribe, closeAll } = createTestClient({
    port: () => running.port,
    ownToken,
    failures,
    subscriberCount: (name) => running.publisher.subscriberCount(name),
  });

  return {
    dataFolder,
    failures,
    get backend() {
      return running;
    },
    requestOf,
    call,
    subscribe,
    /** Keeps the port and the data. */
    async restart() {
      await running.close();
      // Gives `fetch` time to notice that its connections have closed.
      await new Promise((resolve) => setTimeout(resolve, 20));
      running = await start(running.port);
    },
    async stop() {
      closeAll();
      await running.close();
      rmSync(dataFolder, { recursive: true });
    },
  };
}

export type TestBackend = Awaited<ReturnType<typeof startTestBackend>>;
