import { useEffect } from 'react';
import { useCloudOnline } from '../../data/cloudOnline';
import { connector, useConnectorView } from '../../data/connector/connector';
import { ConnectorApprovalDialog, ConnectorGrantDialog } from './connectorDialogs';

interface ConnectorProviderProps {
  authenticated: boolean;
  /** Another ID token, or another company, starts the discovery anew. */
  authRevision: string;
  organizationRevision: string;
}

/** Keeps the assistant's connection in step with the account, and shows the dialogs of the banner and the footer. */
export function ConnectorProvider({
  authenticated,
  authRevision,
  organizationRevision,
}: ConnectorProviderProps) {
  const online = useCloudOnline();
  const { dialog } = useConnectorView();

  useEffect(() => connector.forget, [authenticated, organizationRevision]);

  // Without a line there is nothing to discover: what is known stays until it comes back.
  useEffect(() => {
    const isKnown = connector.getSnapshot().organizations.length > 0;
    if (authenticated && (online || !isKnown)) void connector.discover();
  }, [authenticated, authRevision, organizationRevision, online]);

  // A grant is made in a browser: coming back from there shows it.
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
