import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { AgeGroup, GenderMapping } from '../../renderer/domain/generated/records';
import { ageOn, calculateAgeGroupBirthBounds } from '../../renderer/domain/rules/ageGroupRules';
import { classifyGenderBucket } from '../../renderer/domain/rules/participantStatistics';
import type { StoredAgeGroup, StoredParticipant } from '../storage/records';

type IssueReason =
  | 'MISSING_DOB'
  | 'INVALID_DOB'
  | 'UNMAPPED_GENDER'
  | 'MISSING_RACE'
  | 'MULTIPLE_MATCHING_GROUPS'
  | 'NO_MATCHING_GROUP';
type RejectionReason = 'AGE_BELOW_ENTRY_THRESHOLD' | 'AGE_ABOVE_MAX' | 'RACE_MISMATCH' | 'GENDER_MISMATCH';

interface EvaluatedAgeGroup extends Pick<AgeGroup, 'code' | 'min_age' | 'max_age'> {
  age: number | null;
  age_reference: string;
  rejection_reasons: RejectionReason[];
}

interface ReportEntry extends Pick<
  StoredParticipant,
  'participant_token' | 'bib' | 'name' | 'lastname' | 'dob'
> {
  ages_by_reference: { SEASON_DATE: number | null; EVENT_START_DATE: number | null };
  age_group?: string;
  changed?: boolean;
  reason_code?: IssueReason;
  evaluated_groups?: EvaluatedAgeGroup[];
  retained_age_group?: string | null;
}

interface EventDates {
  season_date?: string | null;
  start_date?: string | null;
  gender_mapping?: GenderMapping | null;
}

/** Born between two days: the same day twice, or the whole year when only that is known. */
interface Birth {
  from: string;
  to: string;
}

/** Finds each participant's age group and tells about those who get none; nobody loses the one he has. */
export function assignAgeGroups(
  participants: Iterable<StoredParticipant>,
  ageGroups: readonly StoredAgeGroup[],
  event: EventDates,
) {
  const groups = ageGroups.map((group) => ({ group, bounds: calculateAgeGroupBirthBounds(group, event) }));
  const changed: StoredParticipant[] = [];
  const lists = {
    applied: [] as ReportEntry[],
    no_age_group_available: [] as ReportEntry[],
    duplicity: [] as ReportEntry[],
    insufficient_info: [] as ReportEntry[],
  };
  const age_group_counts: Record<string, number> = {};
  let scanned = 0;
  let yob_corrected = 0;

  for (const participant of participants) {
    scanned += 1;
    const found = findAgeGroup(participant, groups, event);
    const corrected = withYearOfBirth(participant);
    if (corrected !== participant) yob_corrected += 1;

    const { participant_token, bib, name, lastname, dob } = participant;
    const entry: ReportEntry = {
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

function listOf(reason: IssueReason) {
  if (reason === 'NO_MATCHING_GROUP') return 'no_age_group_available';
  return reason === 'MULTIPLE_MATCHING_GROUPS' ? 'duplicity' : 'insufficient_info';
}

interface BoundedGroup {
  group: StoredAgeGroup;
  bounds: ReturnType<typeof calculateAgeGroupBirthBounds>;
}

type Finding = { code: string } | { reason_code: IssueReason; evaluated_groups?: EvaluatedAgeGroup[] };

function findAgeGroup(participant: StoredParticipant, groups: BoundedGroup[], event: EventDates): Finding {
  if (!participant.dob && !participant.yob) return { reason_code: 'MISSING_DOB' };
  const birth = birthOf(participant);
  if (!birth) return { reason_code: 'INVALID_DOB' };

  const evaluated = groups.map((bounded) => evaluate(participant, birth, bounded, event));
  const matching = evaluated.filter((group) => group.rejection_reasons.length === 0);
  if (matching.length === 1) return { code: matching[0]!.code as string };
  if (matching.length > 1) return { reason_code: 'MULTIPLE_MATCHING_GROUPS', evaluated_groups: matching };

  // One more detail about the participant would have decided it.
  const isOnlyMissing = (reason: RejectionReason) =>
    evaluated.some(({ rejection_reasons }) => rejection_reasons.every((each) => each === reason));
  const isGenderKnown = classifyGenderBucket(participant.gender, event.gender_mapping) !== 'UNKNOWN';
  if (!isGenderKnown && isOnlyMissing('GENDER_MISMATCH')) return { reason_code: 'UNMAPPED_GENDER' };
  if (!participant.race_token && isOnlyMissing('RACE_MISMATCH')) return { reason_code: 'MISSING_RACE' };
  if (!participant.dob) return { reason_code: 'MISSING_DOB' };
  return { reason_code: 'NO_MATCHING_GROUP', evaluated_groups: evaluated };
}

function evaluate(
  participant: StoredParticipant,
  birth: Birth,
  { group, bounds }: BoundedGroup,
  event: EventDates,
): EvaluatedAgeGroup {
  const isTooYoung = bounds.max_dob === null || birth.to > bounds.max_dob;
  const isTooOld = !isTooYoung && birth.from < (bounds.min_dob ?? '');
  const reference = (isTooOld ? group.max_age_reference : group.min_age_reference) ?? group.age_reference;
  const isStartDay = reference === 'EVENT_START_DATE';
  const referenceDay = isStartDay ? event.start_date : event.season_date || event.start_date;
  const isElsewhere = Boolean(group.races?.length) && !group.races?.includes(participant.race_token ?? '');

  const rejection_reasons: RejectionReason[] = [];
  if (isTooYoung) rejection_reasons.push('AGE_BELOW_ENTRY_THRESHOLD');
  if (isTooOld) rejection_reasons.push('AGE_ABOVE_MAX');
  if (isElsewhere) rejection_reasons.push('RACE_MISMATCH');
  if (!isForGender(group, participant, event)) rejection_reasons.push('GENDER_MISMATCH');
  return {
    code: group.code,
    age: ageOn(referenceDay, participant.dob),
    age_reference: isStartDay ? 'EVENT_START_DATE' : 'SEASON_DATE',
    min_age: group.min_age,
    max_age: group.max_age,
    rejection_reasons,
  };
}

function isForGender(group: AgeGroup, participant: StoredParticipant, event: EventDates): boolean {
  const wanted = (group.gender ?? '').trim().toUpperCase();
  if (wanted === '' || wanted === 'ALL') return true;
  const gender = classifyGenderBucket(participant.gender, event.gender_mapping);
  return classifyGenderBucket(wanted, event.gender_mapping) === gender;
}

function birthOf({ dob, yob }: StoredParticipant): Birth | null {
  if (!dob) return { from: `${yob}-01-01`, to: `${yob}-12-31` };
  return wallClockMillis(dob) === null ? null : { from: dob.slice(0, 10), to: dob.slice(0, 10) };
}

function withYearOfBirth(participant: StoredParticipant): StoredParticipant {
  const year = wallClockMillis(participant.dob) === null ? null : Number(participant.dob?.slice(0, 4));
  return !year || participant.yob === year ? participant : { ...participant, yob: year };
}
