import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  realpathSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AccountProfileManager, type VerifiedIdentity } from './AccountProfileManager';
import { verifyAccountIdentity } from './verifyAccountIdentity';

const cloud = {
  environment: 'prod',
  issuer: 'https://pool.example/local_POOL',
  clientId: 'desktop',
  cloudGraphql: 'https://api.example/graphql',
};
const ada = { subject: 'id-ada', tenant: 'company-ada', email: 'ada@example.com' };
const bob = { subject: 'id-bob', tenant: 'company-bob', email: 'bob@example.com' };

let root: string;
beforeEach(() => {
  root = realpathSync(mkdtempSync(join(tmpdir(), 'tvk-profiles-')));
});
afterEach(() => {
  rmSync(root, { recursive: true });
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const open = (issuer = cloud.issuer) => new AccountProfileManager(root, { ...cloud, issuer });

/** The backend stores the owner of its data at the first sign-in. */
function storeOwner({ email, tenant }: VerifiedIdentity, name = 'user_info.json') {
  const storage = join(root, 'data', 'storage');
  mkdirSync(storage, { recursive: true });
  const value = { email: email.toUpperCase(), company_api_token: tenant };
  writeFileSync(join(storage, name), JSON.stringify({ key: 'user_info', value }));
}

function switchTo(identity: VerifiedIdentity) {
  const profiles = open();
  const preparation = profiles.prepare(identity);
  if (preparation.state === 'ready') return null;
  return profiles.activate(preparation.transitionId);
}

describe('account profiles', () => {
  it('gives every account except the first its own folder', () => {
    expect(open().prepare(ada)).toEqual({ state: 'ready' });
    expect(existsSync(join(root, 'data'))).toBe(false);
    storeOwner(ada);

    switchTo(bob);
    const bobsFolder = open().currentDirectory();
    expect(dirname(bobsFolder)).toBe(join(root, 'account-profiles'));
    expect(open().prepare(bob)).toEqual({ state: 'ready' });

    switchTo(ada);
    expect(open().currentDirectory()).toBe(root);
    switchTo(bob);
    expect(open().currentDirectory()).toBe(bobsFolder);
  });

  it("finds an account's data again after the user pool's URL has changed", () => {
    storeOwner(ada);
    switchTo({ ...bob, subject: 'id-carol' });
    switchTo(bob);
    expect(open('http://localhost:6002/local_POOL').prepare(bob)).toEqual({ state: 'ready' });
  });

  it('finds the owner among hundreds of other records', () => {
    storeOwner(ada, 'zzz.json');
    for (let index = 0; index < 300; index++) {
      writeFileSync(join(root, 'data', 'storage', `${index}.json`), '{"key":"other"}');
    }
    expect(open().prepare(ada)).toEqual({ state: 'ready' });
    expect(open().prepare(bob).state).toBe('restart-required');
  });

  it('never assigns data without a known owner to an account', () => {
    mkdirSync(join(root, 'data', 'events'), { recursive: true });
    expect(open().prepare(ada).state).toBe('restart-required');
  });

  it('undoes a switch', () => {
    storeOwner(ada);
    const pointer = join(root, '.account-profile.json');
    switchTo(bob)!();
    expect(existsSync(pointer)).toBe(false);

    switchTo(bob);
    const before = readFileSync(pointer, 'utf8');
    const rollBack = switchTo(ada)!;
    rollBack();
    expect(readFileSync(pointer, 'utf8')).toBe(before);
    expect(rollBack).toThrow('ACCOUNT_PROFILE_TRANSITION_CHANGED');
  });

  it('switches only to the most recently prepared profile', () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    storeOwner(ada);
    const profiles = open();
    const prepare = (identity: VerifiedIdentity) => {
      const preparation = profiles.prepare(identity);
      return preparation.state === 'ready' ? '' : preparation.transitionId;
    };
    const first = prepare(bob);
    const second = prepare({ ...bob, subject: 'id-carol' });
    expect(() => profiles.activate(first)).toThrow('ACCOUNT_PROFILE_TRANSITION_EXPIRED');
    vi.setSystemTime(Date.now() + 60_000);
    expect(() => profiles.activate(second)).toThrow('ACCOUNT_PROFILE_TRANSITION_EXPIRED');
  });

  it('refuses folders that are symbolic links', () => {
    storeOwner(ada);
    switchTo(bob);
    const folder = open().currentDirectory();
    renameSync(folder, `${folder}-moved`);
    symlinkSync(`${folder}-moved`, folder, 'junction');
    expect(() => open().currentDirectory()).toThrow('ACCOUNT_PROFILE_PATH_REQUIRED');

    const pointer = join(root, '.account-profile.json');
    writeFileSync(pointer, '{"version":1,"environment":"test","key":"legacy"}');
    expect(() => open().currentDirectory()).toThrow('ACCOUNT_PROFILE_ENVIRONMENT_REQUIRED');
    // On Windows, ordinary users may not create links to files.
    if (process.platform === 'win32') return;
    renameSync(pointer, `${pointer}-moved`);
    symlinkSync(`${pointer}-moved`, pointer);
    expect(() => open().currentDirectory()).toThrow('ACCOUNT_PROFILE_UNAVAILABLE');
  });
});

describe('verifying an account', () => {
  const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
  const token = (changes: object = {}, header: object = { alg: 'RS256' }) => {
    const claims = {
      iss: cloud.issuer,
      aud: cloud.clientId,
      token_use: 'id',
      sub: ada.subject,
      email: ' Ada@example.com',
      email_verified: true,
      exp: Math.floor(Date.now() / 1000) + 60,
    };
    return `${encode(header)}.${encode({ ...claims, ...changes })}.signature`;
  };
  const user = { email: ada.email, cognito_id: ada.subject, company_api_token: ada.tenant };

  function answerWith(getUserByCredentials: object | null, more: object = {}) {
    const ask = vi.fn(async () => new Response(JSON.stringify({ data: { getUserByCredentials }, ...more })));
    vi.stubGlobal('fetch', ask);
    return ask;
  }

  it("gets the account's company from the cloud", async () => {
    answerWith(user);
    expect(await verifyAccountIdentity(token(), cloud)).toEqual(ada);
  });

  it.each([
    { name: 'missing', text: null },
    { name: 'malformed', text: 'a.b' },
    { name: 'about to expire', text: token({ exp: Math.floor(Date.now() / 1000) + 4 }) },
    { name: 'from another user pool', text: token({ iss: 'https://else.example' }) },
    { name: 'for another application', text: token({ aud: 'other' }) },
    { name: 'an access token', text: token({ token_use: 'access' }) },
    { name: 'without a verified email', text: token({ email_verified: false }) },
    { name: 'unsigned', text: token({}, { alg: 'none' }) },
  ])('rejects a token that is $name before contacting the cloud', async ({ text }) => {
    const ask = answerWith(user);
    await expect(verifyAccountIdentity(text, cloud)).rejects.toThrow('VERIFIED_SIGN_IN_REQUIRED');
    expect(ask).not.toHaveBeenCalled();
  });

  it.each([
    { name: 'another account', answer: { ...user, authenticated_cognito_id: 'id-eve' }, more: {} },
    { name: 'no company', answer: { ...user, company_api_token: ' ' }, more: {} },
    { name: 'an error', answer: user, more: { errors: [{ message: 'x' }] } },
    { name: 'no user', answer: null, more: {} },
  ])('rejects a response with $name', async ({ answer, more }) => {
    answerWith(answer, more);
    await expect(verifyAccountIdentity(token(), cloud)).rejects.toThrow(
      'ACCOUNT_PROFILE_VERIFICATION_FAILED',
    );
  });

  it('sends no token over an unencrypted connection', async () => {
    const ask = answerWith(user);
    const open = { ...cloud, cloudGraphql: 'http://api.example/graphql' };
    await expect(verifyAccountIdentity(token(), open)).rejects.toThrow(
      'ACCOUNT_PROFILE_ENVIRONMENT_REQUIRED',
    );
    expect(ask).not.toHaveBeenCalled();
  });
});
