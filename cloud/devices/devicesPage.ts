import { randomBytes } from 'node:crypto';
import type { ServerResponse } from 'node:http';
import type { Cloud } from '../cloudService';
import { escapeHtml, hiddenFields, sendHtmlPage } from '../server/htmlPage';
import { readForm, type Route } from '../server/http';
import { EmailCodes } from '../user-pool/emailCodes';
import { PoolError } from '../user-pool/PoolError';
import { DEVICE_TYPES } from './cloudDevices';

const TITLE = 'Cloud devices';
const SESSION_LIFE_MS = 60 * 60 * 1000;
const LONGEST_TEXT = 80;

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

const deviceForm = (session: string) => `
  <form method="post">
    ${hiddenFields([['session', session]])}
    <label>Name<input name="name" required maxlength="${LONGEST_TEXT}" /></label>
    <label>Model<select name="model">
      ${[...DEVICE_TYPES].map(([model, type]) => `<option value="${model}">${model} (${type})</option>`).join('')}
    </select></label>
    <label>Serial number<input name="serial" required maxlength="${LONGEST_TEXT}" /></label>
    <button>Add the device</button>
  </form>`;

const alert = (text: string) => `<p role="alert">${escapeHtml(text)}</p>`;

/** The page on which a company adds its devices. It is opened with a code from the e-mail of an account. */
export function createDevicesPage({ accounts, devices, sendEmail }: Cloud): Record<string, Route> {
  const emailCodes = new EmailCodes();
  const companyOfSession = new Map<string, string>();

  function showDevices(response: ServerResponse, session: string, notice = '', status = 200) {
    const rows = devices
      .ofCompany(companyOfSession.get(session)!)
      .map(({ device_name, device_model, device_serial_number }) =>
        escapeHtml(`${device_name}: ${device_model}, ${device_serial_number}`),
      );
    const list = `<p>${rows.join('<br />') || 'Your company has no devices yet.'}</p>`;
    sendHtmlPage(response, TITLE, notice + list + deviceForm(session), status);
  }

  function signIn(response: ServerResponse, form: URLSearchParams) {
    const email = (form.get('email') ?? '').trim().toLowerCase();
    const code = form.get('code');
    const company = accounts.companyOfEmail(email);
    if (!company) return sendHtmlPage(response, TITLE, alert('No account has this email.') + EMAIL_FORM, 400);
    try {
      if (code === null) {
        sendEmail(email, `Your verification code is ${emailCodes.issue(email)}`);
        return sendHtmlPage(response, TITLE, codeForm(email));
      }
      emailCodes.redeem(email, code.trim());
    } catch (error) {
      if (!(error instanceof PoolError)) throw error;
      return sendHtmlPage(response, TITLE, alert(error.message) + codeForm(email), 400);
    }
    const session = randomBytes(24).toString('hex');
    companyOfSession.set(session, company);
    setTimeout(() => companyOfSession.delete(session), SESSION_LIFE_MS).unref();
    showDevices(response, session);
  }

  function addDevice(response: ServerResponse, form: URLSearchParams, session: string) {
    const company = companyOfSession.get(session);
    if (!company) return sendHtmlPage(response, TITLE, alert('Please sign in again.') + EMAIL_FORM, 403);
    const text = (name: string) => (form.get(name) ?? '').trim().slice(0, LONGEST_TEXT);
    const [device_name, device_model, device_serial_number] = [text('name'), text('model'), text('serial')];
    if (!device_name || !device_serial_number || !DEVICE_TYPES.has(device_model)) {
      return showDevices(
        response,
        session,
        alert('A device needs a name, a model and a serial number.'),
        400,
      );
    }
    const added = devices.add({ company, device_name, device_model, device_serial_number });
    if (!added) return showDevices(response, session, alert('This serial number is already in use.'), 400);
    const notice = `<label>Key of ${escapeHtml(device_name)}. Copy it now: it is shown only this once.
      <input id="key" readonly value="${added.key}" /></label>`;
    showDevices(response, session, notice);
  }

  return {
    'GET /account/devices': ({ response }) => sendHtmlPage(response, TITLE, EMAIL_FORM),
    async 'POST /account/devices'({ request, response }) {
      const form = await readForm(request);
      const session = form.get('session');
      return session === null ? signIn(response, form) : addDevice(response, form, session);
    },
  };
}
