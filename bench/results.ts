/**
 * Compares the results builders with SQLite, whose window functions compute the same times and ranks. A first build may
 * take half of SQLite's time. A rebuild after 250 more passings may take a third of a first build.
 */
import type Database from 'better-sqlite3';
import { createLapRace } from './results/lapRace';
import { createMarathon } from './results/marathon';
import {
  RANK_NAMES,
  storePassings,
  storeRace,
  type BuiltRow,
  type BuilderComparison,
  type FilledRace,
} from './results/records';
import { reportResult, reportMaximum } from './tools/measuring';

const ROUNDS = Number(process.argv[2] ?? 7);
const ALLOWED_FIRST = 1 / 2;
const ALLOWED_REBUILD = 1 / 3;

function measure(times: number[], work: () => void): void {
  const start = performance.now();
  work();
  times.push(performance.now() - start);
}

function run({ name, race: createdRace, morePassings, createBuilder, queries }: BuilderComparison): void {
  const database = storeRace(createdRace);
  // Copied through JSON, because records from the backend share no strings in memory.
  const race = JSON.parse(JSON.stringify(createdRace)) as FilledRace;
  const sqlite: number[] = [];
  const first: number[] = [];
  const rebuild: number[] = [];
  const after = { ...race, passings: [...morePassings, ...race.passings] };
  let [firstRows, rebuiltRows]: BuiltRow[][] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const build = createBuilder();
    measure(sqlite, () => queries.forEach((query) => database.prepare(query).raw().all()));
    measure(first, () => (firstRows = build(race)));
    measure(rebuild, () => (rebuiltRows = build(after)));
  }

  console.log(`\n${name}`);
  compareTimes('First build', first, 'SQLite', sqlite, ALLOWED_FIRST);
  compareTimes('Rebuild after 250 passings', rebuild, 'first build', first, ALLOWED_REBUILD);
  compareRanks('first build', firstRows!, database, queries[0]!);
  storePassings(database, morePassings);
  compareRanks('rebuild', rebuiltRows!, database, queries[0]!);
}

/** Compares the fastest rounds, because other programs disturbed them least. */
function compareTimes(what: string, times: number[], against: string, limitTimes: number[], allowed: number) {
  const [time, limitTime] = [Math.min(...times), Math.min(...limitTimes)];
  const figures = `${time.toFixed(0)} ms, ${against} ${limitTime.toFixed(0)} ms`;
  reportMaximum(`${what} (${figures})`, time / limitTime, allowed);
}

function compareRanks(what: string, rows: BuiltRow[], database: Database.Database, query: string): void {
  const stored = database.prepare<[], unknown[]>(query).raw().all();
  const expected = new Map(stored.map((values) => [values[0], values.slice(-RANK_NAMES.length).join()]));
  const differing = rows.filter((row) => {
    const ranks = RANK_NAMES.map((name) => row.rankings[name]).join();
    return ranks !== expected.get(row.participant_token);
  });
  const isSame = differing.length === 0 && rows.length === expected.size;
  const figures = isSame
    ? 'the same as in SQLite'
    : `${differing.length} of ${rows.length} rows differ from SQLite`;
  reportResult(`Ranks of the ${what}`, figures, isSame, 'no difference');
}

for (const contest of [createMarathon(20_000), createLapRace(2_000)]) run(contest);
process.exit();
