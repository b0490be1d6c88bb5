import type { ReactNode } from 'react';
import { NotificationProvider } from '../../data/live/notifications/NotificationProvider';
import { SubscriptionProvider } from '../../data/live/SubscriptionProvider';
import { useShowPassingNotification } from './passingNotifications';

interface SubscriptionsProps {
  /** If omitted, the page does not subscribe to the cloud. */
  company_api_token?: string;
  event_token: string;
  children: ReactNode;
}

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
