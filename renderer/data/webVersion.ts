/** The desktop application reports its own version. */
export const WEB_VERSION = '1.1.8';
