/*
 * Renders the watcher against a fake backend and fake timers, as the desktop app or as the web
 * build. The tests set the backend's answer, report local work as a screen would, and then read
 * the title of the stored notice after some time has passed. The numbers of toasts and requests
 * show what the titles cannot.
 */
import { cleanup } from '@testing-library/react';
import i18next from 'i18next';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FakeBackend } from '../../../testing/fakeBackend';
import { renderInPage } from '../../../testing/renderInPage';
import { GetCheckpointDashboardDataDocument } from '../../generated/graphql';
import {
  eventDataPreparationKey,
  getEventDataPreparationNotice,
  reportLocalRecalculationFinished,
  reportLocalRecalculationStarted,
  type EventMaintenanceStatus,
} from '../eventDataPreparation';
import { EventDataPreparationWatcher } from './EventDataPreparationWatcher';

/**
 * Hoisted because vi.mock runs before the other statements of the module, and its factories need
 * this object. The watch function changes isDesktopApp on it before rendering.
 */
const page = vi.hoisted(() => ({ isDesktopApp: true, toasts: 0 }));
vi.mock('../../runMode', () => page);
vi.mock('notistack', async (original) => ({
  ...(await original()),
  // The new count also serves as the toast's key. Closing ignores the key and only counts down, so
  // page.toasts is the number of open toasts.
  enqueueSnackbar: () => ++page.toasts,
  closeSnackbar: () => --page.toasts,
}));

const eventToken = 'E';
const resetDone: EventMaintenanceStatus = {
  event_token: eventToken,
  status: 'ready',
  reason: 'action_recalculation',
  stage: 'action_reset_cleanup_complete',
  cleanup_scope: 'checkpoint-reset',
  checkpoint_token: 'C',
  race_token: 'R',
};

let answer: EventMaintenanceStatus | Error;
let backend: FakeBackend;

beforeEach(async () => {
  await i18next.init({ lng: 'en', showSupportNotice: false });
  vi.useFakeTimers();
  answer = { status: 'idle' };
  // Reads the answer at each request, so a test can change it while the watcher is polling.
  const status = () => (answer instanceof Error ? answer : JSON.stringify(answer));
  backend = new FakeBackend({
    getEventCompactPrewarmStatus: status,
    getEventMaintenanceStatus: status,
    getCheckpointDashboardData: () => '{}',
  });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

function watch(isDesktopApp: boolean): void {
  page.isDesktopApp = isDesktopApp;
  renderInPage(<EventDataPreparationWatcher eventToken={eventToken} />, { backend });
}

/**
 * The asynchronous variant also lets promises settle between timers, so answers of the fake
 * backend are processed. Even 0 ms is useful for that reason.
 */
async function titleAfter(ms: number): Promise<string | undefined> {
  await vi.advanceTimersByTimeAsync(ms);
  return getEventDataPreparationNotice(eventDataPreparationKey(eventToken))?.title;
}

it('closes the notice even if a reset ended before its start was reported', async () => {
  answer = resetDone;
  watch(true);
  expect(await titleAfter(100)).toBeUndefined();

  // The second round receives exactly the same backend status as the first, so a changed answer
  // cannot be what closes the notice.
  for (const _time of [1, 2]) {
    reportLocalRecalculationStarted({ eventToken, stage: 'action_resetting_checkpoint' });
    expect(await titleAfter(0)).toBe('Updating race data');
    // The first busy poll comes after 700 ms.
    expect(await titleAfter(800)).toBe('Checkpoint reset complete');
    expect(await titleAfter(2000)).toBeUndefined();
    // Longer than the idle poll of 2000 ms, so at least one more "ready" answer arrives and must
    // not reopen the notice.
    expect(await titleAfter(2100)).toBeUndefined();
  }
});

it('shows the result of a reset while the backend is unreachable', async () => {
  answer = new Error('No answer');
  watch(true);
  reportLocalRecalculationFinished({ eventToken, status: 'failed', stage: 'action_reset_failed' });
  // The failure stays visible with one toast, although no request succeeds in these ten seconds.
  expect([await titleAfter(10_000), page.toasts]).toEqual(['Race data update needs attention', 1]);

  reportLocalRecalculationStarted({ eventToken });
  // The start of new work closes the error toast at once, before any timer runs.
  expect(page.toasts).toBe(0);
  reportLocalRecalculationFinished({ eventToken });
  expect(await titleAfter(100)).toBe('Race data updated');
  expect(await titleAfter(2000)).toBeUndefined();
});

it('shows a notice until the cloud confirms the synchronization', async () => {
  const waiting = { event_token: eventToken, maintenance_phase: 'EPOCH_PENDING', updated_at_ms: 5 };
  answer = waiting;
  watch(true);
  expect(await titleAfter(100)).toBe('Confirming cloud synchronization');
  answer = {
    ...waiting,
    maintenance_phase: 'EPOCH_CONFIRMED',
    status: 'idle',
    in_flight: false,
    updated_at_ms: 6,
  };
  expect(await titleAfter(2100)).toBeUndefined();
  // The pending status returns with updated_at_ms 5 after 6 was seen, and must not open the notice
  // again.
  answer = waiting;
  expect(await titleAfter(2100)).toBeUndefined();
});

it('polls the cloud only during operations that a screen has announced', async () => {
  watch(false);
  // The subscriptions keep three dashboards active, which differ only in their race.
  for (const race_token of ['R', 'other', null]) {
    const variables = { event_token: eventToken, checkpoint_token: 'C', race_token };
    backend.client.watchQuery({ query: GetCheckpointDashboardDataDocument, variables }).subscribe(() => {});
  }
  await titleAfter(5000);
  expect(backend.count('GetEventMaintenanceStatus')).toBe(0);

  answer = resetDone;
  reportLocalRecalculationStarted({ eventToken, stage: 'action_checkpoint_reset_queued' });
  await titleAfter(20_000);
  // Three first loads, then two reloads: the reset names race R, so one of the dashboards is left
  // alone.
  expect(backend.count('GetCheckpointDashboardData')).toBe(3 + 2);
  // Requests go out at 0 and 1200 ms. The poll stops 2200 ms after the first answer, before a
  // third request at 2400 ms.
  expect(backend.count('GetEventMaintenanceStatus')).toBe(2);

  answer = new Error('No answer');
  reportLocalRecalculationStarted({ eventToken, stage: 'action_rewind_queued' });
  expect(await titleAfter(20_000)).toBe('Passing rewind needs attention');
  // A failed request counts as an end too, so this operation adds only two requests.
  expect(backend.count('GetEventMaintenanceStatus')).toBe(4);
});
