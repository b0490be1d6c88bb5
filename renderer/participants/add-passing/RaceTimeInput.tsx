import type { InputBaseComponentProps } from '@mui/material/InputBase';
import type { ChangeEvent, ComponentProps } from 'react';
import { selectOnFirstClick } from '../../ui/inputs/maskedInput';
import { maskRaceTimeInput } from './raceTimeText';

/** Inserts the separators and keeps the caret in place. */
export function RaceTimeInput(props: InputBaseComponentProps) {
  const { ref, timekeeping, name, onChange, ...input } = props as ComponentProps<'input'> & {
    timekeeping?: string;
  };
  const reportMasked = ({ currentTarget: field }: ChangeEvent<HTMLInputElement>) => {
    const masked = maskRaceTimeInput(field.value, timekeeping);
    const caret = maskRaceTimeInput(field.value.slice(0, field.selectionStart ?? undefined), timekeeping);
    field.value = masked;
    field.setSelectionRange(caret.length, caret.length);
    const change = { target: { name, value: masked } };
    onChange?.(change as ChangeEvent<HTMLInputElement>);
  };
  return (
    <input
      {...input}
      ref={ref}
      name={name}
      inputMode="numeric"
      onChange={reportMasked}
      onMouseDown={selectOnFirstClick}
    />
  );
}
