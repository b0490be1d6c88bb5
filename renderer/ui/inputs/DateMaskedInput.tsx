import { maskedInput } from './maskedInput';

/** Formats typed digits as DD.MM.YYYY. */
export const DateMaskedInput = maskedInput('00.00.0000');
