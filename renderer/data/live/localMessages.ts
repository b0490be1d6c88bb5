import { isDesktopApp } from '../runMode';

/** For messages that only the local backend sends. */
export const LOCAL_MESSAGES = { skip: !isDesktopApp, ignoreResults: true, fetchPolicy: 'no-cache' } as const;
