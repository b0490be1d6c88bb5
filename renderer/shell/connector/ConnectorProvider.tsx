import { useEffect } from 'react';
import { useCloudOnline } from '../../data/cloudOnline';
import { connector, useConnectorView } from '../../data/connector/connector';
import { ConnectorApprovalDialog, ConnectorGrantDialog } from './connectorDialogs';

interface ConnectorProviderProps {
  authenticated: boolean;
  /** The account's organizations are loaded again when this ID token or the company changes. */
  authRevision: string;
  organizationRevision: string;
}

/** Updates the AI assistant's connection when the account changes, and shows its dialogs. */
export function ConnectorProvider({
  authenticated,
  authRevision,
  organizationRevision,
}: ConnectorProviderProps) {
  const online = useCloudOnline();
  const { dialog } = useConnectorView();

  useEffect(() => connector.reset, [authenticated, organizationRevision]);

  // While offline, the organisations that are already loaded are kept.
  useEffect(() => {
    const isKnown = connector.getSnapshot().organizations.length > 0;
    if (authenticated && (online || !isKnown)) void connector.discover();
  }, [authenticated, authRevision, organizationRevision, online]);

  // The operator grants access in a browser. The connection is refreshed when they return to this window.
  useEffect(() => {
    function refresh(): void {
      if (document.visibilityState !== 'visible') return;
      void (connector.getSnapshot().hasDiscoveryFailed ? connector.discover() : connector.refresh());
    }
    window.addEventListener('focus', refresh);
    document.addEventListener('visibilitychange', refresh);
    return () => {
      window.removeEventListener('focus', refresh);
      document.removeEventListener('visibilitychange', refresh);
    };
  }, []);

  if (!dialog) return null;
  return dialog.mode === 'approval' ? <ConnectorApprovalDialog /> : <ConnectorGrantDialog {...dialog} />;
}
