import type { Cloud } from '../cloudService';
import { sendHtmlPage } from '../server/htmlPage';
import type { Route } from '../server/http';
import { signedInPage } from './signedInPage';

const TITLE = 'Language';
const LANGUAGES = { en: 'English', es: 'Español', pt: 'Português' };

export function createLanguagePage(cloud: Cloud): Record<string, Route> {
  return signedInPage(cloud, '/account/language', TITLE, (visit) => {
    const { response, email, sessionField, form } = visit;
    const chosen = form?.get('language') ?? '';
    const isKnown = Object.hasOwn(LANGUAGES, chosen);
    if (isKnown) cloud.accounts.setLanguage(email, chosen);
    const current = cloud.accounts.ofEmail(email)?.preferred_language;
    const options = Object.entries(LANGUAGES).map(
      ([key, name]) => `<option value="${key}"${key === current ? ' selected' : ''}>${name}</option>`,
    );
    const notice = isKnown ? '<p role="status">Saved. TVK has this language from its next start on.</p>' : '';
    const content = `${notice}<form method="post">${sessionField}
      <label>Language of TVK<select name="language">${options.join('')}</select></label>
      <button>Save</button></form>`;
    sendHtmlPage(response, TITLE, content);
  });
}
