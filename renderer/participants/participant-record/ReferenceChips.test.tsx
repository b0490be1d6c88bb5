/*
 * Follows the component through three bibs: one with a chip, one without, and an empty one.
 */
import { screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { ReferenceChips } from './ReferenceChips';

// The component renders nothing unless the configuration reports a loaded reference table.
vi.mock('../../data/AppConfigurationProvider', () => ({
  useAppConfiguration: () => ({
    eventConfig: { chip_bib_reference_loaded: true, chip_bib_reference_count: 1 },
  }),
}));

it('shows the chips that belong to the typed bib', async () => {
  const backend = new FakeBackend({
    getChipBibReferencesByBib: ({ bib }) => (bib === '7' ? [{ id: 'a', chip_code: 'E7' }] : []),
  });
  const { rerender } = renderInPage(<ReferenceChips event_token="E" bib="7" />, { backend });
  await screen.findByText('E7');
  screen.getByText('1 linked');
  rerender(<ReferenceChips event_token="E" bib="8" />);
  await screen.findByText('No active reference rows are linked to this bib yet.');
  rerender(<ReferenceChips event_token="E" bib="" />);
  await screen.findByText(/Set a bib number/);
  // Bibs 7 and 8 cause one request each. The empty bib causes none, so the count stays at 2.
  expect(backend.count('GetChipBibReferencesByBib')).toBe(2);
});
