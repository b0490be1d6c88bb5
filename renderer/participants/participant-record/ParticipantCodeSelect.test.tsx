import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { renderInPage } from '../../testing/renderInPage';
import { ParticipantCodeSelect } from './ParticipantCodeSelect';
import { emptyParticipantForm, type ParticipantForm } from './participantForm';

const options = ['Athletics', 'Trail Run'].map((name) => ({ code: name, label: name }));

function ClubField() {
  const [form, setForm] = useState<ParticipantForm>({ ...emptyParticipantForm, club: options[1]! });
  const change = (changes: Partial<ParticipantForm>) => setForm({ ...form, ...changes });
  // New data arrives as new objects.
  const state = { form: { ...form, club: { ...form.club! } }, change, problems: {}, customFields: [] };
  return <ParticipantCodeSelect state={state} name="club" label="Club" options={options} />;
}

it.each(['{Tab}', '{Enter}'])(
  'keeps the typed club while new data arrives, and when it is clicked after %s',
  async (key) => {
    const { rerender } = renderInPage(<ClubField />);
    const field = screen.getByLabelText<HTMLInputElement>('Club');
    await userEvent.type(field, 'Trail', { initialSelectionStart: 0, initialSelectionEnd: 9 });
    rerender(<ClubField />);
    await userEvent.keyboard(`s${key}`);
    await userEvent.click(field);
    await userEvent.tab();
    await userEvent.click(field);
    await userEvent.keyboard('{Enter}');
    expect(field.value).toBe('Trails');
  },
);
