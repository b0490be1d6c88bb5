import type { TFunction } from 'i18next';
import { expect, it } from 'vitest';
import { buildTeamCupStandings, type TeamCupResultRow } from '../../domain/results/teamCupStandings';
import { scoringOf } from '../../domain/rules/teamCup';
import { describeCup, teamListsOf, withExclusion, withRowIds } from './teamCupModel';
import { buildTeamsOverviewReport } from './teamCupReports';

const t = ((key: string) => key) as TFunction;

it('names at most two races in the heading', () => {
  const cup = {
    teamRules: { type: 'FEMALE' },
    classificationRules: { mode: 'TOP_X', bestOfCount: 0 },
    scoringRules: { mode: 'TIME' },
  };
  expect(describeCup(cup, ['A', 'B', 'C', 'D'], t)).toMatchObject({
    races: 'A, B +2',
    exportSubtitle: 'Races: A, B, C, D · Female teams · Time: sum',
  });
});

it('ignores letter case and spaces when the operator includes an excluded team again', () => {
  expect(withExclusion([' owls', 'Foxes'], 'Owls', false)).toEqual(['Foxes']);
});

it('uses the index of a row as its id if the team has no name', () => {
  const rows = [{ team: 'Owls' }, {}] as TeamCupResultRow[];
  expect(withRowIds(rows).map(({ id }) => id)).toEqual(['Owls', 'row-1']);
});

it('reports why teams are not scoring yet or are not eligible', () => {
  const people = ['Owls', 'Ants', 'Foxes'].map((team) => ({ participant_token: team, team }));
  const finish = { participant_status: 'FINISH', race_time_millis: 3_600_000, rankings: { global_rank: 1 } };
  const results = [{ ...people[0], ...finish }];
  const cup = { excludedTeamIds: ['Foxes'], scoringRules: { mode: 'TIME' } };
  const teams = teamListsOf(
    buildTeamCupStandings(cup, {}, [{ race_token: 'R', name: '', participants: people, results }]),
  );
  const facts = { name: 'Clubs', scoring: scoringOf(cup.scoringRules), exportSubtitle: '' };

  expect(buildTeamsOverviewReport('classified', teams, facts, t).sections[0]?.rows).toMatchObject([
    { team_rank: '1', team_name: 'Owls', team_points: '01:00:00' },
    { team_name: 'Ants', note: 'Not scoring yet' },
  ]);
  expect(buildTeamsOverviewReport('eligible', teams, facts, t).additionalTables).toMatchObject([
    { body: [{ team_name: 'Foxes', note: 'Not eligible: Excluded manually' }] },
  ]);
});
