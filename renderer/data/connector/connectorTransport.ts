import {
  ConnectorError,
  postConnectionsRequest,
  requireTokenShape,
} from '../../domain/contracts/connectorProtocol';
import { settings } from '../../settings';
import { desktopBridge } from '../desktopBridge';
import { isDesktopApp } from '../runMode';
import { getIdToken } from '../session/authSession';

const BRIDGE_MEMBERS = { bootstrap: 'mcpBootstrap', status: 'mcpStatus', revoke: 'mcpRevoke' } as const;

/** Sends a request with the account's token. The response is not checked. */
export type ConnectorTransport = (
  operation: keyof typeof BRIDGE_MEMBERS,
  body: Record<string, unknown>,
  signal: AbortSignal,
) => Promise<unknown>;

const overBridge: ConnectorTransport = async (operation, body, signal) => {
  const token = requireTokenShape(await getIdToken());
  // In the main process, each request aborts the previous one. An outdated request must not be sent.
  signal.throwIfAborted();
  const result = await desktopBridge![BRIDGE_MEMBERS[operation]]({ token, body });
  if (!result.ok) throw new ConnectorError(result.code, result.status);
  return result.value;
};

const overHttp: ConnectorTransport = async (operation, body, signal) =>
  postConnectionsRequest(fetch, settings.connector, { operation, token: await getIdToken(), body, signal });

/** Null on a web page from another origin, because such a page must not call the service. */
export function connectorTransport(): ConnectorTransport | null {
  if (isDesktopApp) return desktopBridge ? overBridge : null;
  return window.location.origin === settings.webOrigin ? overHttp : null;
}
