import { expect, it } from 'vitest';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import { hasLiveEventRisk } from './liveEventRisk';

const running = [{ process_passings: false }, { process_passings: true }];
const off = { participants: false, results: false, progress: false };

it.each([
  ['no event', null, running, false],
  ['a draft', { status: 'DRAFT' }, running, false],
  ['a published event with a running race', { status: 'PUBLISHED' }, running, true],
  ['a published event at rest', { status: 'PUBLISHED' }, [{ process_passings: null }], false],
  ['automatic publication', { status: 'PUBLISHED', publication_auto_update: { enabled: true } }, [], true],
  [
    'automatic publication of nothing',
    { status: 'PUBLISHED', publication_auto_update: { enabled: true, ...off } },
    [],
    false,
  ],
])('%s', (_case, event, races, risk) => {
  expect(hasLiveEventRisk(event as EventConfig | null, races)).toBe(risk);
});
