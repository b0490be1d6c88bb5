/** False in the web build and on live screens. */
export const isDesktopApp = import.meta.env.MODE !== 'web' && import.meta.env.MODE !== 'screens';
