import { maskedInput } from './maskedInput';

/** The `inputComponent` of fields for a date and time in UTC. Formats typed digits as YYYY-MM-DD HH:MM:SS. */
export const DateAndTimeMaskedInput = maskedInput('0000-00-00 00:00:00');
