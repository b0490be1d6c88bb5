/*
 * Builds the complete standings of a team cup from its rules and races. Participants of all races
 * are first grouped into teams and checked, then the eligible teams are scored race by race, and
 * the scored teams are ordered into ranked rows. The same team objects pass through all steps, so
 * a later step can look up by identity which teams were scored. Nothing is stored between calls.
 */
import type { Participant, TeamCup } from '../generated/records';
import { orderTeams } from './teamCupOrder';
import {
  countGenders,
  checkTeams,
  type CupEvent,
  type GenderCounts,
  type Team,
  type TeamEligibilityReason,
} from './teamCupRosters';
import { finishersOf, scoreTeam, type CupResult, type TeamCupRaceContribution } from './teamCupScores';

export interface CupRace {
  race_token: string;
  name: string;
  participants: readonly Participant[];
  results: readonly CupResult[];
}

interface TeamNames {
  teamId: string;
  teamName: string;
  team: string;
}

export type MemberProfile = Pick<Participant, 'bib' | 'name' | 'lastname' | 'status'>;

export interface TeamCupTeamEntry extends TeamNames {
  stats: { memberProfiles: MemberProfile[]; genderCounts: GenderCounts; rosterCount: number };
}

export interface CheckedTeamEntry extends TeamCupTeamEntry {
  isEligible: boolean;
  reasons: TeamEligibilityReason[];
}

export interface TeamCupResultRow extends TeamNames {
  id: string;
  rank: number;
  points: number;
  perRace: TeamCupRaceContribution[];
}

export interface TeamCupStandings {
  raceTokens: string[];
  /** All teams, each with all its members. */
  availableTeams: TeamCupTeamEntry[];
  /** All teams, each with only the members who meet the rules of the cup. */
  eligibility: CheckedTeamEntry[];
  /**
   * Holds only teams that received a score, in the order of the checked teams and not by rank.
   */
  classifiedTeams: (TeamNames & { isEligible: boolean })[];
  /** `details` is always empty, because each row already contains its details. */
  results: { rows: TeamCupResultRow[]; details: never[] };
}

export interface TeamCupState extends TeamCupStandings {
  teamCup?: TeamCup | null;
  cache_stale?: boolean;
  metrics?: {
    stale?: boolean;
    ready?: boolean;
    read_model_pending?: boolean;
    reset_pending?: boolean;
    read_scope?: { event_token: string; team_cup_id: string };
  };
}

/** `races` contains the races of the cup that still exist. */
export function buildTeamCupStandings(
  cup: TeamCup,
  event: CupEvent,
  races: readonly CupRace[],
): TeamCupStandings {
  const teams = checkTeams(
    cup,
    event,
    races.flatMap((race) => race.participants),
  );
  const scoredRaces = races.map(({ race_token, name, results }) => {
    // A race without a rule has weight 1 and is optional.
    const rule = cup.raceRules?.find(({ raceToken }) => raceToken === race_token);
    return {
      raceToken: race_token,
      raceName: name,
      weight: rule?.weight ?? 1,
      mandatory: rule?.mandatory ?? false,
      finishers: finishersOf(results),
    };
  });
  // `scoreTeam` returns null for a team that cannot be classified, and the empty array removes it
  // from the list.
  const scores = teams.filter(isEligible).flatMap((team) => scoreTeam(cup, team, scoredRaces) ?? []);
  // Works by object identity, so `scoreTeam` must return the team it was given and not a copy.
  const classified = new Set(scores.map(({ team }) => team));

  const rows: TeamCupResultRow[] = [];
  for (const tied of orderTeams(cup, scores)) {
    // Read before the tied teams are added, so they share a rank and the next one is skipped:
    // after two teams on rank 1, the next team gets rank 3.
    const rank = rows.length + 1;
    for (const { team, points, perRace } of tied)
      rows.push({ id: team.key, rank, ...namesOf(team), points, perRace });
  }

  // An eligible team without a score is reported as `below_required_scorers` but remains eligible,
  // because it met the rules and only lacked results.
  return {
    raceTokens: races.map(({ race_token }) => race_token),
    availableTeams: teams.map((team) => entryOf(team, team.members, event)),
    eligibility: teams.map((team) => ({
      ...entryOf(team, team.roster, event),
      isEligible: isEligible(team),
      reasons: isEligible(team) && !classified.has(team) ? ['below_required_scorers'] : team.reasons,
    })),
    classifiedTeams: [...classified].map((team) => ({ ...namesOf(team), isEligible: true })),
    results: { rows, details: [] },
  };
}

const isEligible = (team: Team) => team.reasons.length === 0;

const namesOf = ({ key, name }: Team): TeamNames => ({ teamId: key, teamName: name, team: name });

/**
 * The caller chooses the members, either all or only the roster, and the gender counts and the
 * roster count follow that choice.
 */
function entryOf(team: Team, members: readonly Participant[], event: CupEvent): TeamCupTeamEntry {
  const memberProfiles = members.map(({ bib, name, lastname, status }) => ({ bib, name, lastname, status }));
  const stats = { memberProfiles, genderCounts: countGenders(members, event), rosterCount: members.length };
  return { ...namesOf(team), stats };
}
