/*
 * Starts the cloud server inside the test process, with an empty folder for each test, and talks
 * to it over HTTP. `start` and `stop` share the variables below, so a test can restart the server
 * on the same folder and see what survives. E-mails are collected in `emails`, where `lastCode`
 * finds the confirmation code. The user pool is mostly addressed through the Cognito client
 * library, the rest through plain requests. One test runs the built program in `dist` instead, so
 * it needs a build.
 */
import {
  AuthenticationDetails,
  CognitoUser,
  CognitoUserPool,
  type CognitoUserSession,
  type ISignUpResult,
} from 'amazon-cognito-identity-js';
import { createRemoteJWKSet, jwtVerify } from 'jose';
import { fork } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { get, type IncomingMessage, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { readSettings, type Settings } from '../settings/settings';
import { createCloudServer } from './cloudServer';

const EMAIL = 'ada@example.com';
const PASSWORD = 'correct horse';

let folder: string;
let server: Server;
let closed: Promise<void>;
let settings: Settings;
let emails: { to: string; text: string }[];

async function start() {
  ({ server, closed } = await createCloudServer({
    settings: readSettings({}),
    folder,
    tokenLifeInSeconds: 3600,
    sendEmail: (to, text) => emails.push({ to, text }),
  }));
  // Port 0 lets the system choose a free port.
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  const { port } = server.address() as AddressInfo;
  // The port is known only now, so the server itself runs with the default settings while the
  // tests use these. A restart can change the port; clients made before it keep the old address.
  settings = readSettings({ TVK_PAGE_CLOUD_URL: `http://127.0.0.1:${port}` });
}

/**
 * `close` alone would wait for connections that are still in use. The wait for `closed` lets the
 * next `start`, or the deletion of the folder, follow only after the server has finished.
 */
async function stop() {
  server.close();
  server.closeAllConnections();
  await closed;
}

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'tvk-cloud-'));
  emails = [];
  await start();
});

afterEach(async () => {
  await stop();
  rmSync(folder, { recursive: true });
});

/**
 * Each client keeps its tokens in a map of its own, so a new client starts signed out, like
 * another browser.
 */
function poolClient() {
  const values = new Map<string, string>();
  const { poolId, clientId } = settings.userPool;
  const storage = {
    // Web storage returns null for a missing key, whereas a map returns undefined.
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => void values.set(key, value),
    removeItem: (key: string) => void values.delete(key),
    clear: () => values.clear(),
  };
  const pool = new CognitoUserPool({
    UserPoolId: poolId,
    ClientId: clientId,
    endpoint: `${settings.cloudUrl}/user-pool/`,
    Storage: storage,
  });
  const userOf = (email: string) => new CognitoUser({ Username: email, Pool: pool, Storage: storage });

  // Only `signUp` takes another address. The other functions work with `EMAIL`.
  return {
    signUp: (email = EMAIL, password = PASSWORD) =>
      answer<ISignUpResult>((done) => pool.signUp(email, password, [], [], done)),
    confirm: (code: string) => answer((done) => userOf(EMAIL).confirmRegistration(code, true, done)),
    resendCode: () => answer((done) => userOf(EMAIL).resendConfirmationCode(done)),
    // `authenticateUser` takes an object of callbacks, so `answer` does not fit here. The user is
    // returned along with the session, because renewing and signing out are calls on the signed-in
    // user.
    signIn: (password = PASSWORD) => {
      const user = userOf(EMAIL);
      const details = new AuthenticationDetails({ Username: EMAIL, Password: password });
      return new Promise<{ user: CognitoUser; session: CognitoUserSession }>((resolve, reject) =>
        user.authenticateUser(details, {
          onSuccess: (session) => resolve({ user, session }),
          onFailure: reject,
        }),
      );
    },
  };
}

/**
 * Turns a call with a Node-style callback into a promise. The library's error is passed on
 * unchanged, so tests can check its `code`.
 */
function answer<T>(call: (done: (error: unknown, result: T | undefined) => void) => void): Promise<T> {
  return new Promise((resolve, reject) =>
    call((error, result) => (error ? reject(error as Error) : resolve(result as T))),
  );
}

/**
 * Takes the first six digits in a row from the newest e-mail, and throws if there is no e-mail or
 * no code in it.
 */
const lastCode = () => /\d{6}/.exec(emails.at(-1)!.text)![0];
/**
 * A well-formed code that is certain to be wrong: `000000`, or `000001` if the real code happens
 * to be `000000`.
 */
const otherCode = () => (lastCode() === '000000' ? '000001' : '000000');

async function signUpAndIn() {
  const client = poolClient();
  await client.signUp();
  await client.confirm(lastCode());
  return client.signIn();
}

/**
 * The ID token is sent without the word `Bearer`. The status is not checked, because the tests
 * read errors from the body.
 */
async function askGraphql(query: string, variables: object, idToken: string) {
  const response = await fetch(`${settings.cloudUrl}/graphql`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: idToken },
    body: JSON.stringify({ query, variables }),
  });
  return (await response.json()) as { data?: Record<string, unknown>; errors?: { message: string }[] };
}

describe("the user pool, with the page's own client library", () => {
  it('lets users confirm their email and sign in, even after a restart', async () => {
    const client = poolClient();
    expect(await client.signUp()).toMatchObject({ userConfirmed: false });
    expect(emails).toMatchObject([{ to: EMAIL }]);
    await expect(client.signIn()).rejects.toMatchObject({ code: 'UserNotConfirmedException' });
    await client.confirm(lastCode());

    // The new server has only the folder to work from, so the sign-in below proves that the user,
    // the confirmation and the keys were stored.
    await stop();
    await start();
    const { session } = await poolClient().signIn();

    // The issuer comes from the default settings because the server was started with them, while
    // the address of the keys needs the real port.
    const { issuer, clientId: audience } = readSettings({}).userPool;
    const keys = createRemoteJWKSet(
      new URL(`${settings.cloudUrl}/${settings.userPool.poolId}/.well-known/jwks.json`),
    );
    const { payload } = await jwtVerify(session.getIdToken().getJwtToken(), keys, { issuer, audience });
    expect(payload).toMatchObject({ email: EMAIL, email_verified: true, token_use: 'id' });
  });

  it.each(['keys.json', 'keys.json.copy'])('signs users in even if %s is damaged', async (file) => {
    // Done before the damage, so that there is an account which depends on the original keys. With
    // newly made keys, its password could no longer be checked.
    await signUpAndIn();
    await stop();
    // Incomplete JSON, as after an interrupted write. The server has to fall back on the other
    // file.
    writeFileSync(join(folder, file), '{"signing"');
    await start();
    expect((await poolClient().signIn()).session.getIdToken().payload.email).toBe(EMAIL);
  });

  // In a separate process, because a failure would hang the process forever.
  it('creates its keys even if garbage collection runs at the same time', async () => {
    // Forces a garbage collection at the critical moment: when a key is exported and its `kty` is
    // assigned, this setter on `Object.prototype` runs `gc` and then stores the value as an
    // ordinary property, so the exported key stays correct.
    const clearAtKey = `Object.defineProperty(Object.prototype, 'kty', {
      set(value) {
        gc();
        Object.defineProperty(this, 'kty', { value, enumerable: true });
      },
    })`;
    // `--expose-gc` provides `gc`, and `--import` installs the setter before the program itself
    // loads. The new folder holds no keys, so the program has to make them.
    const firstStart = fork('dist/programs/cloud.js', {
      execArgv: ['--expose-gc', '--import', `data:text/javascript,${encodeURIComponent(clearAtKey)}`],
      env: { ...process.env, TVK_CLOUD_DIR: join(folder, 'new'), TVK_PAGE_STAND_IN_PORT: '0' },
      timeout: 30_000,
      killSignal: 'SIGKILL',
    });
    // Once disconnected from the application, the process exits right after its start.
    firstStart.disconnect();
    // After a normal exit, the code is 0 and there is no signal. A process that hangs is killed
    // after 30 seconds, which gives null and `SIGKILL` instead.
    expect(await once(firstStart, 'exit')).toEqual([0, null]);
  });

  it('renews a session until its refresh token is revoked', async () => {
    const { user, session } = await signUpAndIn();
    const refreshToken = session.getRefreshToken();
    const renewed = await answer<CognitoUserSession>((done) => user.refreshSession(refreshToken, done));
    expect(renewed.getIdToken().payload.sub).toBe(session.getIdToken().payload.sub);

    await new Promise<string>((resolve, reject) =>
      user.globalSignOut({ onSuccess: resolve, onFailure: reject }),
    );
    // Sent without the library, so that the refusal must come from the server and not from what
    // the library remembers about the signed-out user.
    const refused = await fetch(`${settings.cloudUrl}/user-pool/`, {
      method: 'POST',
      headers: { 'X-Amz-Target': 'AWSCognitoIdentityProviderService.InitiateAuth' },
      body: JSON.stringify({
        AuthFlow: 'REFRESH_TOKEN_AUTH',
        AuthParameters: { REFRESH_TOKEN: refreshToken.getToken() },
      }),
    });
    expect(await refused.json()).toMatchObject({ __type: 'NotAuthorizedException' });
  });

  it('reports invalid input with the same errors as the real service', async () => {
    const client = poolClient();
    await expect(client.signUp('no address')).rejects.toMatchObject({ code: 'InvalidParameterException' });
    await expect(client.signUp(EMAIL, 'short')).rejects.toMatchObject({ code: 'InvalidPasswordException' });
    await client.signUp();
    await expect(client.signUp()).rejects.toMatchObject({ code: 'UsernameExistsException' });

    const firstCode = lastCode();
    // A wrong attempt must leave the account unconfirmed, since the steps below still need a code.
    await expect(client.confirm(otherCode())).rejects.toMatchObject({ code: 'CodeMismatchException' });
    await client.resendCode();
    // Two random codes can be equal. The first one would then still be valid, so the check is
    // skipped.
    if (firstCode !== lastCode()) {
      await expect(client.confirm(firstCode)).rejects.toMatchObject({ code: 'CodeMismatchException' });
    }
    await client.confirm(lastCode());
    await expect(client.resendCode()).rejects.toMatchObject({ message: 'User is already confirmed.' });
    await expect(client.signIn('wrong password')).rejects.toMatchObject({ code: 'NotAuthorizedException' });
  });

  it('rejects a code after five wrong attempts', async () => {
    const client = poolClient();
    await client.signUp();
    for (let attempt = 0; attempt < 5; attempt++) {
      await expect(client.confirm(otherCode())).rejects.toMatchObject({ code: 'CodeMismatchException' });
    }
    // The sixth attempt uses the correct code, so only the number of attempts can be the reason
    // for the refusal.
    await expect(client.confirm(lastCode())).rejects.toMatchObject({ code: 'ExpiredCodeException' });
  });

  it('stores no readable passwords or tokens', async () => {
    const { session } = await signUpAndIn();
    const secrets = [PASSWORD, session.getRefreshToken().getToken(), '"verifier"'];
    // The server is still running, so SQLite's additional files are searched too. The loop expects
    // plain files; a subfolder would make `readFileSync` throw. For the permissions, mode 0o600
    // passes, while 0o644 would leave 0o044.
    for (const name of readdirSync(folder)) {
      const path = join(folder, name);
      // Latin-1 maps each byte to one character, so text can be found even in binary files.
      const content = readFileSync(path, 'latin1');
      for (const secret of secrets) expect(content, name).not.toContain(secret);
      // On Windows, the permissions of the user's folder protect the files.
      if (process.platform !== 'win32') expect(statSync(path).mode & 0o077, name).toBe(0);
    }
  });
});

describe('hosted sign-in', () => {
  const VERIFIER = 'a-verifier-that-only-the-application-knows';
  // The request contains only the SHA-256 hash of the verifier. Whoever exchanges the code must
  // present the verifier itself, as PKCE requires.
  const request = {
    client_id: 'tvk-desktop',
    redirect_uri: 'tavik-kv://oauth/callback',
    state: 'state',
    code_challenge: createHash('sha256').update(VERIFIER).digest('base64url'),
  };

  // A function, because `settings` has no value until `start` has run.
  const authorizeUrl = () => `${settings.cloudUrl}/sign-in/oauth2/authorize`;
  let cookie: string;

  // `changes` comes last and so replaces fields of the valid request. Redirects are not followed,
  // because `fetch` cannot open the application's own URL scheme and the tests need to read the
  // address.
  async function chooseAccount(email: string, changes: object = {}) {
    const response = await fetch(authorizeUrl(), {
      method: 'POST',
      body: new URLSearchParams({ ...request, email, choice: 'continue', ...changes }),
      redirect: 'manual',
    });
    // Replaced by each call, and empty if the response sets no cookie.
    cookie = response.headers.get('set-cookie') ?? '';
    return callbackOf(response);
  }

  // Null means that the server did not redirect, so the application received nothing. Otherwise
  // the result holds the parameters of the callback URL.
  function callbackOf(response: Response) {
    const callback = response.headers.get('location');
    return callback === null ? null : Object.fromEntries(new URL(callback).searchParams);
  }

  async function exchange(code: string, verifier: string) {
    const response = await fetch(`${settings.cloudUrl}/sign-in/oauth2/token`, {
      method: 'POST',
      body: new URLSearchParams({
        grant_type: 'authorization_code',
        client_id: request.client_id,
        redirect_uri: request.redirect_uri,
        code,
        code_verifier: verifier,
      }),
    });
    return (await response.json()) as Record<string, string>;
  }

  it('exchanges a sign-in code for tokens only once', async () => {
    const stolen = await chooseAccount('gina@example.com');
    expect(await exchange(stolen!.code!, 'guessed')).toEqual({ error: 'invalid_grant' });

    // Requests a second code, so the test does not depend on whether the failed exchange has used
    // up the first.
    const { code, state } = (await chooseAccount('gina@example.com'))!;
    // The state must come back unchanged, because the application uses it to match the answer to
    // its request.
    expect(state).toBe(request.state);
    expect(await exchange(code!, VERIFIER)).toMatchObject({
      id_token: expect.any(String),
      refresh_token: expect.any(String),
    });
    expect(await exchange(code!, VERIFIER)).toEqual({ error: 'invalid_grant' });
  });

  it("redirects only to the application's own URLs", async () => {
    // The cases are a foreign host, a local address with another path, and the application's
    // scheme with another target.
    for (const redirect_uri of [
      'https://evil.example/signin',
      'http://localhost:80/other',
      'tavik-kv://else',
    ]) {
      expect(await chooseAccount('gina@example.com', { redirect_uri })).toBeNull();
    }
  });

  it('requires an emailed code to link Google to an account with a password', async () => {
    // Creates an account with a password and sends the first code.
    await poolClient().signUp();
    expect(await chooseAccount(EMAIL)).toBeNull();
    expect(await chooseAccount(EMAIL, { email_code: otherCode() })).toBeNull();
    // Linking succeeds, yet the callback carries an error instead of a code. The application has
    // to ask a second time, which `askAgain` does.
    const linked = (await chooseAccount(EMAIL, { email_code: lastCode() }))!;
    expect(linked.error_description).toContain('Already found an entry for username');

    const address = `${authorizeUrl()}?${new URLSearchParams(request)}`;
    // Only the part before the first semicolon is sent back, which is the cookie's name and value
    // without its attributes.
    const askAgain = async () =>
      callbackOf(await fetch(address, { headers: { cookie: cookie.split(';')[0]! }, redirect: 'manual' }));
    const { code, state } = (await askAgain())!;
    expect(state).toBe(request.state);
    expect(await exchange(code!, VERIFIER)).toHaveProperty('id_token');
    // The cookie replaces the form only once.
    expect(await askAgain()).toBeNull();

    // Even after linking, choosing the account again requires a newly read e-mail code.
    expect(await chooseAccount(EMAIL)).toBeNull();
    expect(await chooseAccount(EMAIL, { email_code: lastCode() })).toHaveProperty('code');
  });
});

describe('cloud accounts', () => {
  const register = 'mutation RegisterUser($email: AWSEmail!) { registerUser(email: $email) }';
  const readAccount =
    'query GetUserInfoByEmail($email: AWSEmail!) { getUserInfoByEmail(email: $email) { email company_api_token } }';

  it('creates a company for a new account', async () => {
    const idToken = (await signUpAndIn()).session.getIdToken().getJwtToken();
    const mine = { email: EMAIL };
    // Signing up in the user pool does not create an account. That takes the registration below.
    expect((await askGraphql(readAccount, mine, idToken)).errors?.[0]?.message).toBe('UserNotFound');
    expect((await askGraphql(register, mine, idToken)).data).toEqual({ registerUser: 'SUCCESS' });
    const first = await askGraphql(readAccount, mine, idToken);
    expect(first.data?.getUserInfoByEmail).toMatchObject({
      email: EMAIL,
      company_api_token: expect.stringMatching(/^\w{32}$/),
    });

    // Registering again must keep the existing account, including its company token; otherwise the
    // second answer would differ from the first.
    await askGraphql(register, mine, idToken);
    expect(await askGraphql(readAccount, mine, idToken)).toEqual(first);

    // The token is valid but belongs to another address.
    const foreign = { email: 'eve@example.com' };
    expect((await askGraphql(readAccount, foreign, idToken)).errors?.[0]?.message).toBe('NotAuthorized');
    expect((await askGraphql(register, mine, '')).errors?.[0]?.message).toBe('VERIFIED_SIGN_IN_REQUIRED');
    // One additional character invalidates the token's signature.
    expect((await askGraphql(register, mine, `${idToken}x`)).errors?.[0]?.message).toBe(
      'VERIFIED_SIGN_IN_REQUIRED',
    );
  });
});

describe('requests from pages in a browser on this computer', () => {
  it.each([
    ['file://', 'file://'],
    ['http://localhost:4173', 'http://localhost:4173'],
    ['https://evil.example', null],
    ['http://localhost.evil.example', null],
    ['null', null],
  ])('accepts only pages of this computer: %s', async (origin, allowed) => {
    const { headers } = await fetch(`${settings.cloudUrl}/user-pool/`, {
      method: 'OPTIONS',
      headers: { origin },
    });
    expect(headers.get('access-control-allow-origin')).toBe(allowed);

    // Browsers send such a form without asking first by `OPTIONS`, so a missing header would not
    // stop it. The server has to refuse the request itself.
    const form = {
      method: 'POST',
      headers: { origin },
      body: new URLSearchParams({ email: 'ana@example.com' }),
    };
    for (const path of ['/account/forgot', '/account/language', '/sign-in/oauth2/authorize']) {
      const { status } = await fetch(`${settings.cloudUrl}${path}`, form);
      // Only 403 matters. The form is incomplete, so permitted pages may well receive another
      // error.
      expect(status === 403, path).toBe(allowed === null);
    }
  });

  it('accepts only the host names of this computer', async () => {
    const statusOf = (path: string, headers: Record<string, string> = {}) =>
      new Promise<number | undefined>((resolve, reject) => {
        // `resume` discards the body, which would otherwise stay unread and hold the connection
        // open.
        const take = (response: IncomingMessage) => resolve(response.resume().statusCode);
        get(`${settings.cloudUrl}${path}`, { headers, agent: false }, take).on('error', reject);
      });
    // `new URL` throws for `//` even with a base address. The next request shows that the server
    // is still running.
    expect(await statusOf('//')).toBe(404);
    expect(await statusOf('/signed-out.html')).toBe(200);
    // A foreign host name can be made to point to this computer. The browser then treats the page
    // and the server as one origin, and only the `Host` header reveals the difference.
    expect(await statusOf('/signed-out.html', { Host: 'rebound.example:5002' })).toBe(403);
  });
});
