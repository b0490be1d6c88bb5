// @vitest-environment happy-dom
import { act, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderHookInPage } from '../../../testing/renderInPage';
import { notifyVistrelAssignmentChanged } from '../service/useCameraPolling';
import { vistrelClient, type VistrelClient } from '../service/vistrelClient';
import type { VistrelCameraPage } from '../service/vistrelRecords';
import { mergeVistrelDeviceRows } from './cameraRows';
import { getRecordingStatus } from './recordingStatus';
import { useVistrelCameras } from './useVistrelCameras';

/**
 * The source is created once, outside the hook callback. A new object on each render would change
 * the scope of the hook and clear its list.
 */
function renderInventory(list: VistrelClient['list']) {
  const source = { ...vistrelClient, list };
  return renderHookInPage((event: string) => useVistrelCameras(event, source), { initialProps: 'a' });
}

it('keeps the list of cameras if a refresh fails', async () => {
  // While this is null, paging ends after the second page.
  let lastCursor: string | null = null;
  const { result } = renderInventory(async (_event, cursor) =>
    cursor
      ? { items: [{ id: '1', name: 'newer' }], nextCursor: lastCursor }
      : { items: [{ id: '1' }, { id: '2' }], nextCursor: 'next' },
  );
  // Camera 1 is on both pages: the values of the later page win, but the camera keeps its first
  // place in the list.
  const cameras = [{ id: '1', name: 'newer' }, { id: '2' }];
  await waitFor(() => expect(result.current.cameras).toEqual(cameras));

  // The second page now points to itself, so the refresh fails instead of paging forever. The
  // cameras that were already loaded must stay next to the error.
  lastCursor = 'next';
  act(notifyVistrelAssignmentChanged);
  await waitFor(() =>
    expect(result.current).toMatchObject({ cameras, error: new Error('VISTREL_UNAVAILABLE') }),
  );
});

it('ignores outdated responses', async () => {
  const answers: ((page: VistrelCameraPage) => void)[] = [];
  const { result, rerender } = renderInventory(() => new Promise((resolve) => answers.push(resolve)));
  // Starts a second read while the first is still unanswered. The second is then answered first,
  // so the late answer to the first must not replace "new".
  act(notifyVistrelAssignmentChanged);
  await act(async () => answers[1]!({ items: [{ id: 'new' }] }));
  await act(async () => answers[0]!({ items: [{ id: 'old' }] }));
  expect(result.current.cameras).toEqual([{ id: 'new' }]);
  rerender('b');
  // The new event has loaded nothing yet, so the cameras of event "a" must be gone right after the
  // render.
  expect(result.current).toMatchObject({ cameras: [], initialLoading: true });
});

// Reports may be up to 30 s old or 5 s in the future, so 29 passes while 31 and -6 do not.
// PREPARING and FINALIZED need no recent report, so an age of 99 s changes nothing for them.
it.each([
  ['RECORDING', 29, 0, 'Recording', 'live'],
  ['RECORDING', 31, 0, 'Status unavailable', 'warning'],
  ['RECORDING', -6, 0, 'Status unavailable', 'warning'],
  ['PREPARING', 99, 0, 'Preparing', 'neutral'],
  ['FINALIZED', 99, 0, 'Recorded', 'neutral'],
  ['FINALIZED', 99, 3, 'Upload pending', 'warning'],
  ['RECOVERY_REQUIRED', 0, 0, 'Recording needs recovery', 'warning'],
])(
  'shows the status of a recording: phase %s, reported %i s ago, %i s to upload → "%s"',
  (phase, age, pendingSeconds, label, tone) => {
    // The report is made at time 0, so the second argument below is its age in milliseconds.
    const recording = { id: 'r', phase, pendingSeconds, lastStatusAt: new Date(0).toISOString() };
    expect(getRecordingStatus(recording, 1000 * age)).toEqual({ label, tone });
  },
);

// Compared character by character without regard to case, "cam 10" would come first, because 1 is
// before 2.
it('sorts "cam 2" before "cam 10"', () => {
  const rows = mergeVistrelDeviceRows(
    [{ device_name: 'cam 10' }, { device_name: 'Box' }],
    [{ id: '1', name: 'Cam 2' }],
  );
  expect(rows.map((row) => row.device_name)).toEqual(['Box', 'Cam 2', 'cam 10']);
});

// The three names are equal, so only the course can decide the order. Sorting the checkpoints
// alphabetically would put the finish first.
it('sorts backup files by the order of their checkpoints on the course', () => {
  const files = ['finish', 'start', 'half way'].map((point) => ({
    device_name: 'BACKUP_FILE',
    checkpoints: [point],
  }));
  const rows = mergeVistrelDeviceRows(files, [], ['start', 'half way', 'finish']);
  expect(rows).toEqual([files[1], files[2], files[0]]);
});
