import { useTranslation } from 'react-i18next';
import { useRealmChange, useSubscription } from '../../data/live/SubscriptionProvider';
import { StatusFooter } from './StatusFooter';
import { buildStatusFooterProps } from './statusFooterProps';

interface StatusFooterContainerProps {
  /** True while the home page loads the company's events. */
  freshSyncPending?: boolean;
  /** True if the home page could not load the company's events. */
  freshSyncError?: boolean;
}

export function StatusFooterContainer({
  freshSyncPending = false,
  freshSyncError = false,
}: StatusFooterContainerProps) {
  const { t } = useTranslation();
  const { realmSyncStatus } = useSubscription();
  const realmChange = useRealmChange();
  return (
    <StatusFooter
      {...buildStatusFooterProps(realmSyncStatus, realmChange, t)}
      freshSyncPending={freshSyncPending}
      freshSyncError={freshSyncError}
    />
  );
}
