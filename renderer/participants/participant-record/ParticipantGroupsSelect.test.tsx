/*
 * Checks the two fields of the groups editor under real typing: text left with Tab becomes a new
 * group, and half-typed text in the primary field survives a rerender.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { renderInPage } from '../../testing/renderInPage';
import { groupEntryKey } from '../form/groupEntries';
import { emptyParticipantForm, type ParticipantForm } from './participantForm';
import { ParticipantGroupsSelect } from './ParticipantGroupsSelect';

// "Wave 10" starts with "Wave 1", so a field that took the first match on Tab would add the wrong
// group. The extra brackets make each row pass one array as groups.
it.each([[[]], [['Wave 10']]])('adds the typed group "Wave 1" to the groups %j', async (groups) => {
  const change = vi.fn<(changes: Partial<ParticipantForm>) => void>();
  const form = { ...emptyParticipantForm, groups };
  const state = { form, change, problems: {}, customFields: [] };
  renderInPage(<ParticipantGroupsSelect state={state} options={[{ label: 'Wave 10' }]} />);
  await userEvent.type(screen.getByLabelText('Groups'), 'Wave 1{Tab}');
  expect(change.mock.lastCall![0].groups!.map(groupEntryKey)).toEqual([...groups, 'Wave 1']);
});

it('keeps the text typed into the primary group while new data arrives', async () => {
  // Each call builds new but equal objects, as freshly loaded data would.
  const select = () => {
    const group = { code: 'Wave 1', label: 'Wave 1' };
    const state = {
      form: { ...emptyParticipantForm, groups: [group], group },
      change: vi.fn(),
      problems: {},
      customFields: [],
    };
    return <ParticipantGroupsSelect state={state} options={[]} />;
  };
  const { rerender } = renderInPage(select());
  const field = screen.getByLabelText<HTMLInputElement>('Primary timing group');
  await userEvent.type(field, '0');
  rerender(select());
  expect(field.value).toBe('0');
});
