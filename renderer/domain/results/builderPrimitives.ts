import { wallClockMillis } from '../formats/wallClock';
import type {
  EventConfiguration,
  GenderMapping,
  Group,
  Participant,
  Passing,
  Segment,
} from '../generated/records';
import { getParticipantGroupIds } from '../rules/participantGroupRules';
import { individualStart, secondsToMillis } from '../rules/raceTimeCalculation';

/**
 * Rules that all results builders share. Instants are wall-clock milliseconds, so that times do not depend on the
 * computer's time zone. Builders detect changed records by comparing object references. A changed record must therefore
 * be a new object.
 */

export type EventForRace = EventConfiguration & { segments?: Segment[] | null };

/** The first crossing in a time trial that has a section before the first lap. */
export interface InitialSection {
  timestamp: string | null;
  time_millis: number | null;
  distance_meters: number | null;
}

export type ResultParticipant = Participant & { initial_section?: InitialSection | null };

/** Makes every field required, unlike `Pick`. */
type FieldsOfRows = {
  [
    Field in
      | 'participant_token'
      | 'bib'
      | 'chip'
      | 'name'
      | 'lastname'
      | 'gender'
      | 'age_group'
      | 'group_id'
      | 'custom_fields'
  ]: Participant[Field];
};

/**
 * Fields that every result row copies from its participant. Each builder copies the fields one by one, because
 * spreading a shared object takes twice as long for a large race. The compiler reports missing fields.
 */
export interface ParticipantFields extends FieldsOfRows {
  /** `group_ids`, `initial_section` and `tt_initial_section_missing` are set only if the participant has them. */
  group_ids?: string[];
  initial_section?: InitialSection;
  tt_initial_section_missing?: boolean;
  participant_status: Participant['status'];
  individual_start_time: string | null;
}

export type OriginFields = { [Field in 'club' | 'city' | 'country' | 'team']: Participant[Field] };

/** Returns undefined if the record contains only the primary group. */
export function groupIdsOf(participant: ResultParticipant): string[] | undefined {
  return participant.group_ids == null ? undefined : getParticipantGroupIds(participant);
}

export function getRaceStartDate(event: EventForRace | null | undefined, raceToken: unknown): number | null {
  const race = event?.races?.find((candidate) => candidate.race_token === raceToken);
  return race ? wallClockMillis(race.start_timestamp) : null;
}

/** Returns when a participant's clock starts: at their individual start time if they have one, otherwise at the gun. */
export function participantStartMillis<Start extends number | null>(
  raceStart: Start,
  individualStartTime: Participant['individual_start_time'],
): Start | number {
  if (raceStart === null || !individualStartTime) return raceStart;
  return individualStart(raceStart, individualStartTime);
}

export function sortByInstant(passings: Passing[]): Passing[] {
  if (passings.length < 2) return passings;
  const instants = new Map(passings.map((passing) => [passing, wallClockMillis(passing.timestamp) ?? 0]));
  return passings.sort((a, b) => instants.get(a)! - instants.get(b)!);
}

export function groupTimeDifferenceSeconds(
  groups: readonly Group[] | null | undefined,
  groupId: Participant['group_id'],
): number {
  const group = groups?.find((candidate) => candidate.label === groupId);
  return Number(group?.time_difference) || 0;
}

/** A reward is a negative number. Returns null if the resulting time is not positive. */
export function addPenaltyOrReward(
  millis: number | null | undefined,
  participant: Pick<Participant, 'penalty_or_reward_time_seconds'>,
): number | null {
  if (millis == null || !Number.isFinite(millis)) return null;
  const total = millis + secondsToMillis(participant.penalty_or_reward_time_seconds);
  return Number.isFinite(total) && total > 0 ? total : null;
}

export function isSameSegment(a: Segment | null | undefined, b: Segment | null | undefined): boolean {
  if (!a || !b) return false;
  if (a.segment_token && b.segment_token) return a.segment_token === b.segment_token;
  return segmentKey(a) === segmentKey(b);
}

function segmentKey(segment: Segment): string {
  const { segment_token, name, order, checkpoint_from, lap_from, checkpoint_to, lap_to } = segment;
  const parts = [segment_token, name, order, checkpoint_from, lap_from, checkpoint_to, lap_to];
  return parts.map((part) => part ?? '').join('|');
}

export function raceOrderOverrideGroupIds(segment: Segment | null | undefined): string[] {
  const groupIds: unknown = segment?.race_order_override_group_ids;
  if (!Array.isArray(groupIds)) return [];
  return [...new Set(groupIds.map((groupId) => String(groupId ?? '').trim()))].filter(
    (groupId) => groupId !== '',
  );
}

export function segmentOverridesGroup(
  segment: Segment | null | undefined,
  groupId: Participant['group_id'],
): boolean {
  const label = String(groupId ?? '').trim();
  return label !== '' && raceOrderOverrideGroupIds(segment).includes(label);
}

/** Returns the group's own ranking segment if it has one, otherwise the race-order segment. */
export function groupRankingSegment(
  segments: readonly Segment[],
  groupId: Participant['group_id'],
): Segment | undefined {
  return segments.find((segment) => segmentOverridesGroup(segment, groupId)) ?? raceOrderSegment(segments);
}

export function raceOrderSegment(segments: readonly Segment[]): Segment | undefined {
  return segments.find((segment) => segment.race_order_segment === true);
}

/** Sorted by `order`. */
export function segmentsOfRace(event: EventForRace, raceToken: unknown): Segment[] {
  const segments = (event.segments ?? []).filter((segment) => segment.race_token === raceToken);
  return segments.sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
}

/** Events saved by older versions use different field names, or lists of spellings. */
type GenderMappingRecord = GenderMapping &
  Partial<Record<'male' | 'female' | 'value_for_other' | 'other', unknown>>;

/** Returns a function that replaces any spelling of a gender with the first spelling in the event's mapping. */
export function createGenderNormalizer(
  event: Pick<EventForRace, 'gender_mapping'> | null | undefined,
): (gender: unknown) => string {
  const mapping: GenderMappingRecord = event?.gender_mapping ?? {};
  const genders = [
    { spellings: listOf(mapping.value_for_male || mapping.male || 'M'), fallback: 'M' },
    { spellings: listOf(mapping.value_for_female || mapping.female || 'F'), fallback: 'F' },
    { spellings: listOf(mapping.value_for_other || mapping.other || 'O'), fallback: 'O' },
  ];
  const unified = new Map<string, string>();
  for (const { spellings, fallback } of genders) {
    for (const spelling of spellings) {
      const key = spelling.toLowerCase();
      if (!unified.has(key)) unified.set(key, spellings[0] ?? fallback);
    }
  }
  return (gender) => {
    const text = String(gender ?? '').trim();
    return unified.get(text.toLowerCase()) ?? text;
  };
}

function listOf(value: unknown): string[] {
  const values: unknown[] = Array.isArray(value) ? value : String(value).split(',');
  return values.map((entry) => String(entry ?? '').trim()).filter((entry) => entry !== '');
}
