import { act } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { EventDataProvider } from '../../data/event/EventDataProvider';
import type { Segment } from '../../domain/generated/records';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { useSegmentDialog } from './useSegmentDialog';

vi.mock('../../ui/toasts/toasts', () => ({ showErrorToast: vi.fn(), showSuccessToast: vi.fn() }));

const answers = { newSegment: vi.fn(), saveSegment: vi.fn() };
const handleClose = vi.fn();
const race = {
  race_token: 'R',
  name: '10 K',
  checkpoints: [{ checkpoint_token: 'C', lap_id: 9999, checkpoint_type: 'FINISH' }],
};
const whole: Segment = {
  segment_token: 'S',
  race_token: 'R',
  name: 'Whole race',
  order: 2000,
  checkpoint_from: 'GUNSHOT',
  lap_from: 0,
  checkpoint_to: 'C',
  lap_to: 9999,
  discipline: 'NONE',
};

beforeEach(() => void vi.clearAllMocks());

function openDialog(segmentToEdit: Segment | null) {
  const backend = new FakeBackend(answers);
  const wrapper = ({ children }: { children: ReactNode }) => (
    <EventDataProvider event_token="E">{children}</EventDataProvider>
  );
  const lists = {
    races: [race],
    segments: [whole],
    checkpoints: [{ checkpoint_token: 'C', name: 'Finish' }],
  };
  const props = {
    ...lists,
    event_token: 'E',
    open: true,
    segmentToEdit,
    setSegmentToEdit: vi.fn(),
    handleClose,
  };
  const { result } = renderHookInPage(() => useSegmentDialog(props), { backend, wrapper });
  const run = (action: (dialog: typeof result.current) => unknown) =>
    act(async () => {
      await action(result.current);
    });
  return { result, run };
}

it('keeps the typed values if the backend refuses a segment', async () => {
  answers.newSegment.mockReturnValue('TooManySegments');
  const { result, run } = openDialog(null);
  await run(({ changeRace }) => changeRace('R'));
  await run(({ change }) => change({ name: 'Sprint', from: 'GUNSHOT|0', to: 'C|9999' }));
  await run(({ changeDiscipline }) => changeDiscipline('NONE'));
  await run(({ save }) => save());
  expect(answers.newSegment.mock.lastCall![0]).toMatchObject({
    segment: { checkpoint_from: 'GUNSHOT', lap_from: 0, checkpoint_to: 'C', lap_to: 9999 },
  });
  expect(showErrorToast).toHaveBeenCalledWith('TooManySegments');
  expect(handleClose).toHaveBeenCalledOnce();
  expect(result.current.details.name).toBe('Sprint');

  answers.newSegment.mockReturnValue('SUCCESS');
  await run(({ save }) => save());
  expect(showSuccessToast).toHaveBeenCalledWith('Segment created');
  expect(result.current.details.name).toBe('');
});

it('reports an invalid order number as a toast', async () => {
  const { run } = openDialog(whole);
  await run(({ save }) => save());
  expect(showErrorToast).toHaveBeenCalledWith('An order number is required between 0 and 1000');
  expect(answers.saveSegment).not.toHaveBeenCalled();
});
