/** The version shown in a web browser. The desktop application reports its own. */
export const WEB_VERSION = '1.1.8';
