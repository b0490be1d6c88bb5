import type { InputBaseComponentProps } from '@mui/material/InputBase';
import type { ChangeEvent, ComponentProps, MouseEvent } from 'react';
import { IMaskInput } from 'react-imask';

/** Creates an `inputComponent` that formats typed digits by a pattern such as "00.00.0000". */
export function maskedInput(mask: string) {
  return function MaskedInput({
    ref,
    name,
    value,
    onChange,
    defaultValue: _,
    ...input
  }: InputBaseComponentProps & Pick<ComponentProps<'input'>, 'ref' | 'name'>) {
    /** The library also calls this for the initial value, which the operator has not typed. */
    const reportText = (text: string, _mask: unknown, typing?: InputEvent) => {
      if (!typing) return;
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
        onMouseDown={selectOnFirstClick}
      />
    );
  };
}

/** The first click selects the whole text, and the next click places the cursor. */
export function selectOnFirstClick(event: MouseEvent<HTMLInputElement>): void {
  const field = event.currentTarget;
  if (document.activeElement === field) return;
  event.preventDefault();
  field.focus();
  field.select();
}
