import {
  normalizeEmail,
  type AccountProfileEnvironment,
  type VerifiedIdentity,
} from './AccountProfileManager';

const MAX_TOKEN_LENGTH = 32_768;
const LOOKUP_TIMEOUT_MS = 15_000;
const QUERY =
  'query GetAccountProfile($email: AWSEmail!) { getUserByCredentials(email: $email) ' +
  '{ id email cognito_id authenticated_cognito_id company_api_token } }';

interface Claims {
  iss?: unknown;
  aud?: unknown;
  token_use?: unknown;
  sub?: unknown;
  email?: unknown;
  email_verified?: unknown;
  exp?: unknown;
}

interface CloudUser {
  email?: string;
  cognito_id?: string;
  authenticated_cognito_id?: string;
  company_api_token?: unknown;
}

/** Sends the ID token to the cloud, because only the cloud knows the account's company. */
export async function verifyAccountIdentity(
  idToken: unknown,
  cloud: AccountProfileEnvironment,
): Promise<VerifiedIdentity> {
  const { subject, email } = readIdToken(idToken, cloud);
  if (!isAccountService(cloud.cloudGraphql)) throw new Error('ACCOUNT_PROFILE_ENVIRONMENT_REQUIRED');

  const user = await lookUpUser(cloud.cloudGraphql, idToken as string, email).catch(() => null);
  const tenant = user?.company_api_token;
  const isConfirmed =
    (user?.authenticated_cognito_id || user?.cognito_id) === subject && normalizeEmail(user?.email) === email;
  if (!isConfirmed || typeof tenant !== 'string' || !tenant.trim()) {
    throw new Error('ACCOUNT_PROFILE_VERIFICATION_FAILED');
  }
  return { subject, tenant, email };
}

/** Throws unless the token is meant for this application and has not expired. The cloud checks its signature. */
function readIdToken(token: unknown, { issuer, clientId }: AccountProfileEnvironment) {
  const isToken =
    typeof token === 'string' && token.length <= MAX_TOKEN_LENGTH && /^[\w-]+\.[\w-]+\.[\w-]+$/.test(token);
  const [header, claims] = isToken ? token.split('.').slice(0, 2).map(decodePart) : [];
  const { iss, aud, token_use, sub, email_verified, exp, email: rawEmail } = (claims ?? {}) as Claims;
  const email = normalizeEmail(rawEmail);
  const isValid =
    (header as { alg?: unknown } | null)?.alg === 'RS256' &&
    iss === issuer &&
    aud === clientId &&
    token_use === 'id' &&
    String(email_verified) === 'true' &&
    email !== '' &&
    Number.isSafeInteger(exp) &&
    (exp as number) > Date.now() / 1000 + 5;
  if (!isValid || typeof sub !== 'string' || !sub) throw new Error('VERIFIED_SIGN_IN_REQUIRED');
  return { subject: sub, email };
}

/** Returns the claims without checking them. */
export function readClaims(token: string): Claims {
  return decodePart(token.split('.')[1] ?? '') ?? {};
}

function decodePart(part: string): unknown {
  try {
    return JSON.parse(Buffer.from(part, 'base64url').toString('utf8'));
  } catch {
    return null;
  }
}

/** Tokens may only be sent encrypted or within this computer. */
export function isSafeAddress(address: string): boolean {
  const url = URL.canParse(address) ? new URL(address) : null;
  if (!url || url.search || url.hash || url.username) return false;
  return url.protocol === 'https:' || url.hostname === 'localhost';
}

function isAccountService(address: string): boolean {
  return isSafeAddress(address) && new URL(address).pathname === '/graphql';
}

async function lookUpUser(address: string, idToken: string, email: string): Promise<CloudUser | null> {
  const response = await fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: idToken },
    body: JSON.stringify({ query: QUERY, variables: { email } }),
    redirect: 'error',
    signal: AbortSignal.timeout(LOOKUP_TIMEOUT_MS),
  });
  const answer = (await response.json()) as {
    data?: { getUserByCredentials?: CloudUser | null };
    errors?: unknown[];
  };
  const isAnswered = response.ok && !answer.errors?.length;
  return isAnswered ? (answer.data?.getUserByCredentials ?? null) : null;
}
