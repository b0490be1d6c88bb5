import { isDesktopApp } from '../runMode';

/** How messages are followed that only the local backend sends: each is handled as it comes, none is kept. */
export const LOCAL_MESSAGES = { skip: !isDesktopApp, ignoreResults: true, fetchPolicy: 'no-cache' } as const;
