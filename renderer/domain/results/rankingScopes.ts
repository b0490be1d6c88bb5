/*
 * Describes the ranking scopes: a label for each, the row field whose value splits rows into
 * groups, and the dotted path where the rank is stored. The two lookup functions accept any
 * string, so callers need not check a scope first.
 */
import type { RankedRow } from './competitionRanking';

export type RankingScope =
  'OVERALL' | 'GENDER' | 'AGE_GROUP' | 'CLUB' | 'CITY' | 'COUNTRY' | 'TEAM' | 'GROUP';
type ScopeField = Exclude<keyof RankedRow, 'rankings' | 'group_ids' | 'participant_token'>;

export const SCOPE_TO_LABEL: Readonly<Record<RankingScope, string>> = {
  OVERALL: 'Overall',
  GENDER: 'Gender',
  AGE_GROUP: 'Age group',
  CLUB: 'Club',
  CITY: 'City',
  COUNTRY: 'Country',
  TEAM: 'Team',
  GROUP: 'Group',
};

export const GROUP_FIELD_BY_SCOPE: Readonly<Partial<Record<RankingScope, ScopeField>>> = {
  GENDER: 'gender',
  AGE_GROUP: 'age_group',
  CLUB: 'club',
  CITY: 'city',
  COUNTRY: 'country',
  TEAM: 'team',
  GROUP: 'group_id',
};

export const RANK_FIELD_BY_SCOPE: Readonly<Record<RankingScope, string>> = {
  OVERALL: 'rankings.global_rank',
  GENDER: 'rankings.gender_rank',
  AGE_GROUP: 'rankings.age_group_rank',
  CLUB: 'rankings.club_rank',
  CITY: 'rankings.city_rank',
  COUNTRY: 'rankings.country_rank',
  TEAM: 'rankings.team_rank',
  GROUP: 'rankings.group_rank',
};

export const RESULT_RANKING_SCOPES = Object.keys(SCOPE_TO_LABEL) as readonly RankingScope[];

/**
 * Gives undefined for OVERALL, which has no grouping field, as well as for unknown names. The
 * own-key check keeps inherited names such as 'toString' from matching.
 */
export function fieldOfScope(scope: string): ScopeField | undefined {
  return Object.hasOwn(GROUP_FIELD_BY_SCOPE, scope) ? GROUP_FIELD_BY_SCOPE[scope as RankingScope] : undefined;
}

/**
 * An unknown scope falls back to the overall rank path.
 */
export function rankPathOfScope(scope: string): string {
  return Object.hasOwn(RANK_FIELD_BY_SCOPE, scope)
    ? RANK_FIELD_BY_SCOPE[scope as RankingScope]
    : RANK_FIELD_BY_SCOPE.OVERALL;
}
