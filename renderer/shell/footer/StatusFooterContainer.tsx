import { useRealmChange, useSubscription } from '../../data/live/SubscriptionProvider';
import { StatusFooter } from './StatusFooter';
import { buildStatusFooterProps } from './statusFooterProps';

interface StatusFooterContainerProps {
  /** The home screen is loading the company's events. */
  freshSyncPending?: boolean;
  /** That loading failed. */
  freshSyncError?: boolean;
}

/** The bar along the bottom of the window, for the home screen and the event workspace. */
export function StatusFooterContainer({
  freshSyncPending = false,
  freshSyncError = false,
}: StatusFooterContainerProps) {
  const { realmSyncStatus } = useSubscription();
  const realmChange = useRealmChange();
  return (
    <StatusFooter
      {...buildStatusFooterProps(realmSyncStatus, realmChange)}
      freshSyncPending={freshSyncPending}
      freshSyncError={freshSyncError}
    />
  );
}
