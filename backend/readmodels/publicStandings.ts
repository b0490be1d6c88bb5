/*
 * Publishes team cups as two tables, the standings of the teams and the participants who scored
 * for them. Both come from one computed standings result and use the same table and packing
 * functions as the race lists, so empty columns and tables disappear here too.
 */
import type { PublicTable } from '../../renderer/domain/contracts/publicLists';
import {
  formatNonNegativeHms,
  scoringOf,
  teamCupPointsDisplay,
  totalLabel,
} from '../../renderer/domain/rules/teamCup';
import type { StoredTeamCup } from '../storage/records';
import type { EventModel } from './eventModel';
import { BIB_AND_NAME, packLists, table } from './publicLists';
import { standingsOf } from './teamCups';

export function publicStandings(event: EventModel, { team_cup_ids }: { team_cup_ids: readonly string[] }) {
  return packLists(team_cup_ids, (id) => {
    const cup = event.data.teamCups.get(id);
    // A cup that isn't found gives no tables, so its id stays in the lists but isn't reported as
    // filled.
    return cup ? tablesOf(event, cup) : [];
  });
}

function tablesOf(event: EventModel, cup: StoredTeamCup): PublicTable[] {
  const scoring = scoringOf(cup.scoringRules);
  const { rows } = standingsOf(event, cup).results;
  // Flattens teams, races and contributors into one row per score. A participant who contributes
  // in two races appears twice, each time with that race's name.
  const scorers = rows.flatMap(({ team, perRace }) =>
    perRace.flatMap(({ raceName, contributors }) =>
      contributors.map((scorer) => ({ ...scorer, team, raceName })),
    ),
  );
  return [
    table('Standings', rows, [
      ['Place', (row) => row.rank],
      ['Team', (row) => row.team],
      [totalLabel(scoring), (row) => teamCupPointsDisplay(row.points, scoring)],
    ]),
    table<(typeof scorers)[number]>('Scorers', scorers, [
      ['Team', (row) => row.team],
      ...BIB_AND_NAME,
      ['Race', (row) => row.raceName],
      ['Place', (row) => row.team_cup_rank],
      ['Time', (row) => formatNonNegativeHms(row.team_cup_time_millis)],
      ['Points', (row) => (scoring.mode === 'TIME' ? null : row.team_cup_contribution_value)],
    ]),
  ];
}
