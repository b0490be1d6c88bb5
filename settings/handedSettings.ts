import type { SettingsSource } from './settings';

// How a page that is built already learns the settings that the environment of its program overrides.

const PREFIX = 'TVK_PAGE_';
const META_NAME = 'tvk-settings';

function overridesOf(env: SettingsSource): string {
  const overrides = Object.entries(env).filter(([name, value]) => name.startsWith(PREFIX) && value);
  return new URLSearchParams(overrides.map(([name, value]) => [name, String(value)])).toString();
}

/** The address of the page's file. Without overrides it stays plain. */
export function addressWithSettings(fileUrl: string, env: SettingsSource): string {
  const overrides = overridesOf(env);
  return overrides ? `${fileUrl}?${overrides}` : fileUrl;
}

/** The `index.html` that a server sends. Such a page outlives the launch of the application that served it. */
export function htmlWithSettings(html: string, env: SettingsSource): string {
  const content = overridesOf({ ...env, TVK_PAGE_LAUNCH: undefined }).replaceAll('&', '&amp;');
  return content ? html.replace('<head>', `<head><meta name="${META_NAME}" content="${content}" />`) : html;
}

/** What this page was handed. Only a file trusts its query: anybody can send a link to a served page. */
export function handedSettings({ location, head }: Pick<Document, 'location' | 'head'>): SettingsSource {
  const overrides =
    location.protocol === 'file:'
      ? location.search
      : head.querySelector(`meta[name="${META_NAME}"]`)?.getAttribute('content');
  return Object.fromEntries(new URLSearchParams(overrides ?? ''));
}
