/*
 * Runs the passings grid against a fake backend and checks its row menu, deletion, status change
 * and reprocessing. Before each test, five passings are stored and the grid is rendered in a small
 * page that keeps them in React state. The fake mutations record their arguments in `sent` and
 * reply with whatever `answer` returns at that moment, so a test reassigns `answer` to play a
 * refusal, a delay or a success. This shared state lives in module variables that `beforeEach`
 * sets again.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { Passing } from '../../domain/generated/records';
import { subscribePassingEvents, type PassingEvent } from '../../domain/stores/passingEvents';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { showErrorToast } from '../../ui/toasts/toasts';
import { ParticipantPassingsGrid } from './ParticipantPassingsGrid';

// The real module is spread first, so its other exports keep working while the two toast functions
// become spies.
vi.mock('../../ui/toasts/toasts', async (original) => ({
  ...(await original()),
  showErrorToast: vi.fn(),
  showSuccessToast: vi.fn(),
}));

const passing = (passing_token: string, checkpoint_token: string, status: string): Passing => ({
  passing_token,
  participant_token: 'ana',
  race_token: 'R',
  checkpoint_token,
  checkpoint_name: checkpoint_token,
  status,
});

let stored: Passing[];
let answer: () => unknown;
let readElsewhere: number;
let sent: Record<string, unknown>[];
let events: PassingEvent[];
let unsubscribe: () => void;

/**
 * `stored` is read as the initial state on mount. A later change to it reaches the grid when the
 * refetch callback copies it into state, just as a real refetch would.
 */
function Page() {
  const [passings, setPassings] = useState(stored);
  return (
    <ParticipantPassingsGrid
      event_token="E"
      participant_token="ana"
      passings={passings}
      refetchParticipantPassings={() => setPassings(stored)}
      setOpenAddPassingDialog={() => undefined}
    />
  );
}

beforeEach(() => {
  // Forgets toast calls of the previous test, which could otherwise satisfy a
  // `toHaveBeenCalledWith` check here.
  vi.clearAllMocks();
  [sent, events] = [[], []];
  answer = () => 'SUCCESS';
  readElsewhere = 0;
  unsubscribe = subscribePassingEvents((event) => events.push(event));
  // The statuses and checkpoints matter: 1 and 5 are left out when a selection is reprocessed, and
  // 2 and 3 share a checkpoint, so deleting both must give one event for it.
  stored = [
    passing('1', 'start', 'SYNTHETIC_START_CREATED'),
    passing('2', 'half', 'VALID'),
    passing('3', 'half', 'BOUNCED_BY_CHECKPOINT'),
    passing('4', 'finish', 'VALIDATED_BY_POLICY'),
    passing('5', 'finish', 'INVALIDATED_BY_USER'),
  ];
  const recordMutation = (args: Record<string, unknown>) => {
    sent.push(args);
    return answer();
  };
  const { client } = new FakeBackend({
    deletePassings: recordMutation,
    getPassingsReadElsewhere: () => readElsewhere,
    reprocessPassingsV2: recordMutation,
    changePassingsStatus: recordMutation,
  });
  // Comes last because the page reads `stored` on its first render.
  renderInPage(<Page />, { backend: { client } });
});
afterEach(() => {
  // A listener left over from an earlier test would push into the same `events` variable and
  // duplicate the entries.
  unsubscribe();
});

/**
 * Gives null when no such row is rendered. The tests use this both to wait for the grid and to
 * check that a row is gone.
 */
const row = (token: string) => document.querySelector<HTMLElement>(`.ag-row[row-id="${token}"]`);
const statusOf = (token: string) => row(token)?.querySelector('[col-id=status]')?.textContent;
/**
 * A click with Ctrl toggles a row, so choosing a selected row again removes it from the selection.
 */
const choose = (...tokens: string[]) =>
  tokens.forEach((token) =>
    fireEvent.click(row(token)!.querySelector('[col-id=status]')!, { ctrlKey: true }),
  );
/**
 * Opens the menu and returns its labels in display order. Some tests ignore the result and call it
 * just to open the menu.
 */
const menuOf = async (token: string) => {
  fireEvent.contextMenu(row(token)!);
  return (await screen.findAllByRole('menuitem')).map((item) => item.textContent);
};

it('offers actions for all selected passings, or for the clicked passing if it is not selected', async () => {
  await waitFor(() => expect(row('4')).toBeTruthy());
  choose('2', '4');
  expect(await menuOf('4')).toEqual([
    'Delete 2 passings',
    'Reprocess 2 passings',
    'Set 2 passings as Invalidated by user',
  ]);
  // Waits until the menu is gone, because `menuOf` would otherwise find the items of the old one.
  const closeMenu = async () => {
    fireEvent.keyDown(screen.getByRole('menu'), { key: 'Escape' });
    await waitFor(() => expect(screen.queryByRole('menu')).toBeNull());
  };
  await closeMenu();
  choose('3');
  expect((await menuOf('3')).slice(2)).toEqual([
    'Set 3 passings as Invalidated by user',
    'Set 3 passings as Validated by user',
  ]);
  await closeMenu();
  // All three rows are selected at this point, so this clears the selection and the menu then
  // refers to the clicked passing alone.
  choose('2', '3', '4');
  expect(await menuOf('3')).toEqual([
    'Delete passing',
    'Reprocess passing',
    'Set passing as Validated by user',
  ]);
});

it('asks for confirmation before it deletes passings', async () => {
  await waitFor(() => expect(row('4')).toBeTruthy());
  choose('2', '3', '4');
  await menuOf('2');
  fireEvent.click(screen.getByText('Delete 3 passings'));
  // Any reply other than 'SUCCESS' counts as a refusal here: its text goes to the error toast, the
  // row stays and no event is sent.
  answer = () => 'PassingLocked';
  const accept = await screen.findByRole('button', { name: 'Accept' });
  fireEvent.click(accept);
  await waitFor(() => expect(showErrorToast).toHaveBeenCalledWith('PassingLocked'));
  expect([row('2'), events]).toEqual([expect.anything(), []]);

  // The stored list shrinks before the reply, so the refetch that follows a success finds the rows
  // gone.
  answer = () => {
    stored = stored.slice(0, 1);
    return 'SUCCESS';
  };
  // The button is disabled while the first request runs, and a click during that time would be
  // lost.
  await waitFor(() => expect(accept).toHaveProperty('disabled', false));
  fireEvent.click(accept);
  await waitFor(() => expect(row('2')).toBeNull());
  // The refused attempt was recorded too, so the last entry is the one to check.
  expect(sent.at(-1)).toMatchObject({ participant_token: 'ana', passing_tokens: ['2', '3', '4'] });
  // Three deleted passings give two events: 2 and 3 are both at 'half', and 4 is at 'finish'.
  expect(events).toEqual(
    ['half', 'finish'].map((checkpoint_token) => ({
      race_token: 'R',
      checkpoint_token,
      participant_tokens: ['ana'],
    })),
  );
});

it('reverts a new status if the backend refuses the change', async () => {
  await waitFor(() => expect(row('4')).toBeTruthy());
  let refuse = (_answer: string) => {};
  // Keeps the request open until `refuse` is called, which leaves time to see the new status
  // before the backend has replied.
  answer = () => new Promise((resolve) => (refuse = resolve));
  await menuOf('2');
  fireEvent.click(screen.getByText('Set passing as Invalidated by user'));
  await waitFor(() => expect(statusOf('2')).toBe('INVALIDATED_BY_USER'));
  // `sent` is filled just before `answer` runs in the same call, so once it has an entry, `refuse`
  // is the real resolver.
  await waitFor(() => expect(sent).toHaveLength(1));
  refuse('RaceClosed');
  await waitFor(() => expect(statusOf('2')).toBe('VALID'));
  expect(showErrorToast).toHaveBeenCalledWith('RaceClosed');
});

it('skips synthetic starts and manually set passings when it reprocesses a selection', async () => {
  await waitFor(() => expect(row('4')).toBeTruthy());
  // 1 is a synthetic start and 5 was set by a user, so 3 is the one token that may be sent.
  choose('1', '3', '5');
  await menuOf('3');
  fireEvent.click(screen.getByText('Reprocess 3 passings'));
  await waitFor(() => expect(sent).toMatchObject([{ passing_tokens: ['3'] }]));
  await waitFor(() => expect(statusOf('3')).not.toBe('RE_PROCESSED'));
});

it.each([
  ['Keep them', false],
  ['Move them', true],
])(
  'asks whether to move readings to the new checkpoint of their reader: "%s"',
  async (button, to_present_checkpoints) => {
    // A count above zero makes the grid ask before it reprocesses. Passing 5 is sent this time
    // although a user set its status, because it is the clicked passing and not part of a larger
    // selection.
    readElsewhere = 1;
    await waitFor(() => expect(row('5')).toBeTruthy());
    await menuOf('5');
    fireEvent.click(screen.getByText('Reprocess passing'));
    const choice = await screen.findByRole('button', { name: button });
    // Nothing may reach the backend before the operator has chosen.
    expect(sent).toEqual([]);
    fireEvent.click(choice);
    await waitFor(() => expect(sent).toMatchObject([{ passing_tokens: ['5'], to_present_checkpoints }]));
  },
);
