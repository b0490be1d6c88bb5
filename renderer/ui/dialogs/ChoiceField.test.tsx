import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { renderInPage } from '../../testing/renderInPage';
import { ChoiceField } from './ChoiceField';

const options = [
  { label: 'Trial run', value: 'TRAIL_RUN' },
  { label: 'Triathlon', value: 'TRIATHLON' },
];

it('selects the typed choice when the field loses the focus', async () => {
  const onChange = vi.fn();
  renderInPage(<ChoiceField label="Sport" options={options} value={null} onChange={onChange} />);
  const user = userEvent.setup();
  const field = screen.getByLabelText('Sport');

  await user.click(field);
  expect(screen.getAllByRole('option')).toHaveLength(2);
  await user.tab();
  expect(onChange).not.toHaveBeenCalled();

  await user.type(field, 'triath');
  await user.tab();
  expect(onChange.mock.calls).toEqual([['TRIATHLON']]);

  await user.type(field, 'chess');
  await user.tab();
  expect(onChange).toHaveBeenCalledTimes(1);
});

it.each([
  ['5k', null],
  ['5k', '15K'],
  ['5k', '5K'],
  ['5', '5K'],
])('selects the race "5K" if the operator types "%s" over %j and presses Enter', async (typed, value) => {
  const onChange = vi.fn();
  const field = () => {
    const races = ['15K', '5K'].map((name) => ({ label: name, value: name }));
    return <ChoiceField label="Race" options={races} value={value} onChange={onChange} />;
  };
  const { rerender } = renderInPage(field());
  const selection = { initialSelectionStart: 0, initialSelectionEnd: 3 };
  await userEvent.type(screen.getByLabelText('Race'), typed, selection);
  // The typed text must stay in the field.
  rerender(field());
  await userEvent.keyboard('{Enter}');
  expect(onChange.mock.calls).toEqual(value === '5K' ? [] : [['5K']]);
});
