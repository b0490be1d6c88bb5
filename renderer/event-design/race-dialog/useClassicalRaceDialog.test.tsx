/*
 * Runs the classical race dialog hook against a fake backend and checks the requests, the messages
 * and the state of the form. The helper openDialog plays the role of the parent component: it
 * holds the props and renders again when the hook or a test changes them. Backend answers, the
 * number of passings and the event status live in shared variables, which are reset before each
 * test. Toasts are replaced by mocks, so messages are checked as calls.
 */
import { act, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { EventDataProvider } from '../../data/event/EventDataProvider';
import type { Race } from '../../domain/generated/records';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { useClassicalRaceDialog } from './useClassicalRaceDialog';
import type { RaceDialogProps } from './useRaceDialog';

vi.mock('../../ui/toasts/toasts', () => ({
  showErrorToast: vi.fn(),
  showInfoToast: vi.fn(),
  showSuccessToast: vi.fn(),
}));

/**
 * Calls of vi.mock are moved to the top of the module, so the object that the factory uses has to
 * be hoisted too. Tests change its status field instead of replacing the object.
 */
const eventStatus = vi.hoisted(() => ({ status: 'DRAFT' }));
vi.mock('../../data/AppConfigurationProvider', () => ({
  useAppConfiguration: () => ({ eventConfig: eventStatus }),
}));

const stored: Race = {
  race_token: 'A',
  name: '10 K',
  type: 'RUN',
  checkpoints: [
    { race_checkpoint_id: 'R1', checkpoint_token: 'C1', lap_id: 0, checkpoint_type: 'START' },
    { race_checkpoint_id: 'R2', checkpoint_token: 'C2', lap_id: 9999, checkpoint_type: 'FINISH' },
  ],
};
const checkpoints = ['C1', 'C2'].map((checkpoint_token) => ({ checkpoint_token, name: checkpoint_token }));
/**
 * The keys are the names of the backend operations. Each mock records the variables it receives,
 * and its return value becomes the answer.
 */
const answers = {
  newRace: vi.fn(),
  newRaceWithSegments: vi.fn(),
  saveRace: vi.fn(),
  deleteRace: vi.fn(),
  updatePublication: vi.fn(),
};
const handleClose = vi.fn();
let passings = 0;

// Clearing mocks removes their recorded calls. The new return value also replaces an
// implementation set by an earlier test, such as the one that throws. Real timers are restored
// here in case a test failed before restoring them itself.
beforeEach(() => {
  vi.clearAllMocks();
  vi.useRealTimers();
  eventStatus.status = 'DRAFT';
  passings = 0;
  for (const answer of Object.values(answers)) answer.mockReturnValue('SUCCESS');
});

function openDialog(raceToEdit: Race | null) {
  const backend = new FakeBackend({
    ...answers,
    // Read at the time of the request, so a test can set the number before it triggers the
    // deletion.
    getPassingsCount: () => ({ passings, simulated: 0, participants: 1 }),
  });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <EventDataProvider event_token="E">{children}</EventDataProvider>
  );
  const props: RaceDialogProps = {
    event_token: 'E',
    open: true,
    raceToEdit,
    // Passes the hook's own request back as a prop, so a reset really leads to a render without a
    // race. The function show is defined further down, which works because this callback runs
    // later.
    setRaceToEdit: (race) => show({ raceToEdit: race }),
    races: [stored],
    checkpoints,
    handleClose,
  };
  const { result, rerender, unmount } = renderHookInPage(useClassicalRaceDialog, {
    backend,
    wrapper,
    initialProps: props,
  });
  // Changes the shared props object, so successive changes add up instead of starting from the
  // initial props.
  const show = (changes: Partial<RaceDialogProps>) => rerender(Object.assign(props, changes));
  // Hands over the dialog as of the latest render. Actions that depend on state set by an earlier
  // action need a separate run, because the functions of one render keep seeing its values.
  const run = (action: (dialog: typeof result.current) => unknown) =>
    act(async () => {
      await action(result.current);
    });
  return { result, show, run, unmount };
}
type Dialog = ReturnType<typeof openDialog>;

/**
 * Picking and adding are two runs, because addPicked reads the choice from the render it belongs
 * to.
 */
async function addPass({ run }: Dialog, token: string, role: 'START' | 'INTERMEDIATE' | 'FINISH') {
  await run((dialog) => dialog.pick({ token, role }));
  await run((dialog) => dialog.addPicked());
}
const sentRace = (answer: { mock: { lastCall?: unknown[] } }) =>
  (answer.mock.lastCall![0] as { race: { name: string; checkpoints: object[] } }).race;

it("keeps the operator's edits when the list of checkpoints is refetched", async () => {
  const dialog = openDialog(stored);
  const { result, show, run } = dialog;
  await run(({ draft, removeEntry }) => removeEntry(draft.entries[1]!.id));
  await addPass(dialog, 'C2', 'INTERMEDIATE');
  await run(({ change }) => change({ name: '12 K', auto_create_missing_start: false }));
  const { draft } = result.current;

  // Passes a new array with new objects, as a refetch would, while the race to edit stays the same
  // object.
  show({ checkpoints: checkpoints.map((checkpoint) => ({ ...checkpoint, process_passings: false })) });
  // Compares by identity, so even refilling the form with equal values would fail.
  expect(result.current.draft).toBe(draft);
  expect(draft.entries.map((entry) => entry.checkpoint_type)).toEqual(['START', 'INTERMEDIATE']);
});

it('reports an error if the backend refuses a change', async () => {
  answers.saveRace.mockReturnValue('RaceIsLocked');
  const dialog = openDialog(stored);
  const { result, show, run } = dialog;
  await run(({ save }) => save());
  expect(showErrorToast).toHaveBeenCalledWith('RaceIsLocked');
  expect(showSuccessToast).not.toHaveBeenCalled();
  // A refusal closes the dialog but keeps the form, unlike a failed request, which leaves the
  // dialog open.
  expect(handleClose).toHaveBeenCalledOnce();
  expect(result.current.draft.name).toBe('10 K');

  // Switching from a race to none counts as opening another race, so the kept values are
  // discarded.
  show({ raceToEdit: null });
  expect(result.current.draft).toMatchObject({ name: '', type: null, entries: [] });

  // Switched off after the form was refilled, because refilling switches it on again. Without
  // segments, saving sends the race directly instead of opening the review.
  await run(({ change, setGeneratesSegments }) => {
    change({ name: 'Night run', type: 'RUN' });
    setGeneratesSegments(false);
  });
  await run(({ save }) => save());
  expect(showInfoToast).toHaveBeenCalledWith('You should have at least one FINISH checkpoint in the race');
  await addPass(dialog, 'C2', 'FINISH');
  await run(({ save }) => save());
  // The one call is the refused change from above. The new race has to go through newRace.
  expect(answers.saveRace).toHaveBeenCalledOnce();
  expect(sentRace(answers.newRace).name).toBe('Night run');
  expect(sentRace(answers.newRace).checkpoints[0]).not.toHaveProperty('race_checkpoint_id');
  expect(showSuccessToast).toHaveBeenCalledWith('Race created');
});

it('creates a race and its segments in one request', async () => {
  const dialog = openDialog(null);
  const { result, run } = dialog;
  await run(({ change }) => change({ name: '10 K', type: 'RUN' }));
  await addPass(dialog, 'C1', 'START');
  await addPass(dialog, 'C2', 'FINISH');
  await run(({ save }) => save());
  // Saving a new race with a start and a finish opens the review and sends nothing yet.
  expect(result.current.review).toMatchObject({
    open: true,
    segments: [{ name: 'gun-time' }, { name: 'chip-time' }],
  });
  expect(answers.newRace).not.toHaveBeenCalled();

  // Keeps the second of the two proposed segments, so the request must contain the operator's
  // selection and not the whole proposal.
  await run(({ review, createReviewed }) => createReviewed([review.segments[1]!]));
  expect(answers.newRaceWithSegments.mock.lastCall![0]).toMatchObject({
    race: { name: '10 K' },
    segments: [{ name: 'chip-time' }],
  });
  // The race to edit was null all along, so the form has to be emptied by the reset itself and not
  // by a changed prop.
  await waitFor(() => expect(result.current.draft.name).toBe(''));
  expect(result.current.review.open).toBe(false);
});

it('stays open when a request fails', async () => {
  // A thrown error stands for a request that fails, in contrast to an answer that refuses the
  // change.
  answers.deleteRace.mockImplementation(() => {
    throw new Error('The disk is full');
  });
  const { result, run } = openDialog(stored);
  await run(({ removeRace }) => removeRace());
  expect(showErrorToast).toHaveBeenCalledWith(expect.objectContaining({ message: 'The disk is full' }));
  expect(handleClose).not.toHaveBeenCalled();
  expect(result.current.draft.name).toBe('10 K');
});

it('asks for confirmation before deleting a race with passings', async () => {
  passings = 8;
  const { result, run } = openDialog(stored);
  await run(({ removeRace }) => removeRace());
  expect(result.current.affectedPassings).toBe(8);
  await run(({ cancelRemoval }) => cancelRemoval());
  // Cancelling has to clear the number and must not have sent a deletion.
  expect([result.current.affectedPassings, answers.deleteRace.mock.calls.length]).toEqual([0, 0]);

  await run(({ removeRace }) => removeRace());
  await run(({ confirmRemoval }) => confirmRemoval());
  expect(answers.deleteRace).toHaveBeenCalledOnce();
  expect(result.current.affectedPassings).toBe(0);
});

it('refuses to delete the last race of a published event', async () => {
  eventStatus.status = 'PUBLISHED';
  const { show, run, unmount } = openDialog(stored);
  await run(({ removeRace }) => removeRace());
  expect(showInfoToast).toHaveBeenCalledOnce();
  expect(answers.deleteRace).not.toHaveBeenCalled();

  // With a second race in the list, the same deletion is allowed.
  show({ races: [stored, { ...stored, race_token: 'B' }] });
  // Replaces only setTimeout, which delays the refresh of the publication.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  await run(({ removeRace }) => removeRace());
  expect(showSuccessToast).toHaveBeenCalledWith('Race deleted');
  // The refresh has to survive the dialog, which is gone by the time the delay ends.
  unmount();
  // Stops one millisecond short of the delay of 2000 ms, so the next step pins its exact length.
  await vi.advanceTimersByTimeAsync(1999);
  expect(answers.updatePublication).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(answers.updatePublication).toHaveBeenCalledOnce();
  // waitFor relies on setTimeout itself, so the real one has to be back first.
  vi.useRealTimers();
  await waitFor(() => expect(showSuccessToast).toHaveBeenLastCalledWith('Event publication updated'));
});
