import Database from 'better-sqlite3';
import { isDamage } from './damage';

const ROWS_AT_ONCE = 500;
const LARGEST_STEP = 2 ** 50;

type Row = [key: number, ...columns: unknown[]];

/**
 * Makes every table anew from the rows that can be read. Whatever touches a damaged page fails, and that may be each new
 * reading. The damaged tables stay in the file, under other names.
 */
export function rebuildTables(database: Database.Database): void {
  // A connection that has met damage writes nothing more within its transaction: another one reads.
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
      // Up to the damaged page row by row.
      count = 1;
    } else {
      from = firstBehind(from, (next) => rowsFrom(next, 1) !== null);
      count = ROWS_AT_ONCE;
    }
  }
}

/** The first key behind a damaged page; null when nothing behind it can be read. */
function firstBehind(damaged: number, isReadable: (key: number) => boolean): number | null {
  let step = 1;
  while (!isReadable(damaged + step)) {
    step *= 2;
    if (step > LARGEST_STEP) return null;
  }
  let behind = damaged + step;
  for (let back = step / 2; back >= 1; back /= 2) if (isReadable(behind - back)) behind -= back;
  return behind;
}
