/*
 * Compares the race dashboard with figures computed independently from backend data while a
 * simulated race of 2000 runners is paused, and again after a deletion and a reset. One function
 * builds the expected figures with the results engine, another reads the same shape from the
 * screen, and a third waits for the page to settle and compares the two. Readings must have
 * stopped before a comparison, because the two sides are collected one after the other.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { formatRaceTime } from '../renderer/domain/formats/formatRaceTime';
import type { Participant, Passing } from '../renderer/domain/generated/records';
import { buildClassicalRaceProgress } from '../renderer/domain/results/classicalProgress';
import { startApplication, type RunningApplication } from './support/application';
import { openPreparedRace, type PreparedRace } from './support/preparedRace';

const RUNNERS = 2000;
const SPEED = 60;
/** The time that the page gets to settle after the last reading. */
const SETTLE_MS = 5000;
/**
 * The comparison covers this many rows from the top of the grid, on both sides.
 */
const GRID_ROWS = 6;

let application: RunningApplication;
let page: Page;
let call: PreparedRace['call'];
let event_token: string;
let race_token: string;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
  ({ call, event_token, race_token } = await openPreparedRace(application, RUNNERS));
});
afterEach(() => application?.stop());

const VALID = ['VALID', 'VALIDATED_BY_POLICY', 'VALIDATED_BY_USER', 'SYNTHETIC_START_CREATED'];

/**
 * Builds its result in the shape that figuresOnScreen returns, so the two can be compared
 * directly. With 2000 participants, 1500 started and 300 finished, the stages are [500, 1200,
 * 300], and a checkpoint passed by 1500 reads "1500 / 500".
 */
async function expectedFigures() {
  const passings = (await call('GetPassingsFeed', { event_token, race_token, limit: 100_000 })) as Passing[];
  const participants = (await call('GetParticipantsList', { event_token })) as Participant[];
  const event = (await call('GetEventConfiguration', { event_token }))!;
  const race = (await call('GetRacesList', { event_token }))[0]!;
  const seenAt = race.checkpoints!.map(({ checkpoint_token }) => {
    const there = passings.filter(
      (passing) => VALID.includes(passing.status!) && passing.checkpoint_token === checkpoint_token,
    );
    // The set counts a participant once per checkpoint, even if several valid passings exist
    // there.
    return new Set(there.map((passing) => passing.participant_token)).size;
  });
  // A passing of any status counts as a start, whereas the checkpoint counts above accept the
  // valid statuses alone.
  const started = new Set(passings.map((passing) => passing.participant_token)).size;
  // The last checkpoint in the race's list is taken as the finish.
  const finished = seenAt.at(-1)!;

  const rows = buildClassicalRaceProgress({
    event: { ...event, races: [race] },
    race_token,
    participants,
    passings,
  });
  const timeOf = (millis: number | null) => formatRaceTime(event.timekeeping, millis);
  // The rows come in ranking order, so the first row of a gender is its leader. The empty array
  // drops a gender that has no row.
  const leaders = ['F', 'M'].flatMap((gender) => rows.find((row) => row.gender === gender) ?? []);
  return {
    stages: [participants.length - started, started - finished, finished],
    checkpoints: seenAt.map((count) => `${count} / ${participants.length - count}`),
    leaders: leaders.map((row) => [`#${row.bib}`, timeOf(row.current_race_time_millis)]),
    grid: rows
      .slice(0, GRID_ROWS)
      .map((row) => [String(row.position), row.bib, timeOf(row.current_race_time_millis)]),
  };
}

async function figuresOnScreen() {
  const stages = ['Not started', 'In race', 'Finish'].map((name) =>
    page.getByRole('group', { name }).innerText(),
  );
  const lines = await page.getByRole('tabpanel').getByRole('listitem').allInnerTexts();
  // The first row holds the column headers and is left out.
  const [, ...gridRows] = await page.getByRole('grid').getByRole('row').allInnerTexts();
  const isLeader = (line: string) => line.startsWith('#');
  // The texts are split at line breaks. A stage has its count on the second line, and a leader has
  // the bib on the first line and the time on the last. The tab panel lists checkpoints and
  // leaders together, and the leading # tells them apart.
  return {
    stages: (await Promise.all(stages)).map((text) => Number(text.split(/\n+/)[1])),
    checkpoints: lines.filter((line) => !isLeader(line)).map((line) => /\d+ \/ \d+/.exec(line)?.[0]),
    leaders: lines.filter(isLeader).map((line) => [line.split(/\n+/)[0], line.split(/\n+/).at(-1)]),
    // The grid reorders rows without moving their elements.
    grid: gridRows
      .map((text) => text.split(/\n+/))
      .map(([position, bib, _name, raceTime]) => [position, bib, raceTime])
      .sort(([a], [b]) => Number(a) - Number(b))
      .slice(0, GRID_ROWS),
  };
}

/** Call this only while no readings arrive. */
async function compareWhenSettled(): Promise<Awaited<ReturnType<typeof expectedFigures>>> {
  await wait(SETTLE_MS);
  // The backend is asked again at each comparison, so the expected figures follow deletions and
  // resets.
  const expected = await expectedFigures();
  expect(await figuresOnScreen()).toEqual(expected);
  return expected;
}

it('shows the same figures as the results engine once readings stop', async () => {
  const input = {
    event_token,
    race_tokens: [race_token],
    participant_limit: RUNNERS,
    speed_multiplier: SPEED,
  };
  // The promise is left pending on purpose: awaiting it here would hold up the pauses below. It is
  // awaited after the cancellation, which makes sure that the simulation is over before the next
  // comparison.
  const run = call('SimulateRace', { input });
  // At the first pause some runners have passed half way, and at the second some have finished.
  for (const seconds of [10, 9]) {
    await wait(seconds * 1000);
    await call('PauseRaceSimulation', { event_token });
    await compareWhenSettled();
    await call('ResumeRaceSimulation', { event_token });
  }
  await call('CancelRaceSimulation', { event_token });
  await run;

  // The following changes are made in other windows.
  const { leaders } = await compareWhenSettled();
  // The leader's text looks like "#12", so removing the first character gives the bib.
  const leader = await call('GetParticipantInfo', { event_token, bib: leaders[0]![0]!.slice(1) });
  await call('DeleteParticipantsFromList', { event_token, participants_tokens: [leader!.participant_token] });
  // compareWhenSettled has already matched the screen with the engine. This line adds that the
  // deletion really changed the leader.
  expect((await compareWhenSettled()).leaders[0]).not.toEqual(leaders[0]);
  await call('SaveRace', { event_token, race_token, race: { process_passings: false } });
  await call('ResetRace', { event_token, race_token });
  // One runner was deleted and the reset removed the passings, so the remaining 1999 have not
  // started.
  expect((await compareWhenSettled()).stages).toEqual([RUNNERS - 1, 0, 0]);
}, 240_000);
