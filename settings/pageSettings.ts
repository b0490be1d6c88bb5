import type { SettingsSource } from './settings';

// Passes settings from the environment of a program to a page that is already built.

const PREFIX = 'TVK_PAGE_';
const META_NAME = 'tvk-settings';

function overridesOf(env: SettingsSource): string {
  const overrides = Object.entries(env).filter(([name, value]) => name.startsWith(PREFIX) && value);
  return new URLSearchParams(overrides.map(([name, value]) => [name, String(value)])).toString();
}

/** If no setting is overridden, the URL stays unchanged. */
export function addressWithSettings(fileUrl: string, env: SettingsSource): string {
  const overrides = overridesOf(env);
  return overrides ? `${fileUrl}?${overrides}` : fileUrl;
}

/** The launch id is omitted, because a served page can stay open after the application has restarted. */
export function htmlWithSettings(html: string, env: SettingsSource): string {
  const content = overridesOf({ ...env, TVK_PAGE_LAUNCH: undefined }).replaceAll('&', '&amp;');
  return content ? html.replace('<head>', `<head><meta name="${META_NAME}" content="${content}" />`) : html;
}

/**
 * Settings in the URL are only used if the page was loaded from a file, because anybody can send a link to a served
 * page.
 */
export function readPageSettings({ location, head }: Pick<Document, 'location' | 'head'>): SettingsSource {
  const overrides =
    location.protocol === 'file:'
      ? location.search
      : head.querySelector(`meta[name="${META_NAME}"]`)?.getAttribute('content');
  return Object.fromEntries(new URLSearchParams(overrides ?? ''));
}
