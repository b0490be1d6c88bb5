import { maskedInput } from './maskedInput';

/** The `inputComponent` of date text fields: typed digits become DD.MM.YYYY. */
export const DateMaskedInput = maskedInput('00.00.0000');
