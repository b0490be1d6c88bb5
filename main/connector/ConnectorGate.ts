import {
  ConnectorError,
  postConnectionsRequest,
  requireFields,
  requireObject,
  requireTokenShape,
  type ConnectorOperation,
} from '../../renderer/domain/contracts/connectorProtocol';
import type { Settings } from '../../settings/settings';
import { isSafeAddress, readClaims } from '../accounts/verifyAccountIdentity';
import type { ConnectorResult } from '../bridge/records';
import { usableWindow, type MainProcessState } from '../MainProcessState';
import type { MessageSender } from '../shell/DesktopShell';

const MAX_LINK_LENGTH = 131_072;

interface ConnectorServices {
  state: MainProcessState;
  settings: Pick<Settings, 'connector' | 'userPool'>;
  pageUrl: string;
  log: { info: (...values: unknown[]) => void };
}

/**
 * The page's only access to the service that links an AI assistant. Tokens and request bodies are neither stored nor
 * logged.
 */
export class ConnectorGate {
  private readonly pending = new Map<ConnectorOperation, AbortController>();

  constructor(private readonly services: ConnectorServices) {}

  /** Never rejects, because a failure is part of the result. */
  async handleRequest(
    operation: ConnectorOperation,
    sender: MessageSender,
    payload: unknown,
  ): Promise<ConnectorResult> {
    const { log } = this.services;
    try {
      const value = await this.send(operation, sender, payload);
      log.info('[mcp-metadata]', { operation, code: 'MCP_METADATA_OK', status: 200 });
      return { ok: true, value };
    } catch (error) {
      const { code, status } =
        error instanceof ConnectorError ? error : new ConnectorError('MCP_REQUEST_REJECTED');
      log.info('[mcp-metadata]', { operation, code, status, reason: reasonOf(error) });
      return { ok: false, code, status };
    }
  }

  /** Throws unless the link leads to the service's own page, because such links carry account data. */
  validateConnectorLink(sender: MessageSender, url: URL): void {
    this.assertTrustedSender(sender);
    const isOwn =
      url.href === `${this.services.settings.connector.baseUrl}/link${url.hash}` &&
      url.href.length <= MAX_LINK_LENGTH &&
      /^#tvk-(review|context)=[\w-]+$/.test(url.hash);
    if (!isOwn) throw new ConnectorError('MCP_INVALID_LINK');
  }

  private async send(
    operation: ConnectorOperation,
    sender: MessageSender,
    payload: unknown,
  ): Promise<unknown> {
    const { connector } = this.services.settings;
    this.assertTrustedSender(sender);
    const request = requireObject(payload);
    requireFields(request, ['token', 'body']);
    const token = this.requireOwnToken(request.token);
    const isOrigin =
      isSafeAddress(connector.baseUrl) && new URL(connector.baseUrl).origin === connector.baseUrl;
    if (!isOrigin) throw new Error('MCP_INVALID_DESTINATION');

    if (operation === 'revoke' && this.pending.has(operation))
      throw new ConnectorError('MCP_MUTATION_PENDING');
    this.pending.get(operation)?.abort();
    const own = new AbortController();
    this.pending.set(operation, own);
    try {
      const value = await postConnectionsRequest(fetch, connector, {
        operation,
        token,
        body: request.body,
        signal: own.signal,
      });
      if (sender.window !== usableWindow(this.services.state))
        throw new ConnectorError('MCP_UNTRUSTED_SENDER');
      return value;
    } finally {
      if (this.pending.get(operation) === own) this.pending.delete(operation);
    }
  }

  private assertTrustedSender({ window, frame }: MessageSender): void {
    const { state, pageUrl } = this.services;
    const isOwnPage = window === usableWindow(state) && frame.parentId === null && frame.url === pageUrl;
    if (!isOwnPage) throw new Error('MCP_UNTRUSTED_SENDER');
  }

  /** Throws unless this is an unexpired ID token of this application's sign-in. The service checks its signature. */
  private requireOwnToken(value: unknown): string {
    const token = requireTokenShape(value);
    const { issuer, clientId } = this.services.settings.userPool;
    const { iss, aud, token_use, sub, exp } = readClaims(token);
    const isOwn =
      iss === issuer && aud === clientId && token_use === 'id' && typeof sub === 'string' && sub !== '';
    const isCurrent = Number.isSafeInteger(exp) && Number(exp) * 1000 > Date.now();
    if (!isOwn || !isCurrent) throw new ConnectorError('MCP_AUTH_REQUIRED', 401);
    return token;
  }
}

/** Only codes are logged, because other error messages may contain a request body. */
function reasonOf(error: unknown): string | undefined {
  const text = error instanceof Error ? error.message : '';
  return /^MCP_[A-Z_]+$/.test(text) ? text : undefined;
}
