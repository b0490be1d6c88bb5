import { isDesktopApp } from '../runMode';

/** Subscription options for messages that only the local backend sends. Each message is handled once and not cached. */
export const LOCAL_MESSAGES = { skip: !isDesktopApp, ignoreResults: true, fetchPolicy: 'no-cache' } as const;
