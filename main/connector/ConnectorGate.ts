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

const LONGEST_LINK = 131_072;

interface ConnectorServices {
  state: MainProcessState;
  settings: Pick<Settings, 'connector' | 'userPool'>;
  /** The address that the main window was told to load. */
  pageUrl: string;
  log: { info: (...values: unknown[]) => void };
}

/** The page's only way to the service that links an AI assistant. Neither tokens nor bodies are kept or logged. */
export class ConnectorGate {
  private readonly pending = new Map<ConnectorOperation, AbortController>();

  constructor(private readonly services: ConnectorServices) {}

  /** Never fails: a failure is an answer too. */
  async answer(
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

  /** Such a link carries account data: it leads to the service's own page, or nowhere. */
  validateConnectorLink(sender: MessageSender, url: URL): void {
    this.assertTrustedSender(sender);
    const isOwn =
      url.href === `${this.services.settings.connector.baseUrl}/link${url.hash}` &&
      url.href.length <= LONGEST_LINK &&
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

  /** An ID token of this application's sign-in that has not expired; the service checks its signature. */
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

/** The log keeps codes only: other errors may carry a body. */
function reasonOf(error: unknown): string | undefined {
  const text = error instanceof Error ? error.message : '';
  return /^MCP_[A-Z_]+$/.test(text) ? text : undefined;
}
