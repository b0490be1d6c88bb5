import { version } from '../package.json';

/** Values that are fixed when the application is built. */
export const APP_VERSION = version;
export const BUILD_ID = '1.1.8';
export const PRODUCT_NAME = 'TAVIK Korvel';
export const COMPANY_NAME = 'Tavik';
/** The hosted sign-in page returns to the application through an address of this scheme. */
export const CALLBACK_SCHEME = 'tavik-kv';
