/*
 * Turns unknown JSON into typed answers by checking each field that is used, and throws a
 * ConnectorError at the first broken rule. parseBootstrap supplies the contexts; parseStatus and
 * requireRevoked take the requested context and demand that the answer repeats it. This keeps an
 * answer for one organization from being applied to another. The small helpers at the top throw
 * too, so the parsers need no error branches of their own.
 */
import {
  connectionContextKey,
  ConnectorError,
  requireObject,
  requireText,
  validateConnectionContext,
  type ConnectionContext,
  type ConnectorEnvironment,
} from './connectorProtocol';

/* Checks the responses of the connector's service. A response that breaks any rule is rejected as a whole. */

export const CONNECTOR_PERMISSIONS = [
  'read_data',
  'manage_participants',
  'configure_event',
  'manage_cloud_devices',
] as const;
const DURATIONS = ['24h', '7d', '30d'] as const;

export interface ConnectorOrganization {
  context: ConnectionContext;
  organizationName: string;
}

/**
 * Derived from the parser, so a field added to its result appears in the type as well.
 */
export type ConnectorGrant = ReturnType<typeof parseConnectorGrant>;

/** The service omits these fields if it does not report whether the account can be linked. */
interface AccountMetadata {
  accountEmail?: string;
  canLink?: boolean;
}

/**
 * The grant is present for "linked" and "expired", and absent for "unlinked".
 */
export interface ConnectorStatusAnswer extends AccountMetadata {
  kind: 'unlinked' | 'linked' | 'expired';
  grant?: ConnectorGrant;
}

/**
 * The assertion signature narrows types: after the call, the compiler treats the condition as
 * true.
 */
function check(holds: boolean): asserts holds {
  if (!holds) throw new ConnectorError('MCP_INVALID_RESPONSE');
}

function requireTimestamp(value: unknown): string {
  const text = requireText(value, 64);
  // The pattern demands a time zone, without which the time would be read as local. Date.parse
  // then rejects impossible values that fit the pattern, such as month 13.
  check(/^\d{4}-\d{2}-\d{2}T.*(Z|[+-]\d{2}:\d{2})$/.test(text) && !Number.isNaN(Date.parse(text)));
  return text;
}

function requireRecords(value: unknown): Record<string, unknown>[] {
  // The length is checked before the entries are, so an oversized list is rejected without going
  // through it.
  check(Array.isArray(value) && value.length <= 2000);
  return value.map(requireObject);
}

function requireOneOf<Word extends string>(value: unknown, words: readonly Word[]): Word {
  // Returns the entry of the list instead of the input, which gives the result its literal type
  // without a cast.
  const word = words.find((each) => each === value);
  check(word !== undefined);
  return word;
}

const requireDistinct = (keys: readonly string[]) => check(new Set(keys).size === keys.length);

function requireSameContext(
  value: unknown,
  requested: ConnectionContext,
  environment: ConnectorEnvironment,
): void {
  // Validation comes first, so a malformed context or one of another environment fails with its
  // own code before the comparison.
  const isSame =
    connectionContextKey(validateConnectionContext(value, environment)) === connectionContextKey(requested);
  if (!isSame) throw new ConnectorError('MCP_CONTEXT_MISMATCH');
}

function parseAccountMetadata({ accountEmail, canLink }: Record<string, unknown>): AccountMetadata {
  // Both fields or neither: canLink without an email address is rejected, and so is an address
  // without canLink.
  if (accountEmail === undefined && canLink === undefined) return {};
  check(typeof canLink === 'boolean');
  return { accountEmail: requireText(accountEmail, 256), canLink };
}

/** Returns the organizations that the account can connect to the assistant. */
export function parseBootstrap(value: unknown, environment: ConnectorEnvironment): ConnectorOrganization[] {
  const answer = requireObject(value);
  requireTimestamp(answer.serverTime);
  const organizations = requireRecords(answer.contexts).map((entry) => ({
    context: validateConnectionContext(entry.context, environment),
    organizationName: requireText(entry.organizationName),
  }));
  // A context identifies its organization in the list, so a duplicate would make the choice
  // ambiguous.
  requireDistinct(organizations.map(({ context }) => connectionContextKey(context)));
  // Checked although the result leaves these values out, because a faulty part makes the whole
  // answer invalid.
  requireText(answer.applicationName);
  parseAccountMetadata(answer);
  return organizations;
}

export function parseStatus(
  value: unknown,
  requested: ConnectionContext,
  environment: ConnectorEnvironment,
): ConnectorStatusAnswer {
  const answer = requireObject(value);
  requireSameContext(answer.context, requested, environment);
  requireTimestamp(answer.serverTime);
  const account = parseAccountMetadata(answer);
  const kind = requireOneOf(answer.status, ['unlinked', 'linked', 'expired']);
  // An expired connection must still carry its grant, so its details can be shown.
  if (kind !== 'unlinked')
    return { kind, grant: parseConnectorGrant(answer.grant, requested, environment), ...account };
  // The loose comparison accepts both null and a field that was left out.
  check(answer.grant == null);
  return { kind, ...account };
}

function parseConnectorGrant(
  value: unknown,
  requested: ConnectionContext,
  environment: ConnectorEnvironment,
) {
  const grant = requireObject(value);
  requireSameContext(grant.context, requested, environment);
  const scope = parseScope(requireObject(grant.scope));
  const permissions = requireRecords(grant.permissions).map((permission) => {
    // Access and label are checked but not returned; the permission is reduced to its known id. An
    // unknown id rejects the grant instead of being skipped.
    requireOneOf(permission.access, ['read', 'write']);
    requireText(permission.label);
    return requireOneOf(permission.id, CONNECTOR_PERMISSIONS);
  });
  // A grant that permits nothing is invalid.
  check(permissions.length > 0);
  if (grant.notice) requireText(grant.notice, 4096);
  return {
    id: requireText(grant.id, 1024),
    applicationName: requireText(grant.applicationName),
    organizationName: requireText(grant.organizationName),
    scope,
    permissions,
    consentDuration: requireOneOf(grant.consentDuration, DURATIONS),
    expiresAt: requireTimestamp(grant.expiresAt),
  };
}

function parseScope({ mode, events: listed, consentedEventCount: count }: Record<string, unknown>) {
  const id = requireOneOf(mode, ['all', 'selected']);
  const events = requireRecords(listed);
  requireDistinct(events.map((event) => requireText(event.id, 256)));
  // With "all", no events are listed and the count must be null. With "selected", the count may
  // exceed the list: 3 listed events with a count of 5 pass, but a count of 2 fails.
  if (id === 'all') check(events.length === 0 && count === null);
  else check(Number.isSafeInteger(count) && Number(count) >= events.length);
  return { id, eventNames: events.map((event) => requireText(event.name)) };
}

export function requireRevoked(
  value: unknown,
  requested: ConnectionContext,
  grantId: string,
  environment: ConnectorEnvironment,
): void {
  const answer = requireObject(value);
  requireSameContext(answer.context, requested, environment);
  // Has its own code, because a well-formed answer for another grant or with another status does
  // not prove that this grant was revoked.
  if (answer.grantId !== grantId || answer.status !== 'revoked')
    throw new ConnectorError('MCP_REVOKE_UNCONFIRMED');
}
