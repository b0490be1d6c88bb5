import { describe, expect, it } from 'vitest';
import {
  publicEventUrl,
  readAutoPublication,
  switchAutoPublication,
  switchPublicationKind,
} from './publication';

it.each([
  ['', 'https://events.example', ''],
  ['city-run', '', ''],
  ['city-run', 'https://events.example//', 'https://events.example/event/city-run'],
  ['a b/c', 'https://events.example', 'https://events.example/event/a%20b%2Fc'],
])('publicEventUrl(%j, %j) returns %j', (slug, base, link) => {
  expect(publicEventUrl(slug, base)).toBe(link);
});

describe('automatic publication', () => {
  const usual = { participants: true, results: true, progress: false };

  it('publishes participants and results by default', () => {
    expect(readAutoPublication(null)).toEqual({ enabled: false, ...usual });
    expect(readAutoPublication({ enabled: true, results: null })).toEqual({ enabled: true, ...usual });
  });

  it('is turned off when the operator turns off the last kind of data', () => {
    const onlyResults = { enabled: true, participants: false, results: true, progress: false };
    const none = switchPublicationKind(onlyResults, 'results', false);
    expect(none).toEqual({ enabled: false, participants: false, results: false, progress: false });
    expect(switchAutoPublication(none, true)).toEqual({ enabled: true, ...usual });
    expect(switchAutoPublication(onlyResults, false)).toEqual({ ...onlyResults, enabled: false });
  });
});
