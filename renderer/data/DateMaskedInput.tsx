/*
 * Adapts a masked text input to the interface that Material UI expects of an input component.
 */
import type { InputBaseComponentProps } from '@mui/material/InputBase';
import type { ChangeEvent } from 'react';
import { IMaskInput } from 'react-imask';

/** The `inputComponent` of date text fields: typed digits become DD.MM.YYYY. */
export function DateMaskedInput({
  ref,
  name,
  value,
  onChange,
  defaultValue: _,
  ...input
}: InputBaseComponentProps) {
  const reportText = (text: string) => {
    // Handlers receive only `target.name` and `target.value`; this is not a real DOM event and has
    // no methods such as `preventDefault`.
    const change = { target: { name, value: text } };
    onChange?.(change as ChangeEvent<HTMLInputElement>);
  };
  return (
    <IMaskInput
      {...input}
      inputRef={ref}
      name={name}
      mask="00.00.0000"
      overwrite
      value={String(value ?? '')}
      onAccept={reportText}
    />
  );
}
