/*
 * Creates the connector store that the renderer shares and lets React components read its view,
 * rendering them again when the store reports a change.
 */
import { useSyncExternalStore } from 'react';
import { settings } from '../../settings';
import { ConnectorStore, type ConnectorView } from './ConnectorStore';
import { connectorTransport } from './connectorTransport';

/** `ConnectorProvider` keeps it in sync with the account. */
export const connector = new ConnectorStore(connectorTransport(), settings.connector);

export function useConnectorView(): ConnectorView {
  return useSyncExternalStore(connector.subscribe, connector.getSnapshot);
}
