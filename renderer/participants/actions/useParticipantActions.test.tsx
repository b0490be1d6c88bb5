import { act, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PassingsProvider } from '../../data/event/PassingsProvider';
import { getEventDataStore } from '../../domain/stores/eventDataStore';
import { subscribePassingEvents, type PassingEvent } from '../../domain/stores/passingEvents';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import type { ActionParticipant } from './participantActionsModel';
import { useParticipantActions } from './useParticipantActions';

vi.mock('../../ui/toasts/toasts', async (original) => ({
  ...(await original()),
  showErrorToast: vi.fn(),
  showSuccessToast: vi.fn(),
}));

const ana = { participant_token: 'a', bib: '7', name: 'Ana', race_token: 'R' };
const bia = { participant_token: 'b', bib: '8', name: 'Bia', race_token: 'R' };
const eva = { participant_token: 'e', bib: '9', name: 'Eva', race_token: 'laps' };

let answer: () => unknown;
let stored: Record<string, object>;
let lookUp: (bib: string) => unknown;
let findPassings: () => unknown;
let sent: Record<string, unknown>[];
let events: PassingEvent[];
let unsubscribe: () => void;
let actions: ReturnType<typeof useParticipantActions>;

function Grid() {
  actions = useParticipantActions({ eventToken: 'E' });
  return actions.participantActionDialogs;
}

beforeEach(() => {
  vi.clearAllMocks();
  [sent, events] = [[], []];
  answer = () => 'SUCCESS';
  findPassings = () => [];
  stored = { a: ana, b: bia };
  unsubscribe = subscribePassingEvents((event) => events.push(event));
  const checkpoints = [{ checkpoint_token: 'F', checkpoint_type: 'FINISH', lap_id: 9999 }];
  const start_timestamp = '2026-05-01T09:00:00';
  getEventDataStore('E').setSlice('races', [
    { race_token: 'R', name: '10K', timing_format: 'CLASSICAL', start_timestamp, checkpoints },
    { race_token: 'laps', timing_format: 'CLASSICAL', duration_limit_ms: 3_600_000 },
  ]);
  const recordMutation = (args: Record<string, unknown>) => {
    sent.push(args);
    return answer();
  };
  const { client } = new FakeBackend({
    savePassing: recordMutation,
    swapParticipantsBibs: recordMutation,
    changeParticipantsStatus: recordMutation,
    getParticipantInfo: ({ bib, participant_token }) =>
      bib ? lookUp(bib as string) : stored[participant_token as string],
    getPassingsByParticipant: () => findPassings(),
  });
  renderInPage(
    <PassingsProvider event_token="E">
      <Grid />
    </PassingsProvider>,
    { backend: { client } },
  );
});
afterEach(() => {
  unsubscribe();
});

const menu = (...rows: ActionParticipant[]) =>
  actions.participantMenu(rows).participantMenuOptions.filter((option) => option.type !== 'divider');
const choose = (label: string, ...rows: ActionParticipant[]) =>
  act(() =>
    menu(...rows)
      .find((option) => option.label === label)!
      .onClick(),
  );

it('offers only menu items that apply to the selected participants', () => {
  const texts = (...rows: ActionParticipant[]) =>
    menu(...rows).map(({ label, disabled }) => (disabled ? `(${label})` : label));
  expect(texts(ana, ana)).toEqual([
    'Add passing for #7',
    'Swap participant #7',
    ...['DSQ', 'DNS', 'DNF', 'DNQ'].map((status) => `Set participant #7 as ${status}`),
    'Restore participant #7 status',
  ]);
  expect(texts(ana, bia).slice(0, 3)).toEqual([
    '(Add passing)',
    '(Swap participant)',
    'Set 2 participants as DSQ',
  ]);
  expect(texts(eva)[0]).toBe('Set participant #9 as winner');
  expect(texts({ ...ana, race_token: 'unknown' })[0]).toBe('(Add passing for #7)');
  expect(texts()).toEqual([]);
});

it('emits one passing event for each race whose participants change status', async () => {
  choose('Set 3 participants as DNF', ana, eva, bia);
  const event = { source: 'participant-status-change', checkpoint_token: null };
  await waitFor(() =>
    expect(events).toEqual([
      { ...event, race_token: 'R', participant_tokens: ['a', 'b'] },
      { ...event, race_token: 'laps', participant_tokens: ['e'] },
    ]),
  );
  answer = () => '0';
  choose('Set participant #7 as DSQ', ana);
  await waitFor(() => expect(showErrorToast).toHaveBeenCalledWith('Failed to update participant status'));
  expect(events).toHaveLength(2);
});

it('keeps the "Add passing" dialog open if the backend refuses the passing', async () => {
  answer = () => 'CheckpointClosed';
  choose('Add passing for #7', ana);
  const raceTime = await screen.findByLabelText<HTMLInputElement>('Race time');
  await userEvent.type(raceTime, '001000');
  await userEvent.click(screen.getByLabelText('Checkpoint & lap *'));
  await userEvent.keyboard('{Enter}');
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(showErrorToast).toHaveBeenCalledWith('CheckpointClosed'));
  expect(raceTime.value).toBe('00:10:00');

  answer = () => 'SUCCESS';
  await userEvent.click(screen.getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(sent.at(-1)!.passing).toMatchObject({ timestamp: expect.stringMatching('^2026-05-01T09:10:00') });
});

it('enables the swap only after a preview with the typed bib', async () => {
  const found: (() => void)[] = [];
  lookUp = (bib) => new Promise((resolve) => found.push(() => resolve({ ...bia, bib })));
  answer = () => 'ParticipantsNotSameRace';
  choose('Swap participant #7', ana);
  const field = await screen.findByLabelText<HTMLInputElement>('Target bib');
  await userEvent.type(field, '12{Enter}');
  await waitFor(() => expect(found).toHaveLength(1));
  await userEvent.type(field, '{Backspace}3');
  found[0]!();
  await waitFor(() =>
    expect(screen.getByRole('button', { name: 'Preview' })).toHaveProperty('disabled', false),
  );
  const swap = screen.getByRole<HTMLButtonElement>('button', { name: 'Swap' });
  expect(swap.disabled).toBe(true);

  await userEvent.type(field, '{Enter}');
  await waitFor(() => expect(found).toHaveLength(2));
  found[1]!();
  await waitFor(() => expect(swap.disabled).toBe(false));
  // Another station has changed Ana's bib. Her old bib may now belong to another participant.
  stored = { a: { ...ana, bib: '70' }, b: { ...bia, bib: '13' } };
  await userEvent.click(swap);
  const reason = 'Time swap is only available between participants in the same race.';
  await waitFor(() => expect(showErrorToast).toHaveBeenCalledWith(reason));
  expect(sent).toMatchObject([
    { swap_info: { participant1_bib: '70', participant2_bib: '13', mode: 'BIB' } },
  ]);

  answer = () => 'SUCCESS';
  await userEvent.click(swap);
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(showSuccessToast).toHaveBeenCalledWith('Swap completed');
});

it('reports a completed swap even when refetching fails afterwards', async () => {
  lookUp = (bib) => ({ ...bia, bib });
  answer = () => {
    findPassings = () => Promise.reject(new Error('The connection was lost'));
    return 'SUCCESS';
  };
  choose('Swap participant #7', ana);
  await userEvent.type(await screen.findByLabelText('Target bib'), '8{Enter}');
  const swap = screen.getByRole<HTMLButtonElement>('button', { name: 'Swap' });
  await waitFor(() => expect(swap.disabled).toBe(false));
  await userEvent.click(swap);
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(showErrorToast).not.toHaveBeenCalled();
});
