/*
 * Checks the live event risk with a table of event states and race lists, covering both reasons
 * for a risk: running timing and automatic publication.
 */
import { expect, it } from 'vitest';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import { hasLiveEventRisk } from './liveEventRisk';

/**
 * One race with `true` is enough, whatever the others hold.
 */
const running = [{ process_passings: false }, { process_passings: true }];
/**
 * Participants and results count as included when absent, so a case that publishes nothing must
 * turn them off explicitly.
 */
const off = { participants: false, results: false, progress: false };

it.each([
  ['no event', null, running, false],
  ['a draft', { status: 'DRAFT' }, running, false],
  ['a published event with a running race', { status: 'PUBLISHED' }, running, true],
  ['a published event without a running race', { status: 'PUBLISHED' }, [{ process_passings: null }], false],
  [
    'an event that is published automatically',
    { status: 'PUBLISHED', publication_auto_update: { enabled: true } },
    [],
    true,
  ],
  [
    'an event whose automatic publication includes nothing',
    { status: 'PUBLISHED', publication_auto_update: { enabled: true, ...off } },
    [],
    false,
  ],
])('reports whether leaving would stop live timing or publication: %s', (_case, event, races, risk) => {
  expect(hasLiveEventRisk(event as EventConfig | null, races)).toBe(risk);
});
