/*
 * Supplies what the comparison of result builders with SQL shares: record shapes, repeatable
 * random data, SQL fragments and an in-memory SQLite database. Participants and passings are
 * generated first, and `storeRace` then writes them to the tables that the queries read. Further
 * passings can join the same database later through `storePassings`. The list of scopes shapes
 * both the participant table and the rank columns, so a change to it affects the two together.
 */
import Database from 'better-sqlite3';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { Participant, Passing } from '../../renderer/domain/generated/records';
import type { RaceResultInputs } from '../../renderer/domain/results/classicalResults';

export const START = wallClockMillis('2024-05-01T09:00:00.000')!;

/** A race, with a builder and SQL queries that compute the same results. */
export interface BuilderComparison {
  name: string;
  race: FilledRace;
  morePassings: Passing[];
  createBuilder(): (race: RaceResultInputs) => BuiltRow[];
  /**
   * The first column of each query is the participant token. The last columns of the first query are the ranks listed
   * in `RANK_NAMES`.
   */
  queries: string[];
}

export interface FilledRace extends RaceResultInputs {
  participants: Participant[];
  passings: Passing[];
}

export interface BuiltRow {
  participant_token?: string | null;
  rankings: Partial<Record<(typeof RANK_NAMES)[number], number | null>>;
}

export const RANK_NAMES = [
  'global_rank',
  'gender_rank',
  'age_group_rank',
  'club_rank',
  'city_rank',
  'country_rank',
  'team_rank',
  'group_rank',
] as const;
/**
 * These are column names of the participants table. There is one fewer than in `RANK_NAMES`,
 * because the overall rank needs no column.
 */
const SCOPES = ['gender', 'age_group', 'club', 'city', 'country', 'team', 'group_id'];

/** The overall rank and the rank in each scope, in the order of `RANK_NAMES`. */
export function ranksBy(order: string): string {
  // The empty partition ranks the whole field. For `race_time` the second expression is `rank()
  // OVER (PARTITION BY gender ORDER BY race_time)`. Equal times share a rank and the next one is
  // skipped, as in 1, 1, 3.
  const partitions = ['', ...SCOPES.map((scope) => `PARTITION BY ${scope} `)];
  return partitions.map((partition) => `rank() OVER (${partition}ORDER BY ${order})`).join(', ');
}

export const VALID = `status IN ('VALID', 'VALIDATED_BY_POLICY', 'VALIDATED_BY_USER', 'SYNTHETIC_START_CREATED')`;

/** From 0 to 1, and the same in every run. */
export function createRandom(seed: number): () => number {
  // The seed must not be 0, which would stay 0 for ever. Seed 7 gives the state 337,897 and the
  // result 0.000157. The products stay below 2 ** 53, so the arithmetic is exact.
  let state = seed;
  return () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647;
  };
}

/**
 * Tokens count from 0 and bibs from 1, so `participant-000000` wears bib 1. The padding keeps the
 * alphabetical order of tokens the same as the numerical one.
 */
export function createParticipants(count: number, random: () => number): Participant[] {
  const oneOf = (name: string, variants: number) => `${name} ${Math.floor(random() * variants)}`;
  return Array.from({ length: count }, (_, index) => ({
    participant_token: `participant-${String(index).padStart(6, '0')}`,
    race_token: 'race',
    bib: String(index + 1),
    name: oneOf('Name', 900),
    lastname: oneOf('Lastname', 4000),
    gender: random() < 0.4 ? 'F' : 'M',
    age_group: oneOf('Age', 14),
    club: oneOf('Club', 400),
    city: oneOf('City', 300),
    country: oneOf('Country', 40),
    team: oneOf('Team', 800),
    group_id: oneOf('Wave', 6),
    status: 'FINISH',
    penalty_or_reward_time_seconds: random() < 0.01 ? 60 : 0,
  }));
}

export function passingAt(participant: Participant, instant: number, fields: Partial<Passing>): Passing {
  const { participant_token, race_token } = participant;
  const timestamp = formatWallClock(Math.floor(instant));
  // The token is the primary key in the database, so one participant cannot have two stored
  // passings in the same millisecond, even at different checkpoints.
  const passing_token = `${participant_token}-${timestamp}`;
  return { passing_token, participant_token, race_token, timestamp, status: 'VALID', ...fields };
}

/** The page stores passings in this order. */
export function newestFirst(passings: Passing[]): Passing[] {
  // Sorts the given array itself and returns it, so the caller's order changes too.
  return passings.sort((a, b) => (a.timestamp! < b.timestamp! ? 1 : -1));
}

const PASSING_COLUMNS = [
  'passing_token',
  'participant_token',
  'checkpoint_token',
  'lap_id',
  'timestamp',
  'status',
  'virtual_lap',
  'sector_seq',
  'closes_lap',
] as const;
const PARTICIPANT_COLUMNS = [
  'participant_token',
  ...(SCOPES as (keyof Participant)[]),
  'status',
  'penalty_or_reward_time_seconds',
] as const;

export function storeRace({ participants, passings }: FilledRace): Database.Database {
  const database = new Database(':memory:');
  database.exec(
    `CREATE TABLE participants (${PARTICIPANT_COLUMNS.join(', ')}, PRIMARY KEY (participant_token))`,
  );
  database.exec(`CREATE TABLE passings (${PASSING_COLUMNS.join(', ')}, PRIMARY KEY (passing_token))`);
  insertRecords(database, 'participants', participants, PARTICIPANT_COLUMNS);
  storePassings(database, passings);
  // The index and the statistics come after the inserts: filling a table without the index is
  // cheaper, and ANALYZE can only describe rows that exist.
  database.exec('CREATE INDEX passings_by_participant ON passings (participant_token, timestamp); ANALYZE');
  return database;
}

export function storePassings(database: Database.Database, passings: Passing[]): void {
  insertRecords(database, 'passings', passings, PASSING_COLUMNS);
}

function insertRecords<Entry extends object>(
  database: Database.Database,
  table: string,
  records: readonly Entry[],
  columns: readonly (keyof Entry)[],
): void {
  // Values are bound by position, so `columns` must list the table's columns in the order in which
  // it was created.
  const insert = database.prepare(`INSERT INTO ${table} VALUES (${columns.map(() => '?').join(', ')})`);
  // A single transaction avoids a commit for each row, and a failing insert undoes the whole
  // batch.
  database.transaction(() => {
    for (const record of records) insert.run(columns.map((column) => toStored(record[column])));
  })();
}

/**
 * better-sqlite3 refuses to bind booleans, so true becomes 1 and false 0. A field that the record
 * lacks becomes NULL.
 */
function toStored(value: unknown): unknown {
  return typeof value === 'boolean' ? Number(value) : (value ?? null);
}
