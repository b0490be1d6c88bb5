import { maskedInput } from './maskedInput';

/** Formats typed digits as HH:MM:SS. */
export const TimeOfDayMaskedInput = maskedInput('00:00:00');
