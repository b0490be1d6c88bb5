import { isSameList } from '../../renderer/domain/results/contenders';
import {
  buildTeamCupStandings,
  type TeamCupStandings,
  type TeamCupState,
} from '../../renderer/domain/results/teamCupStandings';
import { raceTokensOf } from '../../renderer/domain/rules/teamCup';
import type { StoredTeamCup } from '../storage/records';
import type { EventModel } from './eventModel';

/** A changed cup has a new record, so its old standings are dropped. */
const cachedStandings = new WeakMap<StoredTeamCup, { inputs: unknown[]; standings: TeamCupStandings }>();

/** The standings are computed again only after the cup or one of its races has changed. */
export function standingsOf(event: EventModel, cup: StoredTeamCup): TeamCupStandings {
  const models = raceTokensOf(cup).flatMap((token) => event.race(token) ?? []);
  const inputs = models.flatMap((race) => [race, race.version]);
  const cached = cachedStandings.get(cup);
  if (cached && isSameList(cached.inputs, inputs)) return cached.standings;

  const races = models.map(({ token, race, participants, results }) => ({
    race_token: token,
    name: race.name ?? '',
    participants,
    results,
  }));
  const standings = buildTeamCupStandings(cup, event.data.event, races);
  cachedStandings.set(cup, { inputs, standings });
  return standings;
}

function withCount(event: EventModel, cup: StoredTeamCup): StoredTeamCup {
  return { ...cup, classifiedTeamsCount: standingsOf(event, cup).results.rows.length };
}

export function teamCups(event: EventModel, _options: object): StoredTeamCup[] {
  return [...event.data.teamCups.values()].map((cup) => withCount(event, cup));
}

export function teamCupsSummary(event: EventModel, _options: object) {
  const items = [...event.data.teamCups.values()].map((cup) => ({
    id: cup.id,
    eligible_teams_count: standingsOf(event, cup).eligibility.filter(({ isEligible }) => isEligible).length,
  }));
  return { items };
}

/** The state is never stale or pending, because changes to the cup are applied before the next query. */
export function teamCupState(
  event: EventModel,
  { team_cup_id }: { team_cup_id: string },
): TeamCupState | null {
  const cup = event.data.teamCups.get(team_cup_id);
  if (!cup) return null;
  const read_scope = { event_token: event.data.token, team_cup_id };
  return {
    teamCup: withCount(event, cup),
    ...standingsOf(event, cup),
    metrics: { stale: false, ready: true, read_model_pending: false, reset_pending: false, read_scope },
  };
}
