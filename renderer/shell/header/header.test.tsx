/*
 * Checks the header's components through what the operator sees: headings, switches, menu entries,
 * dialogs and toasts. FakeBackend answers the calls of the publishing tests, and saving is set up
 * to fail there, so those tests cover how the display recovers. Toast functions and useLeaveEvent
 * are replaced for the whole file. Tests of delayed opening and closing switch to fake timers and
 * must switch back, or later tests would hang on waits that never end.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { AutoPublishToggle } from './AutoPublishToggle';
import { PublishEventToggle } from './PublishEventToggle';
import { QuickActionsMenu } from './QuickActionsMenu';
import { WorkspaceHeader } from './WorkspaceHeader';

// Vitest moves this call above the imports, so the components receive the mocks too and the tests
// can check the messages.
vi.mock('../../ui/toasts/toasts', () => ({
  showErrorToast: vi.fn(),
  showInfoToast: vi.fn(),
  showSuccessToast: vi.fn(),
}));

// Supplies just the closed sign-out question. selectEvent and signOut are undefined here, so a
// test must not click those entries.
vi.mock('./useLeaveEvent', () => ({ useLeaveEvent: () => ({ signOutQuestion: { open: false } }) }));

const event_token = 'e1';
/**
 * Each save is answered with this text, which the tests then expect in the error toast.
 */
const saveEventConfiguration = vi.fn((_input: object) => 'EventNotFound');
/**
 * The input of the latest save, or undefined if nothing has been saved in the current test.
 */
const saved = () => saveEventConfiguration.mock.lastCall?.[0];

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so saving goes on answering
  // 'EventNotFound'.
  vi.clearAllMocks();
});

describe('workspace header', () => {
  // The edition ' ' is trimmed to nothing and must not leave a trailing space. Without an event,
  // the error flag alone decides the title.
  it.each([
    [{ name: 'Marathon', edition: ' ' }, false, 'Marathon'],
    [{ name: 'Marathon', edition: '2025' }, false, 'Marathon 2025'],
    [null, false, 'Untitled event'],
    [null, true, 'Unable to load event'],
  ])('chooses the title for the event %o (loading failed: %s): %j', (eventData, error, title) => {
    const onRetry = vi.fn();
    const header = <WorkspaceHeader eventData={eventData} error={error} onRetry={onRetry} hideMenu />;
    renderInPage(header);
    expect(screen.getByRole('heading').textContent).toBe(title);
    // onRetry is passed in every case, so the error flag is what makes the button appear.
    expect(screen.queryAllByRole('button', { name: 'Retry' })).toHaveLength(error ? 1 : 0);
  });

  it("restores the page's previous header height when the header is removed", () => {
    const { style } = document.documentElement;
    // Set before rendering, so that the cleanup has an earlier value to put back.
    style.setProperty('--tvk-header-height', '50px');
    // The height of 63.2 is a fraction on purpose: rounding up gives the 64px expected below. A
    // height of 0 would be ignored by the hook.
    vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 800, 63.2));
    const { unmount } = renderInPage(<WorkspaceHeader variant="home" title="TVK" hideMenu />);
    expect(style.getPropertyValue('--tvk-header-height')).toBe('64px');
    unmount();
    expect(style.getPropertyValue('--tvk-header-height')).toBe('50px');
    // Puts the real measuring method back for the tests that follow.
    vi.restoreAllMocks();
  });
});

describe('publishing a draft', () => {
  const race = { race_token: 'r1' };

  // Renders a draft with the given races and flips the publish switch. The switch exists only once
  // the pill has unfolded after its short delay, hence the waiting query. The backend's answer to
  // publishing is a JSON string, not an object.
  async function pressPublish(races: object[], answer?: object) {
    const backend = new FakeBackend({
      getRacesList: () => races,
      publishEvent: () => JSON.stringify(answer),
      saveEventConfiguration,
    });
    renderInPage(<PublishEventToggle eventToken={event_token} eventStatus="DRAFT" />, { backend });
    await userEvent.click(await screen.findByRole('switch', { name: 'Publish event' }));
  }

  it('requires at least one race', async () => {
    await pressPublish([]);
    // The list of races is empty, so the attempt ends with this hint.
    expect(showInfoToast).toHaveBeenCalledWith(
      'You must have at least one race created to publish the event',
    );
  });

  it('shows the reason if publishing fails', async () => {
    // The reason in `details` becomes the toast's message, under a general title.
    await pressPublish([race], { description: 'ERROR', details: 'No contract' });
    await userEvent.click(await screen.findByRole('button', { name: 'Accept' }));
    await vi.waitFor(() =>
      expect(showErrorToast).toHaveBeenCalledWith('No contract', 'Failed to publish event'),
    );
    // The dialog must survive the failure, and no success may be reported.
    expect(screen.getByRole('dialog')).toBeTruthy();
    expect(showSuccessToast).not.toHaveBeenCalled();
  });

  it('still shows the link to the published event if its new status could not be saved', async () => {
    // Publishing succeeds here, but the save of the new status that follows is refused by the
    // mock.
    await pressPublish([race], { description: 'SUCCESS', payload: 'city-run' });
    await userEvent.click(await screen.findByRole('button', { name: 'Accept' }));
    await vi.waitFor(() => expect(showErrorToast).toHaveBeenCalledWith('EventNotFound'));
    expect(saved()).toEqual({ event_token, event_info: { status: 'PUBLISHED' } });
    // The event is already public at this point, so its link must be shown despite the error. The
    // last part of the link is the payload.
    expect(screen.getByRole('link', { name: /\/event\/city-run$/ })).toBeTruthy();
  });
});

it('resets the switch for automatic publication if the change could not be saved', async () => {
  const stored = { enabled: false, participants: true, results: true, progress: false };
  renderInPage(
    <AutoPublishToggle eventToken={event_token} eventStatus="PUBLISHED" publicationAutoUpdate={stored} />,
    { backend: new FakeBackend({ saveEventConfiguration }) },
  );
  // Looks the switch up afresh each time, so the later check sees the current element.
  const toggle = () => screen.getByRole<HTMLInputElement>('switch', { name: 'Auto publish' });
  await userEvent.click(toggle());
  await vi.waitFor(() => expect(showErrorToast).toHaveBeenCalledWith('EventNotFound'));
  // The complete settings are sent, with only `enabled` changed from what was stored.
  expect(saved()).toEqual({
    event_token,
    event_info: { publication_auto_update: { ...stored, enabled: true } },
  });
  // The switch had moved at once, so this shows that the failed save moved it back.
  expect(toggle().checked).toBe(false);
});

it('keeps the panel open while a switch is disabled for saving', async () => {
  const stored = { enabled: true, participants: true, results: true, progress: false };
  renderInPage(
    <AutoPublishToggle eventToken={event_token} eventStatus="PUBLISHED" publicationAutoUpdate={stored} />,
  );
  await userEvent.hover(screen.getByText('Auto publish'));
  const results = await screen.findByLabelText('Results');
  // Fake timers start only now, because the waiting queries above need real time to pass.
  vi.useFakeTimers();
  try {
    // Moves focus from the switch to the given target, then waits 1000 ms, well beyond the panel's
    // closing delay of 180 ms.
    const isOpenAfter = async (relatedTarget: Element | null) => {
      fireEvent.blur(results, { relatedTarget });
      await act(() => vi.advanceTimersByTimeAsync(1000));
      return screen.getByRole('button', { name: 'Auto publish' }).getAttribute('aria-expanded');
    };
    // A blur without a new target is what happens when the focused switch becomes disabled, so the
    // panel must stay. Focus that really moves elsewhere closes it.
    expect(await isOpenAfter(null)).toBe('true');
    expect(await isOpenAfter(document.body)).toBe('false');
  } finally {
    // Runs even if an expectation fails, so the fake clock cannot leak into other tests.
    vi.useRealTimers();
  }
});

it.each([
  ['DRAFT', null],
  ['PUBLISHED', 'true'],
])('offers a simulation only for unpublished events (status: %s)', async (status, disabled) => {
  renderInPage(<QuickActionsMenu eventToken={event_token} eventStatus={status} />);
  const entry = await screen.findByRole('menuitem', { name: 'Simulate' });
  // An enabled entry has no such attribute at all, which is why a draft expects null rather than
  // 'false'.
  expect(entry.getAttribute('aria-disabled')).toBe(disabled);
});

it.each([
  ['closes automatically after an event has opened', false],
  ['stays open while the pointer moves towards an entry', true],
])('the menu of quick actions %s', async (_what, pointed) => {
  vi.useFakeTimers();
  try {
    renderInPage(<QuickActionsMenu eventToken={event_token} eventStatus="DRAFT" />);
    // After 1000 ms the menu is still in its 3000 ms peek, so its entries can be found and pointed
    // at.
    await act(() => vi.advanceTimersByTimeAsync(1000));
    if (pointed) fireEvent.mouseMove(screen.getByRole('menuitem', { name: 'Select Event' }));
    // This brings the total to 6000 ms, past the end of the peek. Only the pointer movement, which
    // cancels the timer, keeps the menu open.
    await act(() => vi.advanceTimersByTimeAsync(5000));
    expect(screen.getByRole('button').getAttribute('aria-expanded')).toBe(String(pointed));
  } finally {
    vi.useRealTimers();
  }
});
