import { maskedInput } from './maskedInput';

/** The `inputComponent` of time fields. Formats typed digits as HH:MM:SS. */
export const TimeOfDayMaskedInput = maskedInput('00:00:00');
