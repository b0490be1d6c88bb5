/*
 * These tests drive the team cups menu through its edit dialog, from a click in the list to the
 * call that reaches a fake backend. Each one starts with editCup, which renders the menu with a
 * single cup and opens it for editing. The tests then submit or delete, wait for a text to appear,
 * and only then check what was or was not saved.
 */
import { fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { EventDataProvider } from '../../data/event/EventDataProvider';
import type { TeamCup } from '../../domain/generated/records';
import { createDefaultTeamCup } from '../../domain/rules/teamCup';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { TeamCupsMenu } from './TeamCupsMenu';

/**
 * Returns the save mock so that a test can inspect its calls. Waiting for the eligible count first
 * ensures that both the cup and its summary have arrived before the edit button is looked up.
 */
async function editCup(changes: TeamCup = {}) {
  const cup = {
    ...createDefaultTeamCup(),
    id: 'C',
    name: 'Clubs',
    raceRules: [{ raceToken: 'R' }],
    ...changes,
  };
  const saveTeamCup = vi.fn(({ team_cup }: Record<string, unknown>) => team_cup);
  const backend = new FakeBackend({
    getRacesList: () => [{ race_token: 'R', name: '10K' }],
    getTeamCups: () => [cup],
    getTeamCupsSummary: () => JSON.stringify({ items: [{ id: 'C', eligible_teams_count: 7 }] }),
    saveTeamCup,
    deleteTeamCup: () => 'CupInUse',
  });
  renderInPage(
    <EventDataProvider event_token="E">
      <TeamCupsMenu event_token="E" />
    </EventDataProvider>,
    { backend },
  );
  await screen.findByText('7 teams eligible');
  fireEvent.click(screen.getByLabelText('Edit Clubs'));
  return saveTeamCup;
}

it("enforces a field's minimum when the cup is saved, not while the operator is typing", async () => {
  const saveTeamCup = await editCup();
  fireEvent.click(screen.getByText('Roster & Age'));
  const field = screen.getByLabelText<HTMLInputElement>('Minimum members');
  fireEvent.change(field, { target: { value: '1' } });
  // Appends to whatever the field now shows: 1 becomes 10. A field that corrected the 1 at once
  // would end up with a different number.
  fireEvent.change(field, { target: { value: `${field.value}0` } });
  fireEvent.submit(field);
  await screen.findByText('Team cup saved');
  expect(saveTeamCup.mock.calls[0]?.[0].team_cup).toMatchObject({
    id: 'C',
    rosterRules: { minimumMembers: 10, maximumMembers: 10 },
  });
});

it('opens the points table instead of saving the cup if the table is invalid', async () => {
  // The two rows start at different positions, so the expected overlap depends on the end position
  // 0 not closing the first range before position 2.
  const customPointsTable = [
    { position: 1, endPosition: 0, points: 5 },
    { position: 2, points: 3 },
  ];
  const saveTeamCup = await editCup({ scoringRules: { mode: 'POINTS_TABLE', customPointsTable } });
  fireEvent.submit(screen.getByText('Save Team Cup'));
  expect(await screen.findAllByText('Position ranges cannot overlap')).toHaveLength(2);
  expect(saveTeamCup).not.toHaveBeenCalled();
});

it('keeps the dialog open if a cup cannot be deleted', async () => {
  await editCup();
  fireEvent.click(screen.getByRole('button', { name: 'Delete' }));
  // Has to come first, because queryByText looks only once and would also find no success message
  // before the backend has answered.
  await screen.findByText('CupInUse');
  expect(screen.queryByText('Team cup deleted')).toBeNull();
  expect(screen.getByLabelText<HTMLInputElement>(/Team cup name/).value).toBe('Clubs');
});
