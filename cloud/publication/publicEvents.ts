/*
 * Keeps the events that companies publish, and the lists of each event, in two SQLite tables, and
 * finds an event again by token or slug. An event must be stored before its lists, because list
 * rows refer to event rows. Readers first fetch the small heads of the lists and then the tables
 * of the one they show, so a page doesn't parse lists that it only links to.
 */
import { randomBytes } from 'node:crypto';
import type {
  PublicEvent,
  PublicList,
  PublicListKind,
  PublicTable,
} from '../../renderer/domain/contracts/publicLists';
import type { CloudDatabase } from '../cloudDatabase';

/**
 * The key allows one list per event, subject and kind, so publishing again replaces it. Deleting
 * an event also deletes its lists, provided that the connection enforces foreign keys, as
 * better-sqlite3 does by default.
 */
const TABLES = `
  CREATE TABLE IF NOT EXISTS public_events (
    event_token TEXT PRIMARY KEY,
    company_api_token TEXT NOT NULL,
    slug TEXT NOT NULL UNIQUE,
    record TEXT NOT NULL
  ) STRICT;
  CREATE TABLE IF NOT EXISTS public_lists (
    event_token TEXT NOT NULL REFERENCES public_events ON DELETE CASCADE,
    subject TEXT NOT NULL,
    kind TEXT NOT NULL,
    published_at TEXT NOT NULL,
    tables TEXT NOT NULL,
    PRIMARY KEY (event_token, subject, kind)
  ) STRICT;
`;

const MAX_SLUG_NAME_LENGTH = 60;

export interface PublishedEvent extends PublicEvent {
  event_token: string;
  company_api_token: string;
  slug: string;
}

export interface ListHead {
  subject: string;
  kind: PublicListKind;
  published_at: string;
}

export class PublicEvents {
  constructor(private readonly database: CloudDatabase) {
    database.exec(TABLES);
  }

  byToken(eventToken: string): PublishedEvent | undefined {
    return eventOfRow(
      this.database.prepare('SELECT * FROM public_events WHERE event_token = ?').get(eventToken),
    );
  }

  bySlug(slug: string): PublishedEvent | undefined {
    return eventOfRow(this.database.prepare('SELECT * FROM public_events WHERE slug = ?').get(slug));
  }

  /** Returns the event's slug, which stays the same when the event is stored again. */
  store(company: string, eventToken: string, event: PublicEvent): string {
    // On a conflict only the record changes, so the company and slug of the first insert stay and
    // the fresh slug is dropped. REPLACE would delete the old row first, and the cascade would
    // take its lists along.
    return this.database.transaction(() => {
      const slug = this.database
        .prepare(
          `INSERT INTO public_events (event_token, company_api_token, slug, record) VALUES (?, ?, ?, ?)
           ON CONFLICT (event_token) DO UPDATE SET record = excluded.record RETURNING slug`,
        )
        .pluck()
        .get(eventToken, company, newSlug(event.name), JSON.stringify(event)) as string;
      // Drops the lists of subjects that the event no longer has. If it has no subjects, this
      // deletes all its lists.
      this.database
        .prepare(
          'DELETE FROM public_lists WHERE event_token = ? AND subject NOT IN (SELECT value FROM json_each(?))',
        )
        .run(eventToken, JSON.stringify(event.subjects.map(({ token }) => token)));
      return slug;
    })();
  }

  /**
   * A list without tables is withdrawn. Stored lists that are not in the argument stay as they
   * are.
   */
  storeLists(eventToken: string, kind: PublicListKind, lists: readonly PublicList[]): void {
    const put = this.database.prepare('REPLACE INTO public_lists VALUES (?, ?, ?, ?, ?)');
    const remove = this.database.prepare(
      'DELETE FROM public_lists WHERE event_token = ? AND subject = ? AND kind = ?',
    );
    this.database.transaction(() => {
      for (const { subject, tables } of lists) {
        if (tables.length === 0) remove.run(eventToken, subject, kind);
        else put.run(eventToken, subject, kind, new Date().toISOString(), JSON.stringify(tables));
      }
    })();
  }

  remove(eventToken: string): void {
    this.database.prepare('DELETE FROM public_events WHERE event_token = ?').run(eventToken);
  }

  removeLists(eventToken: string): void {
    this.database.prepare('DELETE FROM public_lists WHERE event_token = ?').run(eventToken);
  }

  listsOf(eventToken: string): ListHead[] {
    return this.database
      .prepare('SELECT subject, kind, published_at FROM public_lists WHERE event_token = ?')
      .all(eventToken) as ListHead[];
  }

  /**
   * The head must belong to a list that is still stored. Without a row, JSON.parse would get
   * undefined and throw.
   */
  tablesOf(eventToken: string, { subject, kind }: ListHead): PublicTable[] {
    const tables = this.database
      .prepare('SELECT tables FROM public_lists WHERE event_token = ? AND subject = ? AND kind = ?')
      .pluck()
      .get(eventToken, subject, kind) as string;
    return JSON.parse(tables) as PublicTable[];
  }
}

function eventOfRow(row: unknown): PublishedEvent | undefined {
  if (!row) return undefined;
  const { record, ...keys } = row as Omit<PublishedEvent, keyof PublicEvent> & { record: string };
  // The columns come last, so they win over fields of the same name in the record.
  return { ...(JSON.parse(record) as PublicEvent), ...keys };
}

/** For example "city-run-4f09a1c2". The random part is needed because many events have the same name. */
function newSlug(name: string): string {
  // NFD splits "é" into "e" and a mark, which is then removed. Letters without such a split, such
  // as "ł", act as separators: "Łódź Run" gives "odz-run" before the random part.
  const plain = name.slice(0, MAX_SLUG_NAME_LENGTH).normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
  return [...(plain.match(/[a-z0-9]+/g) ?? []), randomBytes(4).toString('hex')].join('-');
}
