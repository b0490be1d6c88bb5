/*
 * Passes settings through a page's address or HTML and reads them back, then checks the cloud
 * address that `readSettings` derives.
 */
import { expect, it } from 'vitest';
import { addressWithSettings, readPageSettings, htmlWithSettings } from './pageSettings';
import { readSettings } from './settings';

const FILE = 'file:///tvk/index.html';
const HTML = '<html><head></head><body></body></html>';
/**
 * Unencoded, the help URL's characters would break the query, the attribute or the `$&` handling
 * of `replace`.
 */
const overrides = { TVK_PAGE_BACKEND_PORT: '6001', TVK_PAGE_HELP_URL: 'https://example.org/?a="<b>&c=$&' };
/**
 * Neither extra entry may reach the page: one is empty, the other lacks the `TVK_PAGE_` prefix.
 */
const env = { ...overrides, TVK_PAGE_CLOUD_URL: '', TVK_CLOUD_DIR: '/private' };

function handedTo(address: string, html = HTML) {
  const { head } = new DOMParser().parseFromString(html, 'text/html');
  // A `URL` suffices, because the reader uses just `protocol` and `search`.
  return readPageSettings({ location: new URL(address) as unknown as Location, head });
}

it('passes only overridden settings from the environment to the page', () => {
  expect(handedTo(addressWithSettings(FILE, env))).toEqual(overrides);
  expect(handedTo('http://laptop:3721/', htmlWithSettings(HTML, env))).toEqual(overrides);
  expect(addressWithSettings(FILE, { HOME: '/home/ada' })).toBe(FILE);
});

it('ignores settings in the URL of a served page', () => {
  expect(handedTo('http://laptop:3721/?TVK_PAGE_CLOUD_URL=https://stranger.example')).toEqual({});
});

it.each([
  [{}, 'http://localhost:5002', true],
  [{ TVK_PAGE_STAND_IN_PORT: '6002' }, 'http://localhost:6002', true],
  [{ TVK_PAGE_CLOUD_URL: 'https://cloud.example' }, 'https://cloud.example', false],
])('detects whether the cloud is the stand-in on this computer (%j)', (source, cloudUrl, usesStandIn) => {
  // Port 6002 changes both URLs that are compared, so the flag stays true.
  expect(readSettings(source)).toMatchObject({ cloudUrl, usesStandIn });
});
