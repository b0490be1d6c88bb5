import { maskedInput } from './maskedInput';

/** The `inputComponent` of date fields. Formats typed digits as DD.MM.YYYY. */
export const DateMaskedInput = maskedInput('00.00.0000');
