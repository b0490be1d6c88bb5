/*
 * Builds, checks and sends the requests, and turns each failure into a ConnectorError with a code.
 * postConnectionsRequest checks the token and the body before anything is sent, then limits the
 * time and the size of the exchange. It returns parsed JSON of unknown shape, which the caller
 * still has to validate. The require functions and the context functions also serve for checking
 * responses.
 */
import { isRecord } from '../formats/isRecord';
import { readLimitedText } from '../formats/limitedText';

/*
 * Requests to the service that links an AI assistant to an account. The main process and the web page both send them.
 */

export interface ConnectorEnvironment {
  baseUrl: string;
  clientId: string;
}

export const CONNECTIONS_PATHS = {
  bootstrap: '/tvk/connections/bootstrap',
  status: '/tvk/connections/status',
  options: '/tvk/connections/options',
  revoke: '/tvk/connections/revoke-context',
};
export type ConnectorOperation = keyof typeof CONNECTIONS_PATHS;

const CONNECTOR_TIMEOUT_MS = 20_000;
const MAX_REQUEST_BYTES = 65_536;
const MAX_RESPONSE_BYTES = 1_048_576;

/** An error whose message is an error code. Operators never see this message. */
export class ConnectorError extends Error {
  /**
   * The status is an HTTP status code and is left out where none applies, such as for a timeout.
   */
  constructor(
    readonly code: string,
    readonly status?: number,
  ) {
    super(code);
  }
}

/**
 * This order defines the key in connectionContextKey, and the list also defines which fields a
 * context must have.
 */
const CONTEXT_FIELDS = ['subjectId', 'clientId', 'organizationId', 'resourceId', 'environmentId'] as const;
export type ConnectionContext = Record<(typeof CONTEXT_FIELDS)[number], string>;

export function connectionContext(
  subjectId: string,
  organizationId: string,
  { baseUrl, clientId }: ConnectorEnvironment,
): ConnectionContext {
  return { subjectId, clientId, organizationId, resourceId: `${baseUrl}/mcp`, environmentId: 'prod' };
}

/**
 * Two contexts are equal if their keys are equal. Reading the fields in a fixed order makes the
 * key independent of the property order, and JSON quoting keeps values with commas apart. A
 * missing context gives an empty string.
 */
export const connectionContextKey = (context: ConnectionContext | null | undefined): string =>
  context ? JSON.stringify(CONTEXT_FIELDS.map((name) => context[name])) : '';

export function requireObject(value: unknown): Record<string, unknown> {
  if (!isRecord(value)) throw new ConnectorError('MCP_INVALID_RESPONSE');
  return value;
}

/**
 * Text of nothing but spaces is rejected, but accepted text is returned untrimmed.
 */
export function requireText(value: unknown, maxLength = 2048): string {
  if (typeof value !== 'string' || !value.trim() || value.length > maxLength)
    throw new ConnectorError('MCP_INVALID_RESPONSE');
  return value;
}

/**
 * Demands exactly these fields. As the names are distinct, an equal count together with the
 * presence of each name rules out extra fields.
 */
export function requireFields(record: object, names: readonly string[], code = 'MCP_INVALID_REQUEST'): void {
  const own = Object.keys(record);
  if (own.length !== names.length || !names.every((name) => own.includes(name)))
    throw new ConnectorError(code);
}

/**
 * Checks the form only: three parts joined by dots, as in a JWT. The pattern also excludes spaces
 * and line breaks, which must not get into the authorization header.
 */
export function requireTokenShape(token: unknown): string {
  const isToken =
    typeof token === 'string' && token.length <= 16_384 && /^[\w-]+\.[\w-]+\.[\w-]+$/.test(token);
  if (!isToken) throw new ConnectorError('MCP_AUTH_REQUIRED', 401);
  return token;
}

export function validateConnectionContext(
  value: unknown,
  environment: ConnectorEnvironment,
): ConnectionContext {
  const record = requireObject(value);
  requireFields(record, CONTEXT_FIELDS, 'MCP_CONTEXT_MISMATCH');
  for (const name of CONTEXT_FIELDS) requireText(record[name], 1024);
  const context = record as ConnectionContext;
  // Rebuilds the context from its subject and organization, the two fields that may vary. The
  // other three must equal the values of this environment, so a context with another clientId is
  // rejected.
  const own = connectionContext(context.subjectId, context.organizationId, environment);
  if (connectionContextKey(own) !== connectionContextKey(context))
    throw new ConnectorError('MCP_ENVIRONMENT_MISMATCH');
  return context;
}

/** Returns the body to send, with exactly the fields of the operation. */
export function validateConnectorRequest(
  operation: ConnectorOperation,
  payload: unknown,
  environment: ConnectorEnvironment,
): { context?: ConnectionContext; grantId?: string; confirmed?: true } {
  const body = requireObject(payload);
  if (operation === 'bootstrap') {
    requireFields(body, []);
    return {};
  }
  // The other operations all act on a context, so it is validated before the branches split.
  const context = validateConnectionContext(body.context, environment);
  if (operation !== 'revoke') {
    requireFields(body, ['context']);
    return { context };
  }
  requireFields(body, ['context', 'grantId', 'confirmed']);
  // Revoking needs the literal true; a truthy value such as 1 or "true" is rejected.
  if (body.confirmed !== true) throw new ConnectorError('MCP_INVALID_REQUEST');
  return { context, grantId: requireText(body.grantId, 1024), confirmed: true };
}

export interface ConnectorCall {
  operation: ConnectorOperation;
  token: unknown;
  body: unknown;
  signal: AbortSignal;
}

export async function postConnectionsRequest(
  send: typeof fetch,
  environment: ConnectorEnvironment,
  { operation, token, body: payload, signal }: ConnectorCall,
  timeoutMs = CONNECTOR_TIMEOUT_MS,
): Promise<unknown> {
  const authorization = `Bearer ${requireTokenShape(token)}`;
  const body = JSON.stringify(validateConnectorRequest(operation, payload, environment));
  // Counts UTF-8 bytes, since the string length would be too low for text with accents: "é" is one
  // character but two bytes.
  if (new TextEncoder().encode(body).length > MAX_REQUEST_BYTES)
    throw new ConnectorError('MCP_REQUEST_TOO_LARGE', 413);

  // Kept in its own variable, because the catch block has to tell a timeout from an abort by the
  // caller. The combined signal also covers reading the body.
  const timeout = AbortSignal.timeout(timeoutMs);
  try {
    const response = await send(environment.baseUrl + CONNECTIONS_PATHS[operation], {
      method: 'POST',
      headers: { 'content-type': 'application/json', accept: 'application/json', authorization },
      body,
      credentials: 'omit',
      referrerPolicy: 'no-referrer',
      redirect: 'error',
      signal: AbortSignal.any([signal, timeout]),
    });
    if (response.status !== 200) throw new ConnectorError('MCP_HTTP_ERROR', response.status);
    const text = await readLimitedText(response, MAX_RESPONSE_BYTES);
    if (text === null) throw new ConnectorError('MCP_RESPONSE_TOO_LARGE', 413);
    return JSON.parse(text);
  } catch (error) {
    // The order matters. Own errors keep their code, and a SyntaxError comes from JSON.parse.
    // Abort by the caller is tested before the timeout, so it wins if both have happened by then.
    if (error instanceof ConnectorError) throw error;
    if (error instanceof SyntaxError) throw new ConnectorError('MCP_INVALID_RESPONSE');
    if (signal.aborted) throw new ConnectorError('MCP_ABORTED');
    throw new ConnectorError(timeout.aborted ? 'MCP_TIMEOUT' : 'MCP_NETWORK_ERROR');
  }
}
