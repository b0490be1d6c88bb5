import { randomBytes } from 'node:crypto';
import type { ServerResponse } from 'node:http';
import type { Cloud } from '../cloudService';
import { alertHtml, hiddenFields, sendHtmlPage } from '../server/htmlPage';
import { readForm, type Route } from '../server/http';
import { EmailCodes } from './emailCodes';
import { PoolError } from './PoolError';

const SESSION_LIFETIME_MS = 60 * 60 * 1000;

const EMAIL_FORM = `
  <p>Type the email of your account. A code is sent to it.</p>
  <form method="post">
    <label>Email<input name="email" type="email" required autofocus /></label>
    <button>Send the code</button>
  </form>`;

const codeForm = (email: string) => `
  <p>Type the code of the e-mail that is printed in the terminal.</p>
  <form method="post">
    ${hiddenFields([['email', email]])}
    <label>Code<input name="code" inputmode="numeric" required autofocus /></label>
    <button>Continue</button>
  </form>`;

export interface Visit {
  response: ServerResponse;
  email: string;
  company: string;
  /** Every form of the page must include this field. */
  sessionField: string;
  form: URLSearchParams | null;
}

/** The page opens with a code from the account's email. */
export function signedInPage(
  { accounts, sendEmail }: Cloud,
  path: string,
  title: string,
  show: (visit: Visit) => void,
): Record<string, Route> {
  const emailCodes = new EmailCodes();
  const sessions = new Map<string, Pick<Visit, 'email' | 'company'>>();

  function visit(response: ServerResponse, session: string, form: URLSearchParams | null) {
    const account = sessions.get(session);
    if (!account) return sendHtmlPage(response, title, alertHtml('Please sign in again.') + EMAIL_FORM, 403);
    show({ response, ...account, sessionField: hiddenFields([['session', session]]), form });
  }

  function signIn(response: ServerResponse, form: URLSearchParams) {
    const email = (form.get('email') ?? '').trim().toLowerCase();
    const code = form.get('code');
    const company = accounts.companyOfEmail(email);
    if (!company)
      return sendHtmlPage(response, title, alertHtml('No account has this email.') + EMAIL_FORM, 400);
    try {
      if (code === null) {
        sendEmail(email, `Your verification code is ${emailCodes.issue(email)}`);
        return sendHtmlPage(response, title, codeForm(email));
      }
      emailCodes.redeem(email, code.trim());
    } catch (error) {
      if (!(error instanceof PoolError)) throw error;
      return sendHtmlPage(response, title, alertHtml(error.message) + codeForm(email), 400);
    }
    const session = randomBytes(24).toString('hex');
    sessions.set(session, { email, company });
    setTimeout(() => sessions.delete(session), SESSION_LIFETIME_MS).unref();
    visit(response, session, null);
  }

  return {
    [`GET ${path}`]: ({ response }) => sendHtmlPage(response, title, EMAIL_FORM),
    async [`POST ${path}`]({ request, response }) {
      const form = await readForm(request);
      const session = form.get('session');
      return session === null ? signIn(response, form) : visit(response, session, form);
    },
  };
}
