import { useEffect, type RefObject } from 'react';

/** Elements that handle typed letters and digits themselves. */
const HANDLES_TYPING =
  'input:not([type=checkbox]), textarea, [role=combobox], [role=menu], [role=listbox], [role=dialog]';

/** When the operator types while no field has the focus, moves the focus to the bib field. */
export function useStrayBibs(field: RefObject<HTMLInputElement | null>, isActive: boolean): void {
  useEffect(() => {
    if (!isActive) return;
    const focusField = ({ target, key, ctrlKey, metaKey, altKey }: KeyboardEvent) => {
      if (!/^[\p{L}\p{N}]$/u.test(key) || ctrlKey || metaKey || altKey) return;
      if (!(target as Element).closest(HANDLES_TYPING)) field.current?.focus();
    };
    window.addEventListener('keydown', focusField);
    return () => window.removeEventListener('keydown', focusField);
  }, [field, isActive]);
}
