/*
 * Lets a signed-in user grant an AI assistant access to their account, and lets the application
 * query or revoke that grant. The `/link` page writes the grant, while the POST routes read or
 * delete it after they have checked the caller's ID token and context. Both sides meet in the
 * `assistant_grants` table, which has one row for each email address. An expired grant stays in
 * the table until it is replaced or revoked.
 */
import { createHash, randomUUID } from 'node:crypto';
import { DAY } from '../../renderer/domain/formats/calendar';
import { CONNECTOR_PERMISSIONS } from '../../renderer/domain/contracts/connectorResponses';
import {
  connectionContext,
  connectionContextKey,
  CONNECTIONS_PATHS,
  validateConnectorRequest,
  type ConnectionContext,
  type ConnectorOperation,
} from '../../renderer/domain/contracts/connectorProtocol';
import type { Cloud, CloudService } from '../cloudService';
import { alertHtml, sendHtmlPage } from '../server/htmlPage';
import { readBody, sendJson, type Exchange } from '../server/http';
import { signedInPage, type Visit } from '../user-pool/signedInPage';

const TITLE = 'Link an assistant';
/**
 * Spread into the answers and grant records as fixed text, whatever the caller's company is.
 */
const NAMES = { applicationName: 'ChatGPT', organizationName: 'Unnamed organization' };
/**
 * The keys serve as the choices in the form, the durations in the "options" answer and the stored
 * value. A new entry therefore appears in all three.
 */
const DAYS_OF_DURATION = new Map([
  ['24h', 1],
  ['7d', 7],
  ['30d', 30],
]);

interface StoredGrant {
  id: string;
  /** Separated by blanks. */
  permissions: string;
  duration: string;
  /**
   * ISO time in UTC as written by `toISOString`, so that comparing two values as text also
   * compares them in time.
   */
  expires_at: string;
}

/**
 * For example, "read_data" becomes "read data".
 */
const labelOf = (permission: string) => permission.replaceAll('_', ' ');

/**
 * Turns a row into the shape that the application receives. "read_data" is the one permission
 * reported as read access, so a newly added permission counts as write access unless this rule
 * changes. The inner `id` is a permission and hides the grant's `id`.
 */
function grantRecord({ id, permissions, duration, expires_at }: StoredGrant, context: ConnectionContext) {
  return {
    id,
    context,
    ...NAMES,
    scope: { mode: 'all', events: [], consentedEventCount: null },
    permissions: permissions
      .split(' ')
      .map((id) => ({ id, label: labelOf(id), access: id === 'read_data' ? 'read' : 'write' })),
    consentDuration: duration,
    expiresAt: expires_at,
  };
}

/** Links accounts to an AI assistant, with one grant for each account. No assistant runs here. */
export function createConnections(cloud: Cloud): CloudService {
  const { database, tokens, accounts, settings } = cloud;
  // The primary key on the email is what makes REPLACE in `consent` overwrite an earlier grant.
  // That statement lists its values by position, so it depends on this column order.
  database.exec(`CREATE TABLE IF NOT EXISTS assistant_grants (
    email TEXT PRIMARY KEY, id TEXT NOT NULL, permissions TEXT NOT NULL, duration TEXT NOT NULL, expires_at TEXT NOT NULL
  )`);

  // Builds the answer for a caller whose context has already been checked. Null means that there
  // was nothing to revoke, and `serve` turns it into a 404. An operation not named in the
  // conditions gets the link status.
  function contentOf(
    operation: ConnectorOperation,
    email: string,
    context: ConnectionContext,
    grantId?: string,
  ): object | null {
    const account = { serverTime: new Date().toISOString(), accountEmail: email, canLink: true };
    if (operation === 'bootstrap') return { ...account, ...NAMES, contexts: [{ context, ...NAMES }] };
    if (operation === 'options')
      return {
        ...account,
        context,
        permissions: CONNECTOR_PERMISSIONS,
        durations: [...DAYS_OF_DURATION.keys()],
      };
    if (operation === 'revoke') {
      // Matching the email as well as the ID keeps a caller from revoking another account's grant.
      // The ID of a grant that has since been replaced matches nothing.
      const { changes } = database
        .prepare('DELETE FROM assistant_grants WHERE email = ? AND id = ?')
        .run(email, grantId);
      return changes > 0 ? { context, grantId, status: 'revoked' } : null;
    }
    const grant = database.prepare('SELECT * FROM assistant_grants WHERE email = ?').get(email) as
      StoredGrant | undefined;
    if (!grant) return { ...account, context, status: 'unlinked' };
    // A grant that expires at exactly the server time counts as expired. Its record is still
    // returned, so the application can show what had been granted.
    const status = grant.expires_at > account.serverTime ? 'linked' : 'expired';
    return { ...account, context, status, grant: grantRecord(grant, context) };
  }

  // The checks go from identity (401) to the body (400), the company and then the context (403),
  // so the table is reached only after all of them.
  async function serve(operation: ConnectorOperation, { request, response }: Exchange) {
    const caller = await tokens.verifyIdToken(request.headers.authorization?.replace(/^Bearer /, '') ?? '');
    if (!caller) return sendJson(response, 401, {});
    // A body that can't be read, isn't JSON or fails validation ends up as null here, and gets the
    // same 400.
    const body = await readBody(request)
      .then((text) => validateConnectorRequest(operation, JSON.parse(text), settings.connector))
      .catch(() => null);
    if (!body) return sendJson(response, 400, {});

    const company = accounts.find(caller.userId)?.company_api_token;
    // An account without a company gets this empty list for every operation, as there is no
    // context to work with.
    if (!company)
      return sendJson(response, 200, { serverTime: new Date().toISOString(), ...NAMES, contexts: [] });
    // The context is sent to the assistant, and the company's token is a credential.
    const organizationId = createHash('sha256').update(company).digest('hex');
    const context = connectionContext(caller.userId, organizationId, settings.connector);
    // A request may leave out the context, and then gets the caller's own. One that names a
    // different context is refused, and `contentOf` receives the context computed here, not the
    // one sent.
    if (connectionContextKey(body.context ?? context) !== connectionContextKey(context))
      return sendJson(response, 403, {});
    const content = contentOf(operation, caller.email, context, body.grantId);
    sendJson(response, content ? 200 : 404, content ?? {});
  }

  // Runs both when the page is first shown, without a form, and when the form is submitted. Only a
  // submission can cause the alert and the status 400.
  function consent({ response, email, sessionField, form }: Visit) {
    // Filtering the known permissions, rather than reading the field names, drops any unknown
    // field that was sent.
    const permissions = CONNECTOR_PERMISSIONS.filter((id) => form?.has(id));
    const duration = form?.get('duration') ?? '';
    const days = DAYS_OF_DURATION.get(duration);
    if (permissions.length === 0 || !days) {
      const problem = form ? alertHtml('Choose at least one permission, and a duration.') : '';
      return sendHtmlPage(response, TITLE, problem + consentForm(sessionField), form ? 400 : 200);
    }
    const expires_at = new Date(Date.now() + days * DAY).toISOString();
    // Linking again removes the earlier row and its ID, so the permissions are replaced and not
    // added up. With "7d", the new grant ends seven days from now.
    database
      .prepare('REPLACE INTO assistant_grants VALUES (?, ?, ?, ?, ?)')
      .run(email, randomUUID(), permissions.join(' '), duration, expires_at);
    sendHtmlPage(
      response,
      TITLE,
      '<p>The assistant is linked. The footer of the application shows it, and can cut the link.</p>',
    );
  }

  // Each operation name is bound to its own path, so `serve` learns the operation from the route
  // and not from the body.
  const operations = Object.keys(CONNECTIONS_PATHS) as ConnectorOperation[];
  const api = operations.map(
    (name) => [`POST ${CONNECTIONS_PATHS[name]}`, (exchange: Exchange) => serve(name, exchange)] as const,
  );
  return { routes: { ...Object.fromEntries(api), ...signedInPage(cloud, '/link', TITLE, consent) } };
}

/**
 * A browser sends a checkbox only if it is ticked, which is why `consent` tests for the presence
 * of each permission's name. `sessionField` is inserted as HTML, without escaping.
 */
const consentForm = (sessionField: string) => `
  <p>What may the assistant do with all your events, and for how long?</p>
  <form method="post">
    ${sessionField}
    ${CONNECTOR_PERMISSIONS.map((id) => `<label><input type="checkbox" name="${id}" style="width: auto" /> ${labelOf(id)}</label>`).join('')}
    <label>Duration<select name="duration">${[...DAYS_OF_DURATION.keys()].map((each) => `<option>${each}</option>`).join('')}</select></label>
    <button>Link the assistant</button>
  </form>`;
