/*
 * Groups participants into teams by name and checks each team against the rules of a cup.
 * `checkTeams` first collects all members, then reduces them to a roster with `isAdmitted`, which
 * tests group, age and gender. The size and gender mix of that roster, not of all members, give
 * the reasons why a team is not eligible. Teams that fail stay in the result with their reasons.
 */
import type { EventConfiguration, Participant, TeamCup, TeamCupAgeRules } from '../generated/records';
import { ageOn } from '../rules/ageGroupRules';
import { getParticipantGroupIds } from '../rules/participantGroupRules';
import { classifyGenderBucket } from '../rules/participantStatistics';
import { teamNameKey } from '../rules/teamCup';

export type CupEvent = Pick<EventConfiguration, 'start_date' | 'season_date' | 'gender_mapping'>;

export type TeamEligibilityReason =
  | 'below_minimum_roster'
  | 'above_maximum_roster'
  | 'mixed_min_one_each'
  | 'mixed_percentage'
  | 'min_female'
  | 'min_male'
  | 'below_required_scorers'
  | 'excluded_by_user';

export interface GenderCounts {
  male: number;
  female: number;
  other: number;
}

export interface Team {
  key: string;
  /** The team name as the first member spells it. */
  name: string;
  members: Participant[];
  /** The members who meet the rules of the cup. */
  roster: Participant[];
  /**
   * Empty if the team meets the rules checked here and is not excluded.
   */
  reasons: TeamEligibilityReason[];
}

export function checkTeams(cup: TeamCup, event: CupEvent, participants: readonly Participant[]): Team[] {
  const teams = new Map<string, Pick<Team, 'key' | 'name' | 'members'>>();
  for (const participant of participants) {
    const name = participant.team?.trim();
    if (!name) continue;
    // Teams are joined by key, so names that differ in spelling but share a key become one team.
    const key = teamNameKey(name);
    const team = teams.get(key) ?? { key, name, members: [] };
    team.members.push(participant);
    teams.set(key, team);
  }

  const excluded = new Set(cup.excludedTeamIds?.map(teamNameKey));
  // Numeric comparison puts "Team 2" before "Team 10".
  const collator = new Intl.Collator(undefined, { numeric: true });
  return [...teams.values()]
    .sort((a, b) => collator.compare(a.name, b.name))
    .map((team) => {
      const roster = team.members.filter((member) => isAdmitted(member, cup, event));
      const reasons = [...sizeReasons(cup, roster.length), ...mixReasons(cup, countGenders(roster, event))];
      if (excluded.has(team.key)) reasons.push('excluded_by_user');
      return { ...team, roster, reasons };
    });
}

export function countGenders(members: readonly Participant[], { gender_mapping }: CupEvent): GenderCounts {
  const genders = members.map(({ gender }) => classifyGenderBucket(gender, gender_mapping));
  const male = genders.filter((gender) => gender === 'MALE').length;
  const female = genders.filter((gender) => gender === 'FEMALE').length;
  // `other` is the remainder, so the three counts add up to the number of members: 10 members with
  // 5 male and 4 female leave 1.
  return { male, female, other: members.length - male - female };
}

function isAdmitted(member: Participant, cup: TeamCup, event: CupEvent): boolean {
  const group = cup.eligibility_group_id?.trim();
  if (group && !getParticipantGroupIds(member).includes(group)) return false;
  if (cup.ageRules?.enabled && !isOfAge(member, cup.ageRules, event)) return false;
  // A mixed cup admits any gender. Otherwise the classified gender must equal the type of the cup.
  return isMixed(cup) || classifyGenderBucket(member.gender, event.gender_mapping) === cup.teamRules?.type;
}

/**
 * A cup without a team type counts as mixed.
 */
const isMixed = ({ teamRules }: TeamCup) => teamRules?.type !== 'MALE' && teamRules?.type !== 'FEMALE';

function isOfAge(
  member: Participant,
  { reference, minAge, maxAge }: TeamCupAgeRules,
  { start_date, season_date }: CupEvent,
): boolean {
  const isByYear = reference === 'YEAR_OF_BIRTH';
  // With `YEAR_OF_BIRTH`, ages are calculated for the year of the season, as they are for age groups.
  const day = isByYear ? season_date || start_date : start_date || season_date;
  const ages = possibleAges(member, day, isByYear);
  // An unknown age is refused, and each possible age must be in range. With a birth year of 2000,
  // a minimum of 18 and the day 2018-06-01, the ages are 17 and 18, so the member is refused. By
  // year of birth the age is just 18, which passes.
  return ages.length > 0 && ages.every((age) => age >= (minAge ?? 0) && age <= (maxAge ?? Infinity));
}

/**
 * If only the year of birth is known, there are two possible ages, because the birthday may be before or after `day`.
 */
function possibleAges(
  { dob, yob }: Participant,
  day: string | null | undefined,
  isByYear: boolean,
): number[] {
  if (!day) return [];
  const year = day.slice(0, 4);
  // By year, the age is taken on 31 December, when the birthdays of that year have passed.
  const age = ageOn(isByYear ? `${year}-12-31` : day, dob);
  if (age !== null) return [age];
  if (!yob) return [];
  const ageThisYear = Number(year) - yob;
  return isByYear ? [ageThisYear] : [ageThisYear - 1, ageThisYear];
}

function sizeReasons({ rosterRules }: TeamCup, size: number): TeamEligibilityReason[] {
  if (size < (rosterRules?.minimumMembers ?? 1)) return ['below_minimum_roster'];
  // A maximum of 0 means no limit, as does a missing one. The default minimum of 1 above rejects
  // an empty roster.
  return size > (rosterRules?.maximumMembers || Infinity) ? ['above_maximum_roster'] : [];
}

function mixReasons(cup: TeamCup, { male, female, other }: GenderCounts): TeamEligibilityReason[] {
  const { mixedConfiguration, minFemaleMembers, minMaleMembers, minGenderPercentage } = cup.teamRules ?? {};
  if (!isMixed(cup)) return [];
  if (mixedConfiguration === 'PERCENTAGE') {
    // The smaller of the two genders must reach the percentage of the whole roster, including
    // `other`. With 3 male, 2 female and a minimum of 40, 200 >= 200 passes. One more member in
    // `other` makes it 200 >= 240, which fails. Multiplying avoids a division by zero for an empty
    // roster.
    const hasShare = Math.min(male, female) * 100 >= (minGenderPercentage ?? 0) * (male + female + other);
    return hasShare ? [] : ['mixed_percentage'];
  }
  if (mixedConfiguration !== 'MIN_ONE_EACH') return [];
  // Returning here keeps a missing gender from also being reported as below its minimum.
  if (male === 0 || female === 0) return ['mixed_min_one_each'];

  const reasons: TeamEligibilityReason[] = [];
  if (female < (minFemaleMembers ?? 1)) reasons.push('min_female');
  if (male < (minMaleMembers ?? 1)) reasons.push('min_male');
  return reasons;
}
