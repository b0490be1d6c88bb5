import Database from 'better-sqlite3';
import { isDamage } from './damage';

const ROWS_AT_ONCE = 500;
const MAX_STEP = 2 ** 50;

type Row = [key: number, ...columns: unknown[]];

/**
 * Copies all readable rows into new tables, because any access to a damaged page fails. The damaged tables stay in the
 * file under other names.
 */
export function rebuildTables(database: Database.Database): void {
  // A connection that has read a damaged page in a transaction can no longer write in that transaction.
  const source = new Database(database.name, { readonly: true });
  const tables = database
    .prepare(`SELECT name, sql FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'damaged%'`)
    .all() as { name: string; sql: string }[];
  const now = Date.now();
  try {
    database.transaction(() => {
      for (const { name, sql } of tables) {
        database.exec(`ALTER TABLE ${name} RENAME TO damaged_${now}_${name}`);
        database.exec(sql);
        if (name !== 'passings') copyRows(source, database, name, 'rowid');
      }
      for (const id of database.prepare('SELECT id FROM events').pluck().all()) {
        copyRows(source, database, 'passings', 'passing_token', `event_id = ${Number(id)} AND`);
      }
      database.exec(
        `INSERT INTO passing_tokens
         SELECT coalesce((SELECT max(passing_token) FROM passings), 1000000000000000) + 1000000
         WHERE NOT EXISTS (SELECT 1 FROM passing_tokens)`,
      );
    })();
  } finally {
    source.close();
  }
}

function copyRows(
  source: Database.Database,
  target: Database.Database,
  table: string,
  key: string,
  condition = '',
) {
  const read = source
    .prepare(`SELECT ${key}, * FROM ${table} WHERE ${condition} ${key} >= ? ORDER BY ${key} LIMIT ?`)
    .raw();
  const [, ...marks] = read.columns().map(() => '?');
  const add = target.prepare(`INSERT OR IGNORE INTO ${table} VALUES (${marks.join()})`);
  const rowsFrom = (from: number, count: number) => {
    try {
      return read.all(from, count) as Row[];
    } catch (error) {
      if (isDamage(error)) return null;
      throw error;
    }
  };

  let from: number | null = 0;
  let count = ROWS_AT_ONCE;
  while (from !== null) {
    const rows = rowsFrom(from, count);
    if (rows) {
      for (const [, ...columns] of rows) add.run(columns);
      const last = rows.at(-1);
      from = last ? last[0] + 1 : null;
    } else if (count > 1) {
      // Reads single rows from here on, to get as close as possible to the damaged page.
      count = 1;
    } else {
      from = firstKeyAfter(from, (next) => rowsFrom(next, 1) !== null);
      count = ROWS_AT_ONCE;
    }
  }
}

/** Returns null if nothing after the damaged page can be read. */
function firstKeyAfter(damaged: number, isReadable: (key: number) => boolean): number | null {
  let step = 1;
  while (!isReadable(damaged + step)) {
    step *= 2;
    if (step > MAX_STEP) return null;
  }
  let behind = damaged + step;
  for (let back = step / 2; back >= 1; back /= 2) if (isReadable(behind - back)) behind -= back;
  return behind;
}
