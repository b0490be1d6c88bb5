import { maskedInput } from './maskedInput';

/** Formats typed digits as YYYY-MM-DD HH:MM:SS, in UTC. */
export const DateAndTimeMaskedInput = maskedInput('0000-00-00 00:00:00');
