/*
 * Signs users in through pages of its own and hands the application a code that it exchanges for
 * tokens. The GET route checks the request and shows the form, the POST route identifies or
 * creates the account and redirects back with a code, and the token route redeems that code.
 * Nothing is kept between form pages on the server except emailed codes, so the request's
 * parameters travel along as hidden fields. Granted codes and just-linked users live in memory and
 * are lost on a restart.
 */
import { createHash, randomBytes } from 'node:crypto';
import { escapeHtml, hiddenFields, sendHtmlPage } from '../server/htmlPage';
import { readForm, redirect, sendJson, type Exchange, type Route } from '../server/http';
import { EmailCodes } from '../user-pool/emailCodes';
import { PoolError } from '../user-pool/PoolError';
import type { PoolUser, PoolUsers } from '../user-pool/poolUsers';
import type { PoolTokens } from '../user-pool/tokens';
import { isAllowedCallback, isAllowedSignOutPage } from './callbackAddresses';

/**
 * Ties a code to the request it was granted for, so that redeemCode can compare the address and
 * the challenge with what the application sends later.
 */
interface GrantedCode {
  user: PoolUser;
  redirectUri: string;
  codeChallenge: string;
}

const CODE_LIFETIME_MS = 5 * 60 * 1000;
/**
 * The first sign-in with Google only links Google to the account. The application must repeat its request within this
 * time.
 */
const LINKING_SECONDS = 60;
const LINKED_COOKIE = 'tvk_linked_account';
/**
 * Each form repeats these fields, because the POST request is checked as strictly as the first one
 * and needs them for its redirect.
 */
const CARRIED_FIELDS = ['client_id', 'redirect_uri', 'state', 'code_challenge'];

/**
 * Implements the OAuth authorization code flow with PKCE. The sign-in page also stands in for Google's, so users type
 * the email address of the account they want to use. If the account has a password, they must also enter a code that is
 * sent by email.
 */
export function createHostedSignIn(
  clientId: string,
  users: PoolUsers,
  tokens: PoolTokens,
  sendEmail: (to: string, text: string) => void,
): Record<string, Route> {
  const grantedCodes = new Map<string, GrantedCode>();
  const emailCodes = new EmailCodes();
  /**
   * Users whose account was just linked, by the value of the browser's cookie. They do not need to type anything when
   * the application repeats its request.
   */
  const linkedUsers = new Map<string, PoolUser>();

  function rememberLinked({ response }: Exchange, user: PoolUser): void {
    const key = randomBytes(24).toString('base64url');
    linkedUsers.set(key, user);
    // The entry expires together with the cookie, after 60 seconds. unref keeps the waiting timer
    // from holding the process open.
    setTimeout(() => linkedUsers.delete(key), LINKING_SECONDS * 1000).unref();
    // Lax still lets the browser send the cookie when the application sends the user back here
    // with an ordinary navigation. HttpOnly hides it from scripts.
    const limits = `Max-Age=${LINKING_SECONDS}; HttpOnly; SameSite=Lax`;
    response.setHeader('Set-Cookie', `${LINKED_COOKIE}=${key}; ${limits}`);
  }

  // Removes the entry while reading it, so the cookie spares the user from typing once only.
  function takeLinked({ request }: Exchange): PoolUser | undefined {
    const [, key = ''] = new RegExp(`${LINKED_COOKIE}=([\\w-]+)`).exec(request.headers.cookie ?? '') ?? [];
    const user = linkedUsers.get(key);
    linkedUsers.delete(key);
    return user;
  }

  // 24 random bytes give 32 characters that need no escaping in a URL. The code disappears after
  // five minutes even if nobody redeems it.
  function grantCode(granted: GrantedCode): string {
    const code = randomBytes(24).toString('base64url');
    grantedCodes.set(code, granted);
    setTimeout(() => grantedCodes.delete(code), CODE_LIFETIME_MS).unref();
    return code;
  }

  function redeemCode(form: URLSearchParams): PoolUser | null {
    const code = form.get('code') ?? '';
    const granted = grantedCodes.get(code);
    // Deleted before the checks, so a code works once at most, and an attempt with a wrong address
    // or verifier uses it up too.
    grantedCodes.delete(code);
    if (!granted || granted.redirectUri !== form.get('redirect_uri')) return null;
    // The application proves that it began this sign-in: the hash of its verifier must equal the
    // challenge it sent at the start.
    return granted.codeChallenge === pkceChallenge(form.get('code_verifier')) ? granted.user : null;
  }

  function showAccountForm(exchange: Exchange) {
    const { response, url } = exchange;
    // Must come before any redirect, because the address to return to is itself part of the
    // request. Problems are therefore shown on a page and not sent back to that address.
    const problem = requestProblem(url.searchParams, clientId);
    if (problem) {
      return sendHtmlPage(response, 'Sign-in is not possible', `<p role="alert">${problem}</p>`, 400);
    }
    const parameter = (name: string) => url.searchParams.get(name) ?? '';
    // Taken only after the request has passed its check, so a faulty request does not use up the
    // entry.
    const user = takeLinked(exchange);
    if (user) {
      const redirectUri = parameter('redirect_uri');
      const code = grantCode({ user, redirectUri, codeChallenge: parameter('code_challenge') });
      return redirect(response, `${redirectUri}?${new URLSearchParams({ code, state: parameter('state') })}`);
    }
    const carried = CARRIED_FIELDS.map((name): [string, string] => [name, parameter(name)]);
    sendHtmlPage(
      response,
      'Continue with Google',
      `<p>This computer stands in for Google. Type the account to sign in with; it need not exist.</p>
      <form method="post">
        ${hiddenFields(carried)}
        <label>Email<input name="email" type="email" required autofocus /></label>
        <label>First name<input name="given_name" /></label>
        <label>Last name<input name="family_name" /></label>
        <button name="choice" value="continue">Continue with Google</button>
        <button name="choice" value="cancel" class="quiet" formnovalidate>Cancel</button>
      </form>`,
    );
  }

  /** Sends the page that asks for the code if the user has not entered it yet. */
  function hasProvenEmail({ response }: Exchange, form: URLSearchParams, email: string): boolean {
    // Null means that the form had no code field, so this is the first visit and a code is sent.
    // An empty field counts as an attempt and goes to redeem.
    const code = form.get('email_code');
    let problem = '';
    try {
      if (code === null) sendEmail(email, `Your verification code is ${emailCodes.issue(email)}`);
      else {
        emailCodes.redeem(email, code.trim());
        return true;
      }
    } catch (error) {
      // A PoolError is meant for the user and appears above the form, which is shown again. Other
      // errors are passed up.
      if (!(error instanceof PoolError)) throw error;
      problem = `<p role="alert">${escapeHtml(error.message)}</p>`;
    }
    // The email travels along too, so the next POST reaches takeAccount with the same account. The
    // names are not needed, since the account exists already.
    const carried = [...CARRIED_FIELDS, 'email'].map((name): [string, string] => [
      name,
      form.get(name) ?? '',
    ]);
    sendHtmlPage(
      response,
      'Is this your account?',
      `<p>It has a password. Type the code of the e-mail that is printed in the terminal.</p>
      ${problem}
      <form method="post">
        ${hiddenFields(carried)}
        <label>Code<input name="email_code" inputmode="numeric" required autofocus /></label>
        <button name="choice" value="continue">Continue</button>
        <button name="choice" value="cancel" class="quiet" formnovalidate>Cancel</button>
      </form>`,
    );
    // Tells the caller that the response has been sent and that it must not answer again.
    return false;
  }

  // Runs once for the account form and again for each code that is entered. The steps are in
  // order: check the request, handle cancelling, prove the email, link Google, and only then grant
  // a code.
  async function takeAccount(exchange: Exchange) {
    const { request, response } = exchange;
    const form = await readForm(request);
    // The hidden fields come back from the browser, where they can be changed, so they are checked
    // again.
    const problem = requestProblem(form, clientId);
    if (problem) {
      return sendHtmlPage(response, 'Sign-in is not possible', `<p role="alert">${problem}</p>`, 400);
    }
    const redirectUri = form.get('redirect_uri')!;
    // Every answer to the application carries its state back unchanged, which lets it match the
    // answer to its own request.
    const answer = (values: Record<string, string>) => {
      const query = new URLSearchParams({ ...values, state: form.get('state') ?? '' });
      redirect(response, `${redirectUri}?${query}`);
    };
    // Lower case and trimmed, so that different spellings of one address lead to the same account.
    const email = (form.get('email') ?? '').trim().toLowerCase();
    // An empty address is treated like cancelling, as the browser's own check of the required
    // field can be bypassed.
    if (form.get('choice') === 'cancel' || !email) {
      return answer({ error: 'access_denied', error_description: 'Google sign-in was cancelled.' });
    }

    const known = users.find(email);
    // An account without a password skips this step. Otherwise the function ends here until a
    // correct code arrives, and so nothing is linked before that.
    if (known?.sealed_password && !hasProvenEmail(exchange, form, known.email)) return;
    if (known && !known.is_google_linked) {
      // The pool links Google to the account, but this first response is an error. The application then repeats its
      // request.
      users.linkGoogle(known.user_id);
      // Must run before answer, because it sets a cookie header and the redirect sends the
      // headers.
      rememberLinked(exchange, known);
      return answer({
        error: 'invalid_request',
        error_description: `Already found an entry for username google_${known.user_id}`,
      });
    }
    // A new account is created as confirmed and already linked, so it gets its code at once and
    // never meets the linking error above.
    const user =
      known ??
      users.add({
        email,
        given_name: form.get('given_name') ?? '',
        family_name: form.get('family_name') ?? '',
        is_confirmed: 1,
        is_google_linked: 1,
      });
    // The challenge is present here, because requestProblem has refused requests without one.
    answer({ code: grantCode({ user, redirectUri, codeChallenge: form.get('code_challenge')! }) });
  }

  // Serves two grants: a refresh token leads to its user directly, and any other grant type is
  // treated as a code to redeem. Both end in newly signed tokens.
  async function issueTokens({ request, response }: Exchange) {
    const form = await readForm(request);
    if (form.get('client_id') !== clientId) return sendJson(response, 400, { error: 'invalid_client' });

    const isRefresh = form.get('grant_type') === 'refresh_token';
    const user = isRefresh ? users.findByRefreshToken(form.get('refresh_token') ?? '') : redeemCode(form);
    // Unknown, expired and used codes get the same answer as a wrong verifier.
    if (!user) return sendJson(response, 400, { error: 'invalid_grant' });

    const { idToken, accessToken } = await tokens.sign(user);
    // A refresh token is issued only in exchange for a code. A refresh answer has none, so the
    // application must keep the one it has.
    sendJson(response, 200, {
      id_token: idToken,
      access_token: accessToken,
      expires_in: tokens.lifeInSeconds,
      token_type: 'Bearer',
      ...(!isRefresh && { refresh_token: users.issueRefreshToken(user.user_id) }),
    });
  }

  function signOut({ response, url }: Exchange) {
    const next = url.searchParams.get('logout_uri');
    // An address that is absent or not allowed leads to a plain page instead of a redirect.
    if (isAllowedSignOutPage(next)) return redirect(response, next);
    sendHtmlPage(response, 'Signed out', '<p>You can close this page.</p>');
  }

  return {
    'GET /oauth2/authorize': showAccountForm,
    'POST /oauth2/authorize': takeAccount,
    'POST /oauth2/token': issueTokens,
    'GET /logout': signOut,
  };
}

/**
 * Returns the first problem as HTML, or null if the request may proceed. Callers insert the text
 * unescaped, so the address is escaped here.
 */
function requestProblem(parameters: URLSearchParams, clientId: string): string | null {
  if (parameters.get('client_id') !== clientId) return 'The application is not known here.';
  if (!isAllowedCallback(parameters.get('redirect_uri'))) {
    return `The callback address ${escapeHtml(parameters.get('redirect_uri') ?? '')} is not allowed.`;
  }
  return parameters.get('code_challenge') ? null : 'The request lacks its code challenge.';
}

/**
 * Computes the S256 form of PKCE: the 32 bytes of the hash become 43 characters without padding. A
 * challenge sent as plain text therefore does not match.
 */
function pkceChallenge(verifier: string | null): string {
  return createHash('sha256')
    .update(verifier ?? '')
    .digest('base64url');
}
