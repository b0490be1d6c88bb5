import { version } from '../package.json';

/** Values that are fixed at build time. */
export const APP_VERSION = version;
export const BUILD_ID = '1.1.8';
export const PRODUCT_NAME = 'TAVIK Korvel';
export const COMPANY_NAME = 'Tavik';
/** URL scheme through which the hosted sign-in page returns to the application. */
export const CALLBACK_SCHEME = 'tavik-kv';
