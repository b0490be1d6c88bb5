import { expect, it } from 'vitest';
import { getPassingColumnVariant, passingEventsOfChange } from './passingsGridModel';

it('chooses the lap columns by the timing formats of the races', () => {
  const kinds = [[], ['CLASSICAL'], ['TIME_TRIAL', null], ['TIME_TRIAL', 'CLASSICAL']];
  expect(kinds.map(getPassingColumnVariant)).toEqual(['classic', 'classic', 'tt', 'mixed']);
});

it('notifies other views once for each changed race', () => {
  const affected = ['A ana', 'B ben', 'A ana', 'A cy'].map((text) => ({
    race_token: text[0],
    participant_token: text.slice(2),
  }));
  expect(passingEventsOfChange({ tokens: [], affected, status: null }, 'C')).toEqual([
    { source: 'manual-delete', race_token: 'A', checkpoint_token: 'C', participant_tokens: ['ana', 'cy'] },
    { source: 'manual-delete', race_token: 'B', checkpoint_token: 'C', participant_tokens: ['ben'] },
  ]);
  expect(passingEventsOfChange({ tokens: [], affected, status: 'RE_PROCESSED' }, null)).toEqual([]);
});
