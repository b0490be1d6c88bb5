/*
 * Exercises saving, listing, scoring, deleting and copying team cups through the calls of a test
 * backend. Each test creates a race day with the same five runners, feeds it chip readings where
 * it needs results, and saves variations of one base cup. Standings are compared as short strings
 * of rank, team and points. The backend is started before each test and stopped after it, so no
 * cup carries over.
 */
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { TeamCup } from '../../renderer/domain/generated/records';
import type { TeamCupState } from '../../renderer/domain/results/teamCupStandings';
import { createDefaultTeamCup } from '../../renderer/domain/rules/teamCup';
import { CLASSICAL, createRaceDay, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeEach(async () => {
  backend = await startTestBackend();
});
afterEach(() => backend.stop());

/**
 * Bibs 1 and 2 run for Owls, 3 and 4 for Foxes, and 5 alone for Solo. As the cup counts the best
 * two of a team, Solo is the case of a team with too few runners.
 */
const RUNNERS = ['Owls', 'Owls', 'Foxes', 'Foxes', 'Solo'].map((team, index) => ({
  bib: String(index + 1),
  participant_token: `runner-${index + 1}`,
  gender: index % 2 === 0 ? 'female' : 'male',
  team,
}));
const CUP: TeamCup = {
  ...createDefaultTeamCup(),
  name: 'Clubs',
  classificationRules: { mode: 'TOP_X', bestOfCount: 2 },
  raceRules: [{ raceToken: 'R', weight: 1, mandatory: false }],
};

/**
 * Without an id in the changes this creates a new cup; with one it replaces that cup by the base
 * cup plus the changes.
 */
const save = (event_token: string, changes: TeamCup = {}) =>
  backend.call('SaveTeamCup', { event_token, team_cup: { ...CUP, ...changes } });
const stateOf = async (event_token: string, team_cup_id: unknown) =>
  JSON.parse(await backend.call('GetTeamCupState', { event_token, team_cup_id })) as TeamCupState;
const standings = async (event_token: string, id: unknown) =>
  (await stateOf(event_token, id)).results.rows.map(({ rank, team, points }) => `${rank} ${team} ${points}`);

test('the standings change with the results of the races', async () => {
  const { event_token, read, call, control } = await createRaceDay(backend, CLASSICAL, RUNNERS);
  const { id } = await save(event_token);
  expect(await standings(event_token, id)).toEqual([]);
  // Owls and Foxes have two runners each. Solo has one and is not counted.
  expect(JSON.parse(await backend.call('GetTeamCupsSummary', { event_token }))).toEqual({
    items: [{ id, eligible_teams_count: 2 }],
  });

  await read('E3 F 10:40:00', 'E1 F 10:41:00', 'E4 F 10:42:00', 'E2 F 10:43:00');
  // The finishing order is 3, 1, 4, 2. Foxes take places 1 and 3, so -4 points, and Owls places 2
  // and 4, so -6. Places are negated so that the higher number wins. Polling gives the readings
  // time to reach the standings.
  await expect.poll(() => standings(event_token, id)).toEqual(['1 Foxes -4', '2 Owls -6']);
  // The id is written in lower case with a trailing space on purpose: it must still match the team
  // Foxes.
  expect(await save(event_token, { id, excludedTeamIds: ['foxes '] })).toMatchObject({
    id,
    classifiedTeamsCount: 1,
  });
  // Owls move up to rank 1 but keep -6, since the excluded runners still hold their places in the
  // race. There is no polling: a query right after the save must already show the change.
  expect(await standings(event_token, id)).toEqual(['1 Owls -6']);

  // After the restart the cup can only come from what was stored.
  await backend.restart();
  const state = await stateOf(event_token, id);
  expect(await call('GetTeamCups')).toMatchObject([state.teamCup]);
  expect(state.metrics).toMatchObject({
    ready: true,
    stale: false,
    read_scope: { event_token, team_cup_id: id },
  });

  // Resetting the race empties the standings but leaves the cup, which can still be deleted
  // afterwards.
  await control('ResetRace');
  expect(await standings(event_token, id)).toEqual([]);
  expect(await call('DeleteTeamCup', { team_cup_id: id })).toBe('SUCCESS');
  expect(await call('GetTeamCups')).toEqual([]);
});

test('a laps race also counts towards a team cup', async () => {
  const { event_token, read } = await createRaceDay(backend, { ...LAPS, target_laps: 1 }, RUNNERS);
  await read('E1 X 10:02:00', 'E2 X 10:03:00', 'E1 G 10:05:00', 'E2 G 10:06:00');
  const { id } = await save(event_token, { scoringRules: { mode: 'TIME' } });
  // The points are negated milliseconds: the finishes at 10:05 and 10:06 are 5 and 6 minutes after
  // 10:00, together 11 minutes or 660,000 ms.
  expect(await standings(event_token, id)).toEqual(['1 Owls -660000']);
});

test('still returns a cup after its race has been deleted', async () => {
  const { event_token } = await createRaceDay(backend, CLASSICAL, RUNNERS);
  const withoutRace = await save(event_token, { raceRules: [{ raceToken: 'gone' }] });
  expect(await stateOf(event_token, withoutRace.id)).toMatchObject({
    raceTokens: [],
    availableTeams: [],
    metrics: { ready: true },
  });
  // An unknown group makes the three teams ineligible instead of making the query fail.
  const withoutGroup = await save(event_token, { eligibility_group_id: 'gone' });
  const { eligibility } = await stateOf(event_token, withoutGroup.id);
  expect(eligibility.map(({ isEligible }) => isEligible)).toEqual([false, false, false]);
});

test('refuses invalid cups', async () => {
  const { event_token, call } = await createRaceDay(backend, CLASSICAL, RUNNERS);
  // Each entry spoils one thing in an otherwise valid cup. The description of 600,000 characters
  // exceeds the limit of 500,000 for the whole cup.
  const refused: [TeamCup, string][] = [
    [{ name: ' ' }, 'name is required'],
    [{ raceRules: [] }, 'at least one race'],
    [{ id: 'unknown' }, 'not found'],
    [{ raceRules: [{ raceToken: 'R', weight: -1 }] }, 'out of range'],
    [{ description: 'x'.repeat(600_000) }, 'out of range'],
  ];
  for (const [changes, reason] of refused) await expect(save(event_token, changes)).rejects.toThrow(reason);
  await expect(call('DeleteTeamCup', { team_cup_id: 'unknown' })).rejects.toThrow('not found');
  await expect(stateOf(event_token, 'unknown')).rejects.toThrow('not found');
  // None of the refused saves may have left a cup behind.
  expect(await call('GetTeamCups')).toEqual([]);
});

test('the team cups of an imported event refer to the imported races', async () => {
  const { event_token, read, call } = await createRaceDay(backend, CLASSICAL, RUNNERS);
  await read('E3 F 10:40:00', 'E1 F 10:41:00', 'E4 F 10:42:00', 'E2 F 10:43:00');
  const original = await save(event_token, { excludedTeamIds: ['Foxes'] });
  const file_path = join(backend.dataFolder, 'copy.tar.gz');
  await call('ExportEventToFile', { file_path });
  const copy = { event_token: (await backend.call('ImportEventFromFile', { file_path })).event_token! };

  const [race] = await backend.call('GetRacesList', copy);
  const [cup] = await backend.call('GetTeamCups', copy);
  // The copy keeps the settings, including the excluded team, but has its own id and points to the
  // race token of the imported event.
  expect(cup).toMatchObject({ ...original, id: cup!.id, raceRules: [{ raceToken: race!.race_token }] });
  expect(cup!.id).not.toBe(original.id);
  expect(await standings(copy.event_token, cup!.id)).toEqual(['1 Owls -6']);
});
