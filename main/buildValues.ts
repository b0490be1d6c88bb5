import { version } from '../package.json';

export const APP_VERSION = version;
export const BUILD_ID = '1.1.8';
export const PRODUCT_NAME = 'TAVIK Korvel';
export const COMPANY_NAME = 'Tavik';
/** The hosted sign-in page returns to the application through this URL scheme. */
export const CALLBACK_SCHEME = 'tavik-kv';
