/*
 * Serves the page on which a signed-in user sees their company's devices and adds new ones.
 * `signedInPage` handles the sign-in and passes on a visit, and the presence of a form decides
 * between showing the list and adding a device. Each outcome ends in `showDevices`, with a notice
 * for an error or for the new key.
 */
import type { Cloud } from '../cloudService';
import { alertHtml, escapeHtml, sendHtmlPage } from '../server/htmlPage';
import type { Route } from '../server/http';
import { signedInPage, type Visit } from '../user-pool/signedInPage';
import { DEVICE_TYPES } from './cloudDevices';

const TITLE = 'Cloud devices';
/**
 * Limits the inputs in the browser, and again in `addDevice`, since a request can be sent without
 * the form.
 */
const MAX_TEXT_LENGTH = 80;

const deviceForm = (sessionField: string) => `
  <form method="post">
    ${sessionField}
    <label>Name<input name="name" required maxlength="${MAX_TEXT_LENGTH}" /></label>
    <label>Model<select name="model">
      ${[...DEVICE_TYPES].map(([model, type]) => `<option value="${model}">${model} (${type})</option>`).join('')}
    </select></label>
    <label>Serial number<input name="serial" required maxlength="${MAX_TEXT_LENGTH}" /></label>
    <button>Add the device</button>
  </form>`;

export function createDevicesPage(cloud: Cloud): Record<string, Route> {
  // `notice` goes into the page as HTML, so callers must escape any user text in it.
  function showDevices({ response, company, sessionField }: Visit, notice = '', status = 200) {
    const rows = cloud.devices
      .ofCompany(company)
      .map(({ device_name, device_model, device_serial_number }) =>
        escapeHtml(`${device_name}: ${device_model}, ${device_serial_number}`),
      );
    // Without devices, the joined string is empty and the sentence takes its place.
    const list = `<p>${rows.join('<br />') || 'Your company has no devices yet.'}</p>`;
    sendHtmlPage(response, TITLE, notice + list + deviceForm(sessionField), status);
  }

  function addDevice(visit: Visit, form: URLSearchParams) {
    // A missing field counts as empty. Blanks are trimmed before the cut, so a name of only blanks
    // is refused below, and a longer text is shortened to 80 characters without an error.
    const text = (name: string) => (form.get(name) ?? '').trim().slice(0, MAX_TEXT_LENGTH);
    const [device_name, device_model, device_serial_number] = [text('name'), text('model'), text('serial')];
    // The model must be a key of `DEVICE_TYPES`, because a request may contain a value that the
    // select doesn't offer.
    if (!device_name || !device_serial_number || !DEVICE_TYPES.has(device_model)) {
      return showDevices(visit, alertHtml('A device needs a name, a model and a serial number.'), 400);
    }
    const added = cloud.devices.add({
      company: visit.company,
      device_name,
      device_model,
      device_serial_number,
    });
    if (!added) return showDevices(visit, alertHtml('This serial number is already in use.'), 400);
    // The name is escaped as user text, while the key consists of hexadecimal digits. This
    // response is the only place where the key appears, as the database has just its hash.
    const notice = `<label>Key of ${escapeHtml(device_name)}. Copy it now: it is shown only this once.
      <input id="key" readonly value="${added.key}" /></label>`;
    showDevices(visit, notice);
  }

  return signedInPage(cloud, '/account/devices', TITLE, (visit) =>
    visit.form ? addDevice(visit, visit.form) : showDevices(visit),
  );
}
