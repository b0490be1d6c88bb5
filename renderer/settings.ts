import { readPageSettings } from '../settings/pageSettings';
import { readSettings } from '../settings/settings';

const handed = typeof document === 'undefined' ? {} : readPageSettings(document);

/** The settings of this page's build, with the overrides of the program that opened the page. */
export const settings = readSettings({ ...import.meta.env, ...handed });
