/*
 * Types a note into the quick actions while saving fails, then while it succeeds, and checks what
 * the note's field holds. `Shown` stands in for the backend: it keeps the stored note in its state
 * and changes it only if `answer` is true.
 */
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, expect, it } from 'vitest';
import { renderInPage } from '../../testing/renderInPage';
import type { ParticipantChanges } from '../participant-record/useParticipantChanges';
import { ParticipantQuickActions } from './ParticipantQuickActions';

afterEach(cleanup);

it('keeps the typed note if saving fails', async () => {
  // Read at the time of each save, so the test can switch the result without rendering again.
  let answer = false;
  let store: (note: string) => void;
  function Shown() {
    const [status_reason, setNote] = useState('');
    store = setNote;
    const saveNote = async (note: string) => {
      if (answer) setNote(note);
      return answer;
    };
    const changes = { applied: { status: 'DNF', status_reason }, saveNote };
    return <ParticipantQuickActions isNarrow changes={changes as unknown as ParticipantChanges} />;
  }
  renderInPage(<Shown />);
  const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }));
  const note = () => screen.queryByLabelText('Participant note');

  await press('Add note');
  await userEvent.keyboard('late');
  await press('Save');
  expect(note()).toHaveProperty('value', 'late');
  answer = true;
  await press('Save');
  await waitFor(() => expect(note()).toBeNull());
  // The note is emptied from outside the editor. The text typed earlier must not come back when
  // the editor opens again.
  act(() => store(''));
  await press('Add note');
  expect(note()).toHaveProperty('value', '');
});
