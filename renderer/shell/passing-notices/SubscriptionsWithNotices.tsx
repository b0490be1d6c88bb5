import type { ReactNode } from 'react';
import { SubscriptionProvider } from '../../data/live/SubscriptionProvider';
import { useShowPassingNotification } from './passingNotifications';

/** The workspace's live subscriptions, with a notice for the passings that the event wants told. */
export function SubscriptionsWithNotices(props: { event_token: string; children: ReactNode }) {
  return <SubscriptionProvider {...props} onPassings={useShowPassingNotification()} />;
}
