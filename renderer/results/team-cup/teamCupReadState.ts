import type { TeamCup } from '../../domain/generated/records';
import type { TeamCupState } from '../../domain/results/teamCupStandings';

/**
 * The fields that affect the standings. The eligible group is not included, because the backend marks the standings as
 * stale when the group changes.
 */
const DEFINITION_FIELDS = [
  'id',
  'status',
  'teamRules',
  'ageRules',
  'rosterRules',
  'classificationRules',
  'raceRules',
  'finishRules',
  'scoringRules',
  'tieBreakers',
  'excludedTeamIds',
] as const satisfies (keyof TeamCup)[];

/** Cups with the same rules have the same key, even if one record contains `true` and the other contains 1. */
function cupDefinitionKey(cup: TeamCup | null | undefined): string {
  return cup ? JSON.stringify(DEFINITION_FIELDS.map((field) => canonical(cup[field]))) : '';
}

function canonical(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(canonical);
  // The backend may send booleans as 0 or 1.
  if (typeof value === 'boolean') return Number(value);
  if (typeof value !== 'object' || value === null) return value ?? null;
  return Object.entries(value)
    .filter(([name, field]) => name !== '__typename' && field != null)
    .sort(([a], [b]) => (a < b ? -1 : 1))
    .map(([name, field]) => [name, canonical(field)]);
}

export function isTeamCupReadPending(state: TeamCupState | null): boolean {
  const { stale, ready, read_model_pending } = state?.metrics ?? {};
  return stale === true || ready === false || read_model_pending === true || state?.cache_stale === true;
}

/** Shown after a race is reset, until the next response arrives. */
export function buildResetPendingTeamCupState(state: TeamCupState): TeamCupState {
  return {
    ...state,
    classifiedTeams: [],
    results: { rows: [], details: [] },
    metrics: { ...state.metrics, reset_pending: true },
  };
}

export interface RememberedCupState {
  scopeKey: string;
  state: TeamCupState;
}

interface TeamCupRead {
  eventToken: string;
  cupId: string;
  /** From the list of cups, which contains the current rules. */
  expectedCup: TeamCup | null | undefined;
  incoming: TeamCupState | null;
  previous: RememberedCupState | null;
  loading?: boolean;
  error?: boolean;
}

interface TeamCupReadSelection {
  state: TeamCupState | null;
  remember: RememberedCupState | null;
  refreshing: boolean;
}

/**
 * Never selects standings of another cup or from older rules. Incomplete standings never replace complete standings.
 */
export function selectTeamCupReadState(read: TeamCupRead): TeamCupReadSelection {
  const { eventToken, cupId, expectedCup, incoming, previous, loading = false, error = false } = read;
  const scopeKey = JSON.stringify([eventToken, cupId, cupDefinitionKey(expectedCup)]);
  const accepted = incoming && matchesRead(read, incoming) ? incoming : null;
  const show = (state: TeamCupState, refreshing: boolean) => ({
    state,
    remember: { scopeKey, state },
    refreshing,
  });

  if (accepted?.metrics?.reset_pending) return show(buildResetPendingTeamCupState(accepted), true);
  const isPending = isTeamCupReadPending(accepted);
  if (accepted && !isPending && Array.isArray(accepted.results?.rows)) return show(accepted, loading);
  return {
    state: previous?.scopeKey === scopeKey ? previous.state : null,
    remember: null,
    refreshing: !error && (loading || !accepted || isPending),
  };
}

function matchesRead(
  { eventToken, cupId, expectedCup }: TeamCupRead,
  { metrics, teamCup }: TeamCupState,
): boolean {
  const scope = metrics?.read_scope;
  if (scope && (scope.event_token !== eventToken || scope.team_cup_id !== cupId)) return false;
  return !teamCup || !expectedCup || cupDefinitionKey(teamCup) === cupDefinitionKey(expectedCup);
}
