import { expect, it } from 'vitest';
import type { TeamCup } from '../../domain/generated/records';
import { buildTeamCupStandings, type TeamCupState } from '../../domain/results/teamCupStandings';
import { selectTeamCupReadState } from './teamCupReadState';

const CUP: TeamCup = { id: 'C', name: 'Clubs', ageRules: { enabled: true, minAge: 40 } };
const stateWith = (changes: Partial<TeamCupState>) => ({
  ...buildTeamCupStandings(CUP, {}, []),
  teamCup: CUP,
  ...changes,
});
const GOOD = stateWith({});
const read = { eventToken: 'E', cupId: 'C', expectedCup: CUP };
const previous = selectTeamCupReadState({ ...read, incoming: GOOD, previous: null }).remember;
const rewritten = {
  id: 'C',
  name: 'Renamed',
  ageRules: { __typename: 'TeamCupAgeRules', minAge: 40, maxAge: null, enabled: 1 },
};

it.each<[string, Partial<TeamCupState>, boolean]>([
  ['the same definition in another format', { teamCup: rewritten as unknown as TeamCup }, true],
  ['an older definition', { teamCup: { ...CUP, excludedTeamIds: ['Owls'] } }, false],
  ['another cup', { metrics: { read_scope: { event_token: 'E', team_cup_id: 'D' } } }, false],
  ['standings that are not ready', { metrics: { ready: false } }, false],
  ['stale standings', { cache_stale: true }, false],
])(
  'shows a response only if it is complete and matches the rules of the cup: %s',
  (_name, changes, isShown) => {
    const incoming = stateWith(changes);
    const { state, refreshing } = selectTeamCupReadState({ ...read, incoming, previous });
    expect(state).toBe(isShown ? incoming : GOOD);
    expect(refreshing).toBe(!isShown);
  },
);

it('hides the standings when the rules of the cup change', () => {
  const expectedCup = { ...CUP, tieBreakers: ['TOTAL_TIME'] };
  expect(selectTeamCupReadState({ ...read, expectedCup, incoming: GOOD, previous })).toMatchObject({
    state: null,
    refreshing: true,
  });
  expect(selectTeamCupReadState({ ...read, incoming: null, previous, error: true })).toMatchObject({
    state: GOOD,
    refreshing: false,
  });
});
