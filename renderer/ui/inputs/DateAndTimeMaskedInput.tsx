import { maskedInput } from './maskedInput';

/** The `inputComponent` of fields for a moment in UTC: typed digits become YYYY-MM-DD HH:MM:SS. */
export const DateAndTimeMaskedInput = maskedInput('0000-00-00 00:00:00');
