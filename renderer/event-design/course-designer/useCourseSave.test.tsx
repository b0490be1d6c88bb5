/*
 * Runs the designer and save hooks together against a fake backend, to check that unsaved changes
 * survive a refused request and are cleared only after full success.
 */
import { act, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { addRoutePoint, placeCheckpoint } from './designerState';
import { useCourseDesigner } from './useCourseDesigner';
import { useCourseSave } from './useCourseSave';

const props = {
  event_token: 'e',
  tabId: 'course',
  races: [{ race_token: 'A' }],
  checkpoints: [{ checkpoint_token: 'spare' }],
};

it('keeps the changes marked as unsaved until all requests succeed', async () => {
  // Read anew for each request, so changing the variable lets the same rendered hook first fail
  // and then succeed.
  let answer = 'NotToday';
  const backend = new FakeBackend({ saveCheckpoint: () => answer, saveRaceCourse: () => 'SUCCESS' });
  const { result } = renderHookInPage(
    () => {
      const designer = useCourseDesigner(props);
      return { ...designer, ...useCourseSave(designer) };
    },
    { backend },
  );
  const point = { lat: 50, lng: 8 };
  act(() =>
    [addRoutePoint(point), addRoutePoint({ lat: 51, lng: 8 }), placeCheckpoint('spare', point)].forEach(
      (step) => result.current.apply(step),
    ),
  );

  await act(() => result.current.saveCourseDraft());
  await screen.findByText('NotToday');
  // Checkpoints are sent before the course. Their refusal ends the save, so the course request
  // count is still 0 and the draft stays dirty.
  expect([backend.count('SaveRaceCourse'), result.current.state.dirty]).toEqual([0, true]);

  // This answer counts as success for a checkpoint, so the second attempt goes on to the course
  // request.
  answer = 'NothingToSave';
  await act(() => result.current.saveCourseDraft());
  expect([backend.count('SaveRaceCourse'), result.current.state.dirty]).toEqual([1, false]);
});
