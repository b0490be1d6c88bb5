/*
 * Tests `useGroups` against a fake backend, and the counting for the chart without one. `openGrid`
 * renders the hook with two stored groups and returns helpers that change the top row and wait
 * until nothing is busy. The tests then compare the visible rows with the names of the mutations
 * that were sent.
 */
import { act, screen, waitFor } from '@testing-library/react';
import i18next from 'i18next';
import { beforeEach, expect, it } from 'vitest';
import { openGroups } from '../../tabs/openTabs';
import { uiOperations } from '../../tabs/uiState';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { darkTheme } from '../../ui/theme/darkTheme';
import { BLANK_GROUP, buildGroupAssignationItems, type GroupRow } from './groupsModel';
import { useGroups } from './useGroups';

beforeEach(() => {
  // Clears the rows and edits that an earlier test may have left in the tab state.
  uiOperations.clearUi();
  openGroups(i18next.t);
});

async function openGrid(answer: string) {
  // All three mutations give the same answer, so one argument decides whether the backend accepts
  // or refuses everything.
  const changes = { newGroup: () => answer, saveGroup: () => answer, deleteGroups: () => answer };
  const backend = new FakeBackend({ getGroupsList: () => [{ label: 'A' }, { label: 'B' }], ...changes });
  const { result } = renderHookInPage(() => useGroups('E', 'groups').editing, { backend });
  await waitFor(() => expect(result.current.rows).toHaveLength(2));
  async function settled(action: () => void) {
    act(action);
    await waitFor(() => expect(result.current.isBusy).toBe(false));
  }
  return {
    grid: result,
    settled,
    // The row is looked up at the time of the call. After `addBlank`, this is the new row, because
    // it is placed on top.
    edit: (changed: Partial<GroupRow>) =>
      settled(() => result.current.commit(result.current.rows[0]!, changed)),
    labels: () => result.current.rows.map(({ label }) => label),
    // The names of the queries start with "Get", so only the mutations remain.
    sent: () => backend.requests.filter((name) => !name.startsWith('Get')),
  };
}

it('does not save a new group until it has a unique label', async () => {
  const { grid, settled, edit, labels, sent } = await openGrid('SUCCESS');
  await settled(() => grid.current.addBlank(BLANK_GROUP));
  await edit({ time_difference: 30 });
  // Without its space and in upper case, this label equals the stored "B", so it is refused and
  // the row keeps its null label.
  await edit({ label: 'b ' });
  expect([labels(), sent()]).toEqual([[null, 'A', 'B'], []]);
  await edit({ label: 'C' });
  // The group now exists in the backend, so this edit is sent as a save and not as a second
  // creation.
  await edit({ time_difference: 60 });
  expect(sent()).toEqual(['NewGroup', 'SaveGroup']);
});

it('restores the stored values if the backend refuses an edit', async () => {
  const { grid, settled, edit, labels, sent } = await openGrid('NotToday');
  // The second edit follows without waiting for the first. After both refusals the value must be
  // the stored null, not the refused 30.
  act(() => grid.current.commit(grid.current.rows[0]!, { time_difference: 30 }));
  await edit({ time_difference: 40 });
  await screen.findByText('NotToday');
  expect(grid.current.rows[0]?.time_difference).toBeNull();

  // Rows are removed by their stable id, which is "label_" followed by the label.
  await settled(() => grid.current.remove(['label_A']));
  await waitFor(() => expect(labels()).toEqual(['A', 'B']));

  await settled(() => grid.current.addBlank(BLANK_GROUP));
  await edit({ label: 'C' });
  // The creation was refused, so the row is still new and keeps what was typed. This edit tries to
  // create it again, which explains the two "NewGroup" entries at the end.
  await edit({ time_difference: 60 });
  expect(grid.current.rows[0]?.time_difference).toBe(60);
  expect(sent()).toEqual(['SaveGroup', 'SaveGroup', 'DeleteGroups', 'NewGroup', 'NewGroup']);
});

it('rejects a time difference that is not a whole number', async () => {
  const { grid, edit } = await openGrid('SUCCESS');
  const timeDifference = () => grid.current.rows[0]?.time_difference;
  // Sets a known old value that each refused text below must leave alone.
  await edit({ time_difference: -300 });
  for (const typed of ['-5:00', '-300 s', '12,5', '-2.5']) {
    await edit({ time_difference: typed as never });
    await screen.findByText(`"${typed}" is not a whole number. The old value is kept.`);
    expect(timeDifference()).toBe(-300);
  }
  await edit({ time_difference: ' -240 ' as never });
  expect(timeDifference()).toBe(-240);

  // An empty text counts as 0. The new value is visible at once, while the save is still running.
  act(() => grid.current.commit(grid.current.rows[0]!, { time_difference: '' as never }));
  expect([timeDifference(), grid.current.isBusy]).toEqual([0, true]);
  await act(async () => expect(await grid.current.settled()).toBe(true));
  expect(grid.current.isBusy).toBe(false);
});

it('ignores case and spaces in group names when it counts members', () => {
  // "Wave" gets 2 + 1 = 3 and the unassigned get 5 + 1 = 6. The counts add up to 13 against a
  // total of 10, so the percentages below add up to 130.
  const counts = { ' wave ': 2, WAVE: 1, Guests: 4, __NO_GROUP__: 5, '': 1 };
  const summary = Object.entries(counts).map(([value, count]) => ({ value, count }));
  const groups = [{ label: 'Wave' }, { label: 'Empty' }];
  const items = buildGroupAssignationItems({
    groups,
    summary,
    total: 10,
    notAssignedLabel: 'None',
    theme: darkTheme,
  });
  // "Guests" appears without being in the group list, "Empty" is dropped, and "None" comes last
  // although it is the largest.
  expect(items.map(({ label, percentage }) => `${label} ${percentage}`)).toEqual([
    'Guests 40',
    'Wave 30',
    'None 60',
  ]);
});
