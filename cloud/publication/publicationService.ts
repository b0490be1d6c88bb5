/*
 * Serves the public web pages of events and takes in their data through two GraphQL mutations.
 * Both sides share one PublicEvents store: storePublicEvent has to create an event before
 * storePublicLists accepts lists for it, and the GET routes read what was stored. Lifecycle events
 * remove an event, or just its lists, from the same store.
 */
import { GraphQLError } from 'graphql';
import type {
  PublicEvent,
  PublicList,
  PublicListKind,
  PublicTable,
} from '../../renderer/domain/contracts/publicLists';
import type { Cloud, CloudService } from '../cloudService';
import { companyOf } from '../accounts/cloudContext';
import { escapeHtml, sendHtmlPage } from '../server/htmlPage';
import type { Exchange } from '../server/http';
import { PublicEvents } from './publicEvents';
import { publicPage } from './publicPage';
import { publicStyle } from './publicStyle';

const MAX_EVENT_LENGTH = 256 * 1024;

/**
 * Lists of a kind that has no entry here are stored without a notification.
 */
const FINISHED: Partial<Record<PublicListKind, string>> = {
  participants: 'publish_athletes_finished',
  progress: 'publish_progress_finished',
  results: 'publish_results_finished',
};

export function createPublicationService({
  database,
  notifications,
  settings,
  eventLifecycle,
  backend,
}: Cloud): CloudService {
  const events = new PublicEvents(database);
  eventLifecycle.on('deleted', (eventToken) => events.remove(eventToken));
  eventLifecycle.on('reset', (eventToken) => events.removeLists(eventToken));

  const notFound = ({ response }: Exchange) =>
    sendHtmlPage(response, 'Not published', '<p>No such event has been published.</p>', 404);

  return {
    routes: {
      'GET /events/page.css': ({ response }) =>
        void response
          .writeHead(200, { 'Content-Type': 'text/css', 'Cache-Control': 'max-age=3600' })
          .end(publicStyle),
      'GET /events/event/*': (exchange) => {
        const event = events.bySlug(exchange.rest);
        if (!event) return notFound(exchange);
        sendHtmlPage(exchange.response, event.name, publicPage(events, event, exchange.url.searchParams));
      },
      // Visitors do not sign in here, so this page shows no more than the public page.
      'GET /account/event/*': (exchange) => {
        const event = events.byToken(exchange.rest);
        if (!event) return notFound(exchange);
        const address = escapeHtml(`${settings.publicEventsUrl}/event/${event.slug}`);
        const content = `<p>This event is published. Its public page:</p><p><a href="${address}">${address}</a></p>`;
        sendHtmlPage(exchange.response, event.name, content);
      },
    },
    resolvers: {
      Mutation: {
        async storePublicEvent(
          _root,
          { event_token, event }: { event_token: string; event: PublicEvent },
          context,
        ) {
          // Undefined for an event that is not published yet. Ownership is settled before the size
          // check, and a rejection at either step leaves the store untouched.
          const knownCompany = events.byToken(event_token)?.company_api_token;
          const company = await backend.ownerOf(event_token, knownCompany, context);
          // Measured on the serialized text in UTF-16 units, not bytes. The limit is 262,144.
          if (JSON.stringify([event_token, event]).length > MAX_EVENT_LENGTH) {
            throw new GraphQLError('The event is too large.');
          }
          return events.store(company, event_token, event);
        },
        storePublicLists(
          _root,
          args: { event_token: string; kind: PublicListKind; lists: unknown },
          context,
        ) {
          const { event_token, kind } = args;
          const event = events.byToken(event_token);
          const company = companyOf(context, event?.company_api_token);
          if (!event) throw new GraphQLError('EventNotPublished');
          // Lists for a subject that the stored event does not have are dropped silently. If the
          // event has subjects A and B, an upload for A and C stores just the lists of A and still
          // returns SUCCESS.
          const isKnown = (list: PublicList) => event.subjects.some(({ token }) => token === list.subject);
          events.storeLists(event_token, kind, readLists(args.lists).filter(isKnown));
          // Comes after storing, so no one is notified of lists that were refused.
          const notification = FINISHED[kind];
          if (notification) notifications.send(company, event_token, { notification });
          return 'SUCCESS';
        },
      },
    },
  };
}

/**
 * Accepts or refuses the upload as a whole: one row such as ["12", 7] rejects all lists, because
 * each cell must be a string. An empty array is valid.
 */
function readLists(text: unknown): PublicList[] {
  const isTextList = (value: unknown) =>
    Array.isArray(value) && value.every((cell) => typeof cell === 'string');
  // The default covers a missing note. A null note is refused.
  const isTable = ({ title, columns, rows, note = '' }: PublicTable) =>
    isTextList([title, note]) && isTextList(columns) && rows.every(isTextList);
  try {
    // A missing "tables" or "rows" makes the checks throw a TypeError, which the catch turns into
    // the same refusal as broken JSON.
    const lists = JSON.parse(String(text)) as PublicList[];
    if (lists.every(({ tables }) => tables.every(isTable))) return lists;
  } catch {
    // Lists in any other format are refused below.
  }
  throw new GraphQLError('The lists cannot be read.');
}
