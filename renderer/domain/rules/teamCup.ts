/*
 * Holds the defaults and option lists of a team cup, and reads stored cups tolerantly: unknown tie
 * breakers are dropped, and unknown scoring settings are replaced. `scoringOf` reduces the stored
 * rules to three settled choices, and the label and points functions take its result to decide
 * whether a total is shown as a time or as points.
 */
import { formatSignedHms } from '../formats/formatSignedHms';
import type { TeamCup, TeamCupPoints, TeamCupScoringRules } from '../generated/records';

/**
 * The first entry of this list and of the next two is the fallback in `oneOf`, so a new order
 * changes how cups with missing settings are scored.
 */
const TEAM_CUP_SCORING_MODES = ['POSITION', 'POINTS_TABLE', 'TIME'] as const;
const TEAM_CUP_RANK_SOURCES = ['GLOBAL', 'GENDER', 'AGE_GROUP'] as const;
const TEAM_CUP_TIME_AGGREGATIONS = ['SUM', 'AVERAGE', 'MEDIAN'] as const;
export const TEAM_CUP_TIE_BREAKERS = [
  'BEST_INDIVIDUAL',
  'BEST_NEXT_SCORER',
  'MOST_FINISHERS',
  'TOTAL_TIME',
  'HEAD_TO_HEAD',
] as const;

export type TeamCupRankSource = (typeof TEAM_CUP_RANK_SOURCES)[number];
export type TeamCupTieBreaker = (typeof TEAM_CUP_TIE_BREAKERS)[number];

/**
 * Position 1 gets 100 points and position 10 gets 45. Lower positions have no entry.
 */
export const DEFAULT_POINTS_TABLE: readonly TeamCupPoints[] = [100, 90, 80, 75, 70, 65, 60, 55, 50, 45].map(
  (points, index) => ({ position: index + 1, points }),
);

/**
 * Each call creates new objects and arrays, and copies the points table entry by entry, so that
 * editing one cup can't change the shared default.
 */
export function createDefaultTeamCup(): TeamCup {
  return {
    id: null,
    name: '',
    description: '',
    status: 'published',
    classifiedTeamsCount: 0,
    eligibility_group_id: null,
    teamRules: {
      type: 'MIXED',
      mixedConfiguration: 'MIN_ONE_EACH',
      minFemaleMembers: 1,
      minMaleMembers: 1,
      minGenderPercentage: 30,
      notes: '',
    },
    ageRules: { enabled: false, reference: 'EVENT_DAY', minAge: null, maxAge: null },
    rosterRules: { minimumMembers: 2, maximumMembers: 6, allowIncompleteTeams: false },
    classificationRules: { mode: 'TOP_X', bestOfCount: 3 },
    raceRules: [],
    finishRules: {
      mustFinish: true,
      requireScoringFinishers: true,
      allowDNSWithPenalty: false,
      allowDNFWithPenalty: false,
      penaltyPoints: 0,
      allowDisqualified: false,
    },
    scoringRules: {
      mode: 'POSITION',
      rankSource: 'GLOBAL',
      customPointsTable: DEFAULT_POINTS_TABLE.map((entry) => ({ ...entry })),
      timeAggregation: 'SUM',
      mixedNotes: '',
    },
    tieBreakers: ['BEST_NEXT_SCORER', 'BEST_INDIVIDUAL'],
    customTieBreakerNote: '',
    tags: [],
    excludedTeamIds: [],
  };
}

/** Ignores letter case, leading and trailing spaces, the type of apostrophe and the encoding of accents. */
export const teamNameKey = (name: string | null | undefined): string =>
  (name ?? '').normalize('NFC').replace(/[‘’]/g, "'").trim().toLowerCase();

/**
 * Skips entries without a token, and returns a repeated token once, at its first position. A
 * missing cup gives an empty list.
 */
export function raceTokensOf(cup: TeamCup | null | undefined): string[] {
  return [...new Set(cup?.raceRules?.flatMap(({ raceToken }) => raceToken || []))];
}

/**
 * Keeps the stored order, because only unknown values are left out.
 */
export function tieBreakersOf({ tieBreakers }: TeamCup): TeamCupTieBreaker[] {
  return (tieBreakers ?? []).flatMap((value) => TEAM_CUP_TIE_BREAKERS.find((known) => known === value) ?? []);
}

export type TeamCupScoring = ReturnType<typeof scoringOf>;

/** Missing or unknown settings get the first option. */
export function scoringOf(rules: TeamCupScoringRules | null | undefined) {
  return {
    mode: oneOf(TEAM_CUP_SCORING_MODES, rules?.mode),
    rankSource: oneOf(TEAM_CUP_RANK_SOURCES, rules?.rankSource),
    timeAggregation: oneOf(TEAM_CUP_TIME_AGGREGATIONS, rules?.timeAggregation),
  };
}

/**
 * The tuple type demands at least one value, so `values[0]` exists.
 */
function oneOf<Value>(values: readonly [Value, ...Value[]], value: unknown): Value {
  return values.find((known) => known === value) ?? values[0];
}

export const AGGREGATION_LABELS = { SUM: 'Sum of times', AVERAGE: 'Average time', MEDIAN: 'Median time' };

/** Returns a translation key. */
export function totalLabel({ mode, timeAggregation }: TeamCupScoring): string {
  return mode === 'TIME' ? AGGREGATION_LABELS[timeAggregation] : 'Points';
}

/**
 * Zero is formatted, but a missing or negative time gives an empty string.
 */
export function formatNonNegativeHms(millis: number | null | undefined): string {
  return millis != null && millis >= 0 ? formatSignedHms(millis) : '';
}

/**
 * Formats points without their sign. In cups ranked by time or position, points are stored as negative numbers, so that
 * more points are always better.
 */
export function teamCupPointsDisplay(points: unknown, { mode }: TeamCupScoring): string {
  if (typeof points !== 'number' || !Number.isFinite(points)) return '';
  // Times are stored negated: -3,600,000 is formatted as 3,600,000 milliseconds.
  if (mode === 'TIME') return formatNonNegativeHms(-points);
  // A stored -12 is shown as 12 in position mode, while points from a table keep their sign.
  return String(mode === 'POSITION' ? Math.abs(points) : points);
}
