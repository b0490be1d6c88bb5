import type { InputBaseComponentProps } from '@mui/material/InputBase';
import type { ChangeEvent } from 'react';
import { IMaskInput } from 'react-imask';

/** Makes the `inputComponent` of text fields whose digits fall into a pattern, such as "00.00.0000". */
export function maskedInput(mask: string) {
  return function MaskedInput({
    ref,
    name,
    value,
    onChange,
    defaultValue: _,
    ...input
  }: InputBaseComponentProps) {
    const reportText = (text: string) => {
      const change = { target: { name, value: text } };
      onChange?.(change as ChangeEvent<HTMLInputElement>);
    };
    return (
      <IMaskInput
        {...input}
        inputRef={ref}
        name={name}
        mask={mask}
        overwrite
        value={String(value ?? '')}
        onAccept={reportText}
      />
    );
  };
}
