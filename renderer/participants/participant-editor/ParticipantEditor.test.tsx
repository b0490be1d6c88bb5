/*
 * Drives the whole participant editor through its visible controls against a fake backend. The
 * mutations share one stored participant: an accepted one changes it, and a refused one is only
 * recorded, so tests can compare what was sent, what was stored and what is shown. The setup
 * renders the editor afresh for each test. Together the tests cover refusals, immediate saving of
 * the note and penalty, concurrent changes, and the questions asked before a change of race.
 */
import { cleanup, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { GraphQLError } from 'graphql';
import { beforeEach, expect, it, vi } from 'vitest';
import { PassingsProvider } from '../../data/event/PassingsProvider';
import { uiStateVar } from '../../data/reactiveVars';
import type { Participant } from '../../domain/generated/records';
import { getEventDataStore } from '../../domain/stores/eventDataStore';
import { uiOperations } from '../../tabs/uiState';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { ParticipantEditor } from './ParticipantEditor';

vi.mock('../../ui/toasts/toasts', async (original) => ({
  ...(await original()),
  showErrorToast: vi.fn(),
  showSuccessToast: vi.fn(),
}));
// The race cards have their own tests.
vi.mock('./ParticipantRaceCards', () => ({ ParticipantRaceCards: () => null }));

let stored: Participant;
/**
 * Null accepts mutations, 'ERROR' makes them throw a GraphQL error, and any other text is returned
 * as the answer.
 */
let refusal: string | null;
let sent: [name: string, args: Record<string, unknown>][];
let client: FakeBackend['client'];

/** Refuses a mutation, or applies `change` to the stored participant. */
const take =
  (name: string, change: (args: never) => Partial<Participant>) => (args: Record<string, unknown>) => {
    // Recorded before the refusal, so refused attempts appear in the list as well.
    sent.push([name, args]);
    if (refusal === 'ERROR') throw new GraphQLError('Busy');
    if (refusal) return refusal;
    stored = { ...stored, ...change(args as never) };
    return 'SUCCESS';
  };

beforeEach(async () => {
  vi.clearAllMocks();
  // The open tabs live in a module-level variable, so they would otherwise carry over from the
  // previous test.
  uiOperations.clearUi();
  uiOperations.createNewTab({
    tabId: 'a',
    tabLabel: 'Ana',
    tabType: 'edit-participant',
    tabProps: { participant_token: 'a' },
  });
  [refusal, sent] = [null, []];
  stored = {
    participant_token: 'a',
    name: 'Ana',
    lastname: 'Silva',
    bib: '7',
    race_token: 'R',
    status: 'IN_RACE',
    status_reason: 'late',
    email: 'ana@example.org',
  };
  // The stored passing is at checkpoint F, which 10K and Trial share; 5K has only X. Moving to 5K
  // therefore triggers the warning about passings, and moving to Trial does not.
  getEventDataStore('E').setSlice('races', [
    { race_token: 'R', name: '10K', checkpoints: [{ checkpoint_token: 'F' }] },
    { race_token: 'S', name: '5K', checkpoints: [{ checkpoint_token: 'X' }] },
    { race_token: 'T', name: 'Trial', checkpoints: [{ checkpoint_token: 'F' }] },
  ]);
  // The queries read `stored` when called, so a refetch returns whatever the mutations or a test
  // have put there.
  ({ client } = new FakeBackend({
    getParticipantInfo: () => stored,
    getPassingsByParticipant: () => [{ passing_token: 'p', checkpoint_token: 'F', status: 'VALID' }],
    getParticipantRaceDetailState: () => '{}',
    changeParticipantsStatus: take('status', ({ new_status }: { new_status: Participant }) => new_status),
    saveParticipantInfo: take('save', ({ participant }: { participant: Participant }) => participant),
    changeParticipantsRace: take('race', ({ race_token }: Participant) => ({ race_token })),
    deleteParticipantsFromList: take('delete', () => ({})),
  }));
  renderInPage(
    <PassingsProvider event_token="E">
      <ParticipantEditor event_token="E" tabId="a" participant_token="a" />
    </PassingsProvider>,
    { backend: { client } },
  );
  await screen.findByText('Ana Silva');
  // Vitest runs a function returned from beforeEach after the test, so this unmounts the page.
  return cleanup;
});

/**
 * Matches text only inside buttons, so the same words elsewhere on the page do not make the search
 * ambiguous.
 */
const press = async (name: string | RegExp) =>
  userEvent.click(await screen.findByText(name, { selector: 'button, button *' }));
const statusField = () => screen.getByLabelText('Status');
const tabs = () => uiStateVar().activeTabs.length;

async function choose(field: HTMLElement, option: string): Promise<void> {
  await userEvent.click(field);
  await userEvent.click(await screen.findByText(option, { selector: '[role=option]' }));
}

it.each(['ERROR', 'ParticipantsNotFound'])(
  'shows an error and reverts the change if the backend responds with %s',
  async (answer) => {
    refusal = answer;
    await choose(statusField(), 'DSQ');
    await waitFor(() => expect(showErrorToast).toHaveBeenCalled());
    // The choice is undone on screen, back to the stored status.
    await waitFor(() => expect(statusField().textContent).toBe('IN RACE'));
    // The reason is sent along with the new status, although only the status was chosen.
    expect(sent).toMatchObject([['status', { new_status: { status: 'DSQ', status_reason: 'late' } }]]);

    // Restarts the count, so the penalty is the first error and the deletion below the second.
    vi.mocked(showErrorToast).mockClear();
    await press('Penalty & Bonus');
    // The letter x is not accepted in the seconds, leaving -15; Tab moves on to the reason without
    // closing the inputs.
    await userEvent.keyboard('x-15{Tab}early{Enter}');
    await waitFor(() => expect(showErrorToast).toHaveBeenCalledOnce());
    // An exact match: only the token and the penalty fields are sent, not the rest of the form.
    expect(sent[1]![1].participant).toEqual({
      participant_token: 'a',
      penalty_or_reward_time_seconds: -15,
      penalty_or_reward_reason: 'early',
    });
    expect(screen.queryByText(/15s/)).toBeNull();

    await press('Delete participant');
    await press('Accept');
    await waitFor(() => expect(showErrorToast).toHaveBeenCalledTimes(2));
    // The tab stays open because the deletion was refused.
    expect(tabs()).toBe(1);
    expect(showSuccessToast).not.toHaveBeenCalled();
  },
);

it('saves the note and the penalty immediately', async () => {
  await press('late');
  // Escape must discard the text without sending anything.
  await userEvent.keyboard(' and lost{Escape}');
  expect(sent).toEqual([]);
  await press('late');
  await userEvent.keyboard(' and lost{Enter}');
  await waitFor(() => expect(showSuccessToast).toHaveBeenCalledWith('Participant note updated'));
  // Saving the note leaves the status as it was.
  expect(stored).toMatchObject({ status: 'IN_RACE', status_reason: 'late and lost' });

  await press('Penalty & Bonus');
  await userEvent.keyboard('30{Enter}');
  await waitFor(() => expect(screen.getAllByText('+30s')).toHaveLength(2));
  expect(stored).toMatchObject({ lastname: 'Silva', penalty_or_reward_time_seconds: 30 });

  await press('Delete participant');
  await press('Accept');
  await waitFor(() => expect(tabs()).toBe(0));
});

it('keeps a typed penalty if the stored penalty changes', async () => {
  // Imitates a change made elsewhere: the stored value is replaced directly and the active queries
  // fetch it.
  const judgeGives = async (penalty_or_reward_time_seconds: number) => {
    stored = { ...stored, penalty_or_reward_time_seconds };
    await client.refetchQueries({ include: 'active' });
  };
  await press('Penalty & Bonus');
  // The input is open but untouched, so it follows the stored value to 60. Enter then sends
  // nothing, as nothing differs.
  await judgeGives(60);
  await waitFor(() => expect(screen.getByLabelText('Seconds')).toHaveProperty('value', '60'));
  await userEvent.keyboard('{Enter}');
  expect(sent).toEqual([]);

  await press('+60s');
  // Two backspaces remove the 60 before 75 is typed. From then on the input keeps its text: the
  // stored 90 is only announced, and Enter saves 75.
  await userEvent.keyboard('{Backspace}{Backspace}75');
  await judgeGives(90);
  await screen.findByText('Saved in the meantime: +90s');
  await userEvent.keyboard('{Enter}');
  await waitFor(() => expect(stored.penalty_or_reward_time_seconds).toBe(75));
});

it('warns if the participant would lose passings in the new race', async () => {
  // A second unsaved change, which shows whether the other fields are saved along with the race.
  await userEvent.type(screen.getByLabelText('City'), 'Faro');
  await choose(screen.getByLabelText('Race'), '5K');
  await press('Save');
  await screen.findByText('No rankable passing overlaps with target checkpoints.');
  await press('Cancel');
  await screen.findByText('Unsaved changes');
  // Cancelling the warning sends nothing and keeps the edits.
  expect(sent).toEqual([]);

  // The dialog must be gone before Save is pressed again.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  refusal = 'DuplicateBib';
  await press('Save');
  await press('Continue anyway');
  await waitFor(() => expect(showErrorToast).toHaveBeenCalled());
  // The race goes first; when it is refused, the remaining fields are not sent.
  expect(sent.map(([name]) => name)).toEqual(['race']);

  [refusal, sent] = [null, []];
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  await press('Save');
  await press('Continue anyway');
  await screen.findByText('All changes saved');
  expect(sent.map(([name]) => name)).toEqual(['race', 'save']);
  // The race has its own mutation, so the save that follows must not repeat it.
  expect(sent[1]![1].participant).not.toHaveProperty('race_token');
  expect(stored).toMatchObject({ race_token: 'S', city: 'Faro' });
});

it('asks whether a participant keeps their start time and wave in another race', async () => {
  // Gives the wave a time difference of its own, which prompts the second question.
  getEventDataStore('E').setSlice('groups', [{ label: 'Wave 2', time_difference: -600 }]);
  stored = { ...stored, individual_start_time: '10:12:00', group_id: 'Wave 2' };
  // Brings the new start time and group into the editor that is already rendered.
  await client.refetchQueries({ include: 'active' });
  await choose(screen.getByLabelText('Race'), 'Trial');
  await press('Save');
  await screen.findByText(/keeps the start time 10:12:00 in "Trial"/);
  await screen.findByText(/keeps the time difference of "Wave 2" in "Trial"/);
  await press('Cancel');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());

  // With the start time and the wave removed there is nothing left to ask, so the save goes
  // through directly and both are stored as null.
  await userEvent.clear(screen.getByLabelText('Individual start time'));
  await userEvent.type(screen.getByLabelText('Groups'), '{Backspace}');
  await press('Save');
  await screen.findByText('All changes saved');
  expect(stored).toMatchObject({ race_token: 'T', individual_start_time: null, group_id: null });
});
