/*
 * Copies an event to the company of another account, on request of a platform administrator. The
 * caller's backend counts and packs the event, and the archive then waits in shared_events under
 * the receiving company. That company's side reads one copy at a time with getSharedEvent and
 * removes it with dropSharedEvent, which brings up the next one.
 */
import { GraphQLError } from 'graphql';
import { randomBytes } from 'node:crypto';
import type {
  ShareEventCounts,
  QueryPreviewShareEventAsAdminArgs as ShareRequest,
} from '../../renderer/domain/generated/records';
import type { Cloud, CloudService } from '../cloudService';
import { companyOf, type CloudContext, type OfEvent } from '../accounts/cloudContext';
import { previewShare } from './sharePreview';

/**
 * The insert in share names no columns, so it depends on this column order.
 */
const TABLES = `
  CREATE TABLE IF NOT EXISTS shared_events (
    event_token TEXT PRIMARY KEY,
    company_api_token TEXT NOT NULL,
    archive TEXT NOT NULL
  ) STRICT;
`;

const COUNT = `query GetEventShareCounts($event_token: ID!) {
  getEventShareCounts(event_token: $event_token) {
    participants passings chip_bib_references pexla_actions local_devices cloud_devices
  }
}`;

const PACK = `query PackSharedEvent($event_token: ID!, $event_name: String!, $options: ShareEventPreviewOptionsInput!) {
  packSharedEvent(event_token: $event_token, event_name: $event_name, options: $options)
}`;

const FETCH = 'mutation FetchSharedEvents { fetchSharedEvents }';

/**
 * A profile contains the events of one company only. A copy for another company waits here until that company's backend
 * fetches it.
 */
export function createSharingService({ database, accounts, backend }: Cloud): CloudService {
  database.exec(TABLES);

  // The administrator check comes before the backend is asked, so others learn neither the counts
  // nor whether an address has an account.
  async function preview(_root: unknown, request: ShareRequest, context: CloudContext) {
    if (!context.caller || !accounts.isPlatformAdmin(context.caller.email)) {
      throw new GraphQLError('NotAuthorized');
    }
    const counts = await backend.ask<ShareEventCounts>(COUNT, { event_token: request.event_token }, context);
    return previewShare(request, accounts.ofEmail(request.destination_email.trim().toLowerCase()), counts);
  }

  // Runs the whole preview again instead of relying on an earlier one, so permission, name and
  // destination are checked at the moment of copying.
  async function share(root: unknown, request: ShareRequest, context: CloudContext) {
    const { is_valid, warnings, destination_user, copied_event_name, options } = await preview(
      root,
      request,
      context,
    );
    // A valid preview already implies a destination; the second test is there for the type
    // checker. The warnings become the error text.
    if (!is_valid || !destination_user) throw new GraphQLError(warnings.join(' '));
    const variables = { event_token: request.event_token, event_name: copied_event_name, options };
    // Packs with the trimmed name and the reduced options of the preview, not with the raw
    // request.
    const archive = await backend.ask<string>(PACK, variables, context);
    const copyToken = randomBytes(16).toString('hex');
    const company = destination_user.company_api_token;
    // The row must exist before FETCH below is sent, because the fetch is meant to find this copy.
    database.prepare('INSERT INTO shared_events VALUES (?, ?, ?)').run(copyToken, company, archive);
    // If the copy is for the caller's own company, the page opens it immediately.
    if (company === context.company) await backend.ask(FETCH, {}, context);
    return copyToken;
  }

  return {
    resolvers: {
      Query: {
        previewShareEventAsAdmin: preview,
        // Returns the copy that was added first, or null if none is waiting. The same copy comes
        // back until it is dropped.
        getSharedEvent: (_root, _args, context) =>
          database
            .prepare(
              'SELECT event_token, archive FROM shared_events WHERE company_api_token = ? ORDER BY rowid',
            )
            .get(companyOf(context)),
      },
      Mutation: {
        shareEventAsAdmin: share,
        // The company condition keeps one company from dropping another's copy. SUCCESS is also
        // the answer if no row matched, so a repeated call does no harm.
        dropSharedEvent(_root, { event_token }: OfEvent, context) {
          database
            .prepare('DELETE FROM shared_events WHERE event_token = ? AND company_api_token = ?')
            .run(event_token, companyOf(context));
          return 'SUCCESS';
        },
      },
    },
  };
}
