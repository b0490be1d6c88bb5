/*
 * Checks which hosts count as public and which API key each environment gets, using settings built
 * from made-up values.
 */
import { expect, test } from 'vitest';
import { readSettings } from '../../../settings/settings';
import { isPublicScreenHost, publicScreensKey } from './screensLink';

const STAGE = 'https://stage.example/graphql';
const settingsWith = (graphqlUrl: string, ownKey = '') =>
  readSettings({
    TVK_PAGE_PUBLIC_SCREENS_DOMAIN: 'races.example',
    TVK_PAGE_STAGE_SCREENS_HOST: 'stage.example',
    TVK_PAGE_STAGE_GRAPHQL_ENDPOINT: STAGE,
    TVK_PAGE_CLOUD_GRAPHQL_URL: graphqlUrl,
    TVK_PAGE_CLOUD_API_KEY: 'general',
    TVK_PAGE_SCREENS_PUBLIC_API_KEY: ownKey,
  });

// Case is ignored and subdomains count, but the match must start at a dot: `myraces.example`
// merely ends with the same letters.
test.each([
  ['races.example', true],
  ['Live.RACES.example', true],
  ['stage.example', true],
  ['races.example.org', false],
  ['myraces.example', false],
  ['192.168.1.4', false],
  ['', false],
])('treats a host as public only if the settings name its domain: "%s" (%s)', (host, isPublic) => {
  expect(isPublicScreenHost(host, settingsWith(STAGE).publicScreens)).toBe(isPublic);
});

// Empty settings are risky for suffix checks: a dot plus an empty domain is just a dot, which
// `laptop.` ends with.
test.each(['', 'laptop.'])('does not treat the host "%s" as public if the settings are empty', (host) => {
  expect(isPublicScreenHost(host, { ...settingsWith(STAGE).publicScreens, domain: '', stageHost: '' })).toBe(
    false,
  );
});

test('refuses settings that mix the stage and production environments', () => {
  const real = 'https://races.example/graphql';
  expect(() => publicScreensKey('stage.example', settingsWith(real))).toThrow(
    'SCREENS_STAGE_ENDPOINT_MISMATCH',
  );
  expect(() => publicScreensKey('races.example', settingsWith(STAGE))).toThrow(
    'SCREENS_ENVIRONMENT_MISMATCH',
  );
  // Stage gets an empty key even though a general one is set. In production, the screens' own key
  // takes precedence over the general key.
  expect(publicScreensKey('stage.example', settingsWith(STAGE))).toBe('');
  expect(publicScreensKey('races.example', settingsWith(real))).toBe('general');
  expect(publicScreensKey('races.example', settingsWith(real, 'own'))).toBe('own');
});
