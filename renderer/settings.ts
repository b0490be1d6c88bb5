import { readPageSettings } from '../settings/pageSettings';
import { readSettings } from '../settings/settings';

const handed = typeof document === 'undefined' ? {} : readPageSettings(document);

/** The system's settings as this page was built with them, and as the program that opened it overrides them. */
export const settings = readSettings({ ...import.meta.env, ...handed });
