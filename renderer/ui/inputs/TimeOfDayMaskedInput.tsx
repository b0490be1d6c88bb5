import { maskedInput } from './maskedInput';

/** The `inputComponent` of time fields: typed digits become HH:MM:SS. */
export const TimeOfDayMaskedInput = maskedInput('00:00:00');
