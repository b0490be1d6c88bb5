/*
 * Tests the pure functions behind the checkpoint form: the messages for invalid input, the
 * conversion to request input and the conversion of a stored checkpoint to form values. Each case
 * starts from one valid set of details and changes only what it examines.
 */
import { describe, expect, it } from 'vitest';
import {
  checkpointDetails,
  checkpointProblems,
  newCheckpointDetails,
  toCheckpointInput,
} from './checkpointModel';

/**
 * Must stay valid, because the first case expects no messages from it unchanged.
 */
const good = { ...newCheckpointDetails, checkpointName: 'Bridge' };
/**
 * Messages come in the key order of the object from checkpointProblems, so a case with two errors
 * must list them in that order.
 */
const problemsOf = (change: object) =>
  Object.values(checkpointProblems({ ...good, ...change })).filter((problem) => problem !== '');

describe('checkpoint form', () => {
  // '   a' passes because spaces count towards the length, while four spaces alone count as no
  // name. '0x1F' must fail although Number would read it as 31.
  it.each([
    [{}, []],
    [{ checkpointName: '    ' }, ['A name for the checkpoint is required']],
    [{ checkpointName: '   a' }, []],
    [{ checkpointName: 'ab' }, ['Checkpoint name must have at least 3 letters']],
    [{ checkpointName: 'x'.repeat(16) }, ['Checkpoint name cannot exceed 15 letters']],
    [{ bounce_time: '' }, ['Bounce time is required']],
    [{ bounce_time: '0' }, ['Bounce time must be between 1 and 3600 seconds']],
    [{ bounce_time: '3600' }, []],
    [{ bounce_time: '3601' }, ['Bounce time must be between 1 and 3600 seconds']],
    [{ latitude: '40,4168' }, ['Latitude must be a number']],
    [{ latitude: '40.4168 N' }, ['Latitude must be a number']],
    [{ latitude: '-40.4168', longitude: ' ' }, []],
    [
      { checkpointName: '', longitude: '0x1F' },
      ['A name for the checkpoint is required', 'Longitude must be a number'],
    ],
  ])('reports an error for each invalid field: %o → %o', (change, problems) => {
    expect(problemsOf(change)).toEqual(problems);
  });

  // A longitude of one space must become null, as Number(' ') would give 0. The name keeps its
  // leading space.
  it('sends coordinates as numbers', () => {
    const typed = { ...good, checkpointName: ' Bridge', latitude: '40.4168', longitude: ' ' };
    expect(toCheckpointInput(typed)).toEqual({
      name: ' Bridge',
      bounce_time: 60,
      show_notifications: true,
      latitude: 40.4168,
      longitude: null,
    });
  });

  // A latitude of 0 is a real position and must appear as '0'. The missing bounce time takes the
  // default of 60.
  it('shows the values of the stored checkpoint', () => {
    const stored = { checkpoint_token: 'C', name: 'Bridge', latitude: 0, longitude: null };
    expect(checkpointDetails(stored)).toEqual({ ...good, latitude: '0', longitude: '' });
    expect(checkpointDetails({ ...stored, show_notifications: false }).show_notifications).toBe(false);
  });
});
