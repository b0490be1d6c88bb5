import { readSettings } from '../settings/settings';

/** The system's settings as this page was built with them. */
export const settings = readSettings(import.meta.env);
