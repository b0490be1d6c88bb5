import type { ReactNode } from 'react';
import { NotificationProvider } from '../../data/live/notifications/NotificationProvider';
import { SubscriptionProvider } from '../../data/live/SubscriptionProvider';
import { useShowPassingNotification } from './passingNotifications';

interface SubscriptionsProps {
  /** Without it the cloud is not listened to. */
  company_api_token?: string;
  event_token: string;
  children: ReactNode;
}

/** What the backend and the cloud tell the workspace, with a notice for the passings that the event wants told. */
export function SubscriptionsWithNotices({
  company_api_token = '',
  event_token,
  children,
}: SubscriptionsProps) {
  const onPassings = useShowPassingNotification();
  return (
    <SubscriptionProvider event_token={event_token} onPassings={onPassings}>
      <NotificationProvider
        company_api_token={company_api_token}
        event_token={event_token}
        onPassings={onPassings}
      >
        {children}
      </NotificationProvider>
    </SubscriptionProvider>
  );
}
