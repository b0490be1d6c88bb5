/** The version that the page names in a web browser; the desktop application knows its own. */
export const WEB_VERSION = '1.1.8';
