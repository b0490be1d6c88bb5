/*
 * Checks which release is offered as an update, which notes belong to the installed version, and
 * when a downloaded list is refused. The release entries are built with the same installerOf
 * function that the selection uses, so an unchanged entry always has a matching installer, and a
 * case spoils just the property it is about.
 */
import { expect, it } from 'vitest';
import {
  fetchReleaseList,
  installerOf,
  MAX_RELEASE_LIST_BYTES,
  selectInstalledRelease,
  selectNewestRelease,
} from './releases';

const channel = { releasesUrl: 'https://example.com/tvk', apiUrl: 'https://example.com/releases' };

/**
 * The second argument overrides fields of the release, the third those of its single installer
 * file.
 */
function release(tag_name: string, changes = {}, assetChanges = {}) {
  const { assetName, downloadUrl } = installerOf(tag_name, 'win32-x64', channel)!;
  const asset = {
    name: assetName,
    state: 'uploaded',
    size: 1,
    browser_download_url: downloadUrl,
    ...assetChanges,
  };
  return {
    tag_name,
    draft: false,
    prerelease: false,
    body: `Notes of ${tag_name}`,
    assets: [asset],
    ...changes,
  };
}

// The rows hold the list, the current version and the expected offer. In the row with v3.0.0, the
// empty installer file rules that release out, and the search falls back to 2.0.0.
it.each([
  [
    'the highest version, whatever the order of the list',
    [release('v1.10.0'), release('v1.9.0'), null],
    '1.1.8',
    '1.10.0',
  ],
  ['the final release to users of its release candidate', [release('v1.2.0')], '1.2.0-rc.3', '1.2.0'],
  ['no release of the same or an older version', [release('1.1.8'), release('v1.1.7')], '1.1.8', undefined],
  ['no draft', [release('v2.0.0', { draft: true })], '1.1.8', undefined],
  ['no prerelease', [release('v2.0.0', { prerelease: true }), release('v2.1.0-rc.1')], '1.1.8', undefined],
  [
    'an older release if the newest has no installer',
    [release('v3.0.0', {}, { size: 0 }), release('v2.0.0')],
    '1.1.8',
    '2.0.0',
  ],
  [
    'no release with an installer on another site',
    [release('v2.0.0', {}, { browser_download_url: 'https://evil.example/a.exe' })],
    '1.1.8',
    undefined,
  ],
  ['no release if the current version is unknown', [release('v2.0.0')], 'dev', undefined],
])('offers %s', (_, list, current, offered) => {
  expect(selectNewestRelease(list, current, 'win32-x64', channel)?.version).toBe(offered);
});

it('builds the release link itself instead of using the link in the response', () => {
  // The installed release has no files here and is still found, because only its notes and link
  // are needed.
  const list = [release('v1.1.9'), release('v1.1.8', { html_url: 'https://evil.example', assets: [] })];
  expect(selectInstalledRelease(list, '1.1.8', channel)).toEqual({
    version: '1.1.8',
    notes: 'Notes of v1.1.8',
    releaseUrl: 'https://example.com/tvk/releases/tag/v1.1.8',
  });
});

// The second body is valid JSON but not an array. The third is four bytes over the limit, because
// of its brackets and quotes.
it.each([
  [new Response('[]', { status: 403 }), 'HTTP 403'],
  [new Response('{"message":"no"}'), 'Invalid'],
  [new Response(`["${'x'.repeat(MAX_RELEASE_LIST_BYTES)}"]`), 'size limit'],
])('rejects an invalid release list (%#)', async (response, reason) => {
  await expect(fetchReleaseList(async () => response, channel)).rejects.toThrow(reason);
});
