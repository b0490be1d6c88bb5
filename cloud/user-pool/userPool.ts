import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto';
import type { CloudKeys } from '../cloudKeys';
import { EmailCodes } from './emailCodes';
import { PoolError } from './PoolError';
import type { PoolUser, PoolUsers } from './poolUsers';
import { makeVerifier, sessionKey, startChallenge, type PasswordVerifier, type ServerChallenge } from './srp';
import type { PoolTokens } from './tokens';

export interface UserPoolParts {
  /** The part of the pool's id after the region. Password hashes include it. */
  poolName: string;
  users: PoolUsers;
  tokens: PoolTokens;
  keys: CloudKeys;
  sendEmail(to: string, text: string): void;
}

type Request = Record<string, unknown>;
type Operation = (request: Request) => Promise<object> | object;

const CHALLENGE_LIFETIME_MS = 3 * 60 * 1000;
const MIN_PASSWORD_LENGTH = 8;

/** Each operation has the name that the user pool client sends. */
export function createUserPool({ poolName, users, tokens, keys, sendEmail }: UserPoolParts) {
  const emailCodes = new EmailCodes();
  const challenges = new Map<string, { user: PoolUser; challenge: ServerChallenge }>();

  function sealPassword(userId: string, password: string): string {
    if (password.length < MIN_PASSWORD_LENGTH) {
      throw new PoolError(
        'InvalidPasswordException',
        `A password needs at least ${MIN_PASSWORD_LENGTH} characters.`,
      );
    }
    return keys.seal(JSON.stringify(makeVerifier(poolName, userId, password)));
  }

  function sendCode(user: PoolUser) {
    sendEmail(user.email, `Your verification code is ${emailCodes.issue(user.email)}`);
    return { AttributeName: 'email', DeliveryMedium: 'EMAIL', Destination: hideEmail(user.email) };
  }

  function knownUser(request: Request): PoolUser {
    const user = users.find(textOf(request, 'Username'));
    if (!user) throw new PoolError('UserNotFoundException', 'User does not exist.');
    return user;
  }

  async function authenticate(user: PoolUser, refreshToken?: string) {
    const { idToken, accessToken } = await tokens.sign(user);
    return {
      ChallengeParameters: {},
      AuthenticationResult: {
        IdToken: idToken,
        AccessToken: accessToken,
        ExpiresIn: tokens.lifeInSeconds,
        TokenType: 'Bearer',
        ...(refreshToken && { RefreshToken: refreshToken }),
      },
    };
  }

  function startPasswordSignIn(parameters: Request) {
    const user = users.find(textOf(parameters, 'USERNAME'));
    if (!user?.sealed_password) throw wrongPassword();

    const password = JSON.parse(keys.unseal(user.sealed_password)) as PasswordVerifier;
    const challenge = startChallenge(textOf(parameters, 'SRP_A'), password);
    if (!challenge) throw new PoolError('InvalidParameterException', 'Invalid SRP_A.');

    const secretBlock = randomBytes(64).toString('base64');
    challenges.set(secretBlock, { user, challenge });
    setTimeout(() => challenges.delete(secretBlock), CHALLENGE_LIFETIME_MS).unref();
    return {
      ChallengeName: 'PASSWORD_VERIFIER',
      ChallengeParameters: {
        USERNAME: user.user_id,
        USER_ID_FOR_SRP: user.user_id,
        SALT: password.salt,
        SRP_B: challenge.serverPublic.toString(16),
        SECRET_BLOCK: secretBlock,
      },
    };
  }

  async function refresh(parameters: Request) {
    const user = users.findByRefreshToken(textOf(parameters, 'REFRESH_TOKEN'));
    if (!user) throw new PoolError('NotAuthorizedException', 'Invalid Refresh Token');
    return authenticate(user);
  }

  const operations: Record<string, Operation> = {
    SignUp(request) {
      const email = textOf(request, 'Username').trim().toLowerCase();
      if (!/^[^\s@]+@[^\s@]+$/.test(email)) {
        throw new PoolError('InvalidParameterException', 'Invalid email address format.');
      }
      if (users.find(email)) {
        throw new PoolError('UsernameExistsException', 'An account with the given email already exists.');
      }
      const userId = randomUUID();
      const sealedPassword = sealPassword(userId, textOf(request, 'Password'));
      const user = users.add({ user_id: userId, email, sealed_password: sealedPassword });
      return { UserConfirmed: false, UserSub: user.user_id, CodeDeliveryDetails: sendCode(user) };
    },

    ConfirmSignUp(request) {
      const user = knownUser(request);
      if (user.is_confirmed) {
        throw new PoolError(
          'NotAuthorizedException',
          'User cannot be confirmed. Current status is CONFIRMED',
        );
      }
      emailCodes.redeem(user.email, textOf(request, 'ConfirmationCode'));
      users.confirm(user.user_id);
      return {};
    },

    ResendConfirmationCode(request) {
      const user = knownUser(request);
      if (user.is_confirmed) {
        throw new PoolError('InvalidParameterException', 'User is already confirmed.');
      }
      return { CodeDeliveryDetails: sendCode(user) };
    },

    InitiateAuth(request) {
      const parameters = recordOf(request, 'AuthParameters');
      if (request.AuthFlow === 'USER_SRP_AUTH') return startPasswordSignIn(parameters);
      if (request.AuthFlow === 'REFRESH_TOKEN_AUTH') return refresh(parameters);
      throw new PoolError('InvalidParameterException', 'This way of signing in is not enabled.');
    },

    async RespondToAuthChallenge(request) {
      const responses = recordOf(request, 'ChallengeResponses');
      const secretBlock = textOf(responses, 'PASSWORD_CLAIM_SECRET_BLOCK');
      const pending = challenges.get(secretBlock);
      challenges.delete(secretBlock);
      if (!pending) throw wrongPassword();

      const { user, challenge } = pending;
      const expected = createHmac('sha256', sessionKey(challenge))
        .update(poolName)
        .update(user.user_id)
        .update(Buffer.from(secretBlock, 'base64'))
        .update(textOf(responses, 'TIMESTAMP'))
        .digest();
      const claimed = Buffer.from(textOf(responses, 'PASSWORD_CLAIM_SIGNATURE'), 'base64');
      if (claimed.length !== expected.length || !timingSafeEqual(claimed, expected)) throw wrongPassword();
      if (!user.is_confirmed) throw new PoolError('UserNotConfirmedException', 'User is not confirmed.');
      return authenticate(user, users.issueRefreshToken(user.user_id));
    },

    ForgotPassword(request) {
      return { CodeDeliveryDetails: sendCode(knownUser(request)) };
    },

    ConfirmForgotPassword(request) {
      const user = knownUser(request);
      const sealedPassword = sealPassword(user.user_id, textOf(request, 'Password'));
      emailCodes.redeem(user.email, textOf(request, 'ConfirmationCode'));
      users.setPassword(user.user_id, sealedPassword);
      users.confirm(user.user_id);
      users.revokeAllRefreshTokens(user.user_id);
      return {};
    },

    RevokeToken(request) {
      users.revokeRefreshToken(textOf(request, 'Token'));
      return {};
    },

    async GlobalSignOut(request) {
      const owner = await tokens.verifyAccessToken(textOf(request, 'AccessToken'));
      if (!owner) throw new PoolError('NotAuthorizedException', 'Invalid Access Token');
      users.revokeAllRefreshTokens(owner.userId);
      return {};
    },
  };
  return operations;
}

export type UserPool = ReturnType<typeof createUserPool>;

function wrongPassword(): PoolError {
  return new PoolError('NotAuthorizedException', 'Incorrect username or password.');
}

function textOf(request: Request, name: string): string {
  const value = request[name];
  if (typeof value === 'string' && value !== '') return value;
  throw new PoolError('InvalidParameterException', `Missing required parameter ${name}`);
}

function recordOf(request: Request, name: string): Request {
  const value = request[name];
  return typeof value === 'object' && value !== null ? (value as Request) : {};
}

function hideEmail(email: string): string {
  return email.replace(/^(.)[^@]*@(.).*$/, '$1***@$2***');
}
