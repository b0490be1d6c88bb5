/*
 * Tests the date mask inside a Material UI text field whose value is held in state, as in a real
 * form.
 */
import TextField from '@mui/material/TextField';
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { DateMaskedInput } from './DateMaskedInput';

it('formats typed digits as a date inside a text field', async () => {
  const changes: { name?: string; value: string }[] = [];
  const Field = () => {
    const [value, setValue] = useState('01');
    return (
      <TextField
        name="dob"
        value={value}
        onChange={(change) => {
          changes.push({ name: change.target.name, value: change.target.value });
          setValue(change.target.value);
        }}
        slotProps={{ input: { inputComponent: DateMaskedInput } }}
      />
    );
  };
  render(<Field />);
  const input = screen.getByRole('textbox') as HTMLInputElement;

  // The mask also reports the initial "01", but nobody typed it, so it must not reach `onChange`.
  expect(changes).toEqual([]);

  await userEvent.clear(input);
  // The "x" is dropped because the mask takes only digits, and the last 9 because all eight places
  // are filled.
  await userEvent.type(input, '1205x20249');
  expect(input.value).toBe('12.05.2024');
  expect(changes.at(-1)).toEqual({ name: 'dob', value: '12.05.2024' });
  expect(changes.map(({ value }) => value)).toContain('12.0');

  // After losing focus, the first click selects the whole text, so typing replaces the old date.
  input.blur();
  await userEvent.click(input);
  await userEvent.keyboard('3106');
  expect(input.value).toBe('31.06');
});
