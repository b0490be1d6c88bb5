import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { AgeGroup, GenderMapping } from '../../renderer/domain/generated/records';
import type {
  AgeGroupIssueReason,
  AgeGroupRejectionReason,
  AgeGroupReportEntry,
  EvaluatedAgeGroup,
} from '../../renderer/domain/rules/ageGroupReport';
import {
  ageGroupGender,
  ageOn,
  birthWindows,
  calculateAgeGroupBirthBounds,
  isAgeGroupOfRace,
  normalizeAgeReference,
  referenceDate,
} from '../../renderer/domain/rules/ageGroupRules';
import { classifyGenderBucket } from '../../renderer/domain/rules/participantStatistics';
import { isSameValue } from '../storage/recordChanges';
import type { StoredAgeGroup, StoredParticipant } from '../storage/records';
import { yieldToReadings } from '../yieldToReadings';
import { withYearOfBirth } from './participantRecord';

interface AgeGroupSettings {
  season_date?: string | null;
  start_date?: string | null;
  gender_mapping?: GenderMapping | null;
}

/** The earliest and the latest possible date of birth. They differ if only the year is known. */
interface Birth {
  from: string;
  to: string;
}

/** The number of participants per step. */
const STEP = 2000;

/** Participants without a matching group are reported and keep their current age group. */
export async function assignAgeGroups(
  participants: readonly StoredParticipant[],
  ageGroups: readonly StoredAgeGroup[],
  event: AgeGroupSettings,
) {
  const findingOf = ageGroupFinder(ageGroups, event);
  const changed: StoredParticipant[] = [];
  const lists = {
    applied: [] as AgeGroupReportEntry[],
    no_age_group_available: [] as AgeGroupReportEntry[],
    duplicity: [] as AgeGroupReportEntry[],
    insufficient_info: [] as AgeGroupReportEntry[],
  };
  const age_group_counts: Record<string, number> = {};
  let scanned = 0;
  let yob_corrected = 0;

  for (const participant of participants) {
    scanned += 1;
    if (scanned % STEP === 0) await yieldToReadings();
    const found = findingOf(participant);
    const corrected = withYearOfBirth(participant);
    if (corrected !== participant) yob_corrected += 1;

    const { participant_token, bib, name, lastname, dob } = participant;
    const entry: AgeGroupReportEntry = {
      participant_token,
      bib,
      name,
      lastname,
      dob,
      ages_by_reference: {
        SEASON_DATE: ageOn(event.season_date || event.start_date, dob),
        EVENT_START_DATE: ageOn(event.start_date, dob),
      },
    };
    if ('code' in found) {
      const isNew = participant.age_group !== found.code;
      lists.applied.push({ ...entry, age_group: found.code, changed: isNew });
      age_group_counts[found.code] = (age_group_counts[found.code] ?? 0) + 1;
      if (isNew || corrected !== participant) changed.push({ ...corrected, age_group: found.code });
      continue;
    }
    const { reason_code, evaluated_groups } = found;
    lists[listOf(reason_code)].push({
      ...entry,
      reason_code,
      evaluated_groups,
      retained_age_group: participant.age_group || null,
    });
    if (corrected !== participant) changed.push(corrected);
  }

  const newlyAssigned = lists.applied.filter((entry) => entry.changed).length;
  const report = {
    ...lists,
    summary: {
      participants_scanned: scanned,
      assigned: lists.applied.length,
      changed: newlyAssigned,
      unchanged: lists.applied.length - newlyAssigned,
      insufficient_info: lists.insufficient_info.length,
      no_age_group_available: lists.no_age_group_available.length,
      duplicity: lists.duplicity.length,
      yob_corrected,
      age_group_counts,
    },
    meta: {
      season_date: event.season_date || event.start_date || null,
      event_start_date: event.start_date ?? null,
      yob_corrected,
    },
  };
  return { changed, report };
}

/**
 * Returns the participants whose age group changes when the event's dates or gender mapping change. An age group that
 * did not fit the participant before the change must have been set by hand, so it is kept.
 */
export async function participantsWithNewAgeGroup(
  participants: readonly StoredParticipant[],
  ageGroups: readonly StoredAgeGroup[],
  before: AgeGroupSettings,
  after: AgeGroupSettings,
): Promise<StoredParticipant[]> {
  const settings = ['season_date', 'start_date', 'gender_mapping'] as const;
  if (settings.every((name) => isSameValue(before[name], after[name]))) return [];
  const oldFindingOf = ageGroupFinder(ageGroups, before);
  const findingOf = ageGroupFinder(ageGroups, after);
  const moved: StoredParticipant[] = [];
  for (const [index, participant] of participants.entries()) {
    if (index % STEP === 0) await yieldToReadings();
    const { age_group } = participant;
    if (!age_group || codeOf(oldFindingOf(participant)) !== age_group) continue;
    const code = codeOf(findingOf(participant));
    if (code && code !== age_group) moved.push({ ...participant, age_group: code });
  }
  return moved;
}

function listOf(reason: AgeGroupIssueReason) {
  if (reason === 'NO_MATCHING_GROUP') return 'no_age_group_available';
  return reason === 'MULTIPLE_MATCHING_GROUPS' ? 'duplicity' : 'insufficient_info';
}

interface BoundedGroup {
  group: StoredAgeGroup;
  /**
   * `limits` are the dates of birth that the group's own ages allow. `window` also takes neighbouring groups into
   * account.
   */
  limits: BirthBounds;
  window: BirthBounds;
  mismatches: AgeGroupRejectionReason[];
}

type BirthBounds = ReturnType<typeof calculateAgeGroupBirthBounds>;

/** Returns the age groups for one gender in one race. */
function boundedGroups(
  ageGroups: readonly StoredAgeGroup[],
  gender: string,
  raceToken: string | null | undefined,
  event: AgeGroupSettings,
): BoundedGroup[] {
  const isForGender = (group: AgeGroup) => [gender, 'ALL'].includes(ageGroupGender(group));
  const own = ageGroups.filter((group) => isForGender(group) && isAgeGroupOfRace(group, raceToken));
  const windows = birthWindows(own, event);
  return ageGroups.map((group) => {
    const limits = calculateAgeGroupBirthBounds(group, event);
    const mismatches: AgeGroupRejectionReason[] = [];
    if (!isAgeGroupOfRace(group, raceToken)) mismatches.push('RACE_MISMATCH');
    if (!isForGender(group)) mismatches.push('GENDER_MISMATCH');
    return { group, limits, window: windows[own.indexOf(group)] ?? limits, mismatches };
  });
}

type Finding =
  { code: string } | { reason_code: AgeGroupIssueReason; evaluated_groups?: EvaluatedAgeGroup[] };

const codeOf = (finding: Finding) => ('code' in finding ? finding.code : null);

function ageGroupFinder(ageGroups: readonly StoredAgeGroup[], event: AgeGroupSettings) {
  const groupsOfKind = new Map<string, BoundedGroup[]>();
  return (participant: StoredParticipant): Finding => {
    const gender = classifyGenderBucket(participant.gender, event.gender_mapping);
    const kind = `${gender} ${participant.race_token}`;
    const groups = groupsOfKind.get(kind) ?? boundedGroups(ageGroups, gender, participant.race_token, event);
    groupsOfKind.set(kind, groups);
    return findAgeGroup(participant, groups, event);
  };
}

function findAgeGroup(
  participant: StoredParticipant,
  groups: BoundedGroup[],
  event: AgeGroupSettings,
): Finding {
  if (!participant.dob && !participant.yob) return { reason_code: 'MISSING_DOB' };
  const birth = birthOf(participant);
  if (!birth) return { reason_code: 'INVALID_DOB' };

  const matching = groups.filter(
    ({ mismatches, window }) => mismatches.length === 0 && !isMissed(birth, window),
  );
  if (matching.length === 1) return { code: matching[0]!.group.code };
  const evaluateAll = (bounded: BoundedGroup[]) =>
    bounded.map((group) => evaluate(participant, birth, group, event));
  if (matching.length > 1)
    return { reason_code: 'MULTIPLE_MATCHING_GROUPS', evaluated_groups: evaluateAll(matching) };
  const evaluated = evaluateAll(groups);

  // Whether a group would match if one missing detail of the participant were known.
  const isOnlyMissing = (reason: AgeGroupRejectionReason) =>
    evaluated.some(({ rejection_reasons }) => rejection_reasons.every((each) => each === reason));
  const isGenderKnown = classifyGenderBucket(participant.gender, event.gender_mapping) !== 'UNKNOWN';
  if (!isGenderKnown && isOnlyMissing('GENDER_MISMATCH')) return { reason_code: 'UNMAPPED_GENDER' };
  if (!participant.race_token && isOnlyMissing('RACE_MISMATCH')) return { reason_code: 'MISSING_RACE' };
  if (!participant.dob) return { reason_code: 'MISSING_DOB' };
  return { reason_code: 'NO_MATCHING_GROUP', evaluated_groups: evaluated };
}

const isBornTooLate = (birth: Birth, { max_dob }: BirthBounds) => max_dob === null || birth.to > max_dob;
const isBornTooEarly = (birth: Birth, { min_dob }: BirthBounds) => birth.from < (min_dob ?? '');
const isMissed = (birth: Birth, window: BirthBounds) =>
  isBornTooLate(birth, window) || isBornTooEarly(birth, window);

function evaluate(
  participant: StoredParticipant,
  birth: Birth,
  { group, limits, window, mismatches }: BoundedGroup,
  event: AgeGroupSettings,
): EvaluatedAgeGroup {
  const isTooYoung = isBornTooLate(birth, window);
  const isTooOld = !isTooYoung && isBornTooEarly(birth, window);
  const reference = (isTooOld ? group.max_age_reference : group.min_age_reference) ?? group.age_reference;

  const rejection_reasons = [...mismatches];
  if (isTooYoung) rejection_reasons.unshift('AGE_BELOW_ENTRY_THRESHOLD');
  if (isTooOld) {
    rejection_reasons.unshift(
      isBornTooEarly(birth, limits) ? 'AGE_ABOVE_MAX' : 'NEXT_ENTRY_THRESHOLD_REACHED',
    );
  }
  return {
    code: group.code,
    age: ageOn(referenceDate(reference, event), participant.dob),
    age_reference: normalizeAgeReference(reference),
    min_age: group.min_age,
    max_age: group.max_age,
    rejection_reasons,
  };
}

function birthOf({ dob, yob }: StoredParticipant): Birth | null {
  if (!dob) return { from: `${yob}-01-01`, to: `${yob}-12-31` };
  return wallClockMillis(dob) === null ? null : { from: dob.slice(0, 10), to: dob.slice(0, 10) };
}
