import { escapeHtml, hiddenFields, sendHtmlPage } from '../server/htmlPage';
import { readForm, type Route } from '../server/http';
import { PoolError } from './PoolError';
import type { UserPool } from './userPool';

const EMAIL_FORM = `
  <p>Type the email of your account. A code to choose a new password is sent to it.</p>
  <form method="post">
    <label>Email<input name="email" type="email" required autofocus /></label>
    <button>Send the code</button>
  </form>`;

function passwordForm(email: string): string {
  return `
  <p>Enter the code sent to ${escapeHtml(email)} and your new password.</p>
  <form method="post">
    ${hiddenFields([['email', email]])}
    <label>Verification code<input name="code" required autofocus autocomplete="one-time-code" /></label>
    <label>New password<input name="password" type="password" required minlength="8" autocomplete="new-password" /></label>
    <button>Save the password</button>
  </form>`;
}

export function createForgotPasswordPage(pool: UserPool): Record<string, Route> {
  const title = 'Choose a new password';
  return {
    'GET /forgot': ({ response }) => sendHtmlPage(response, title, EMAIL_FORM),

    async 'POST /forgot'({ request, response }) {
      const form = await readForm(request);
      const email = form.get('email') ?? '';
      const hasCode = form.has('code');
      try {
        if (!hasCode) {
          await pool.ForgotPassword!({ Username: email });
          return sendHtmlPage(response, title, passwordForm(email));
        }
        await pool.ConfirmForgotPassword!({
          Username: email,
          ConfirmationCode: form.get('code')!.trim(),
          Password: form.get('password'),
        });
        sendHtmlPage(
          response,
          'Your new password is saved',
          '<p>Go back to the application and sign in.</p>',
        );
      } catch (error) {
        if (!(error instanceof PoolError)) throw error;
        const alert = `<p role="alert">${escapeHtml(error.message)}</p>`;
        sendHtmlPage(response, title, alert + (hasCode ? passwordForm(email) : EMAIL_FORM), 400);
      }
    },
  };
}
