/*
 * Builds the chart items for the gender, age group and group modes, either from single
 * participants or from rows that are already counted. Both ways reduce their input to pairs of id
 * and count, add these up in countIds and turn the sums into sorted items with label, colour and
 * share. Gender items are then put into a fixed order, and group shares are recalculated against
 * the number of people. The second half checks a stored mode and filter against the finished
 * distributions and works out which stored values have to be corrected.
 */
import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import type { GenderMapping } from '../../domain/generated/records';
import { getParticipantGroupIds } from '../../domain/rules/participantGroupRules';
import {
  classifyGenderBucket,
  DEMOGRAPHICS_MODES,
  GENDER_BUCKETS,
  NO_AGE_GROUP,
  NO_GROUP_KEY,
  type CountedParticipant,
  type DemographicsFilter,
  type DemographicsMode,
} from '../../domain/rules/participantStatistics';
import { shareOf, type ChartItem, type SummaryRow } from './chartItems';

export type DemographicsDistributions = Record<DemographicsMode, ChartItem[]>;

export function genderBucketLabel(t: TFunction, bucket: string): string {
  if (bucket === 'FEMALE') return t('Female');
  return bucket === 'MALE' ? t('Male') : t('Unknown');
}

export function genderBucketColor({ palette }: Theme, bucket: string): string {
  const { female, male, noGender } = palette.genderColors;
  if (bucket === 'FEMALE') return female;
  return bucket === 'MALE' ? male : noGender;
}

export function ageGroupLabel(t: TFunction, id: string): string {
  return id === '' || id === NO_AGE_GROUP ? t('No age group available') : id;
}

export function groupLabel(t: TFunction, id: string): string {
  return id === '' || id === NO_GROUP_KEY ? t('No group available') : id;
}

/** Depends only on the id, so that the item has the same colour on every screen. */
export function bucketColor({ palette }: Theme, id: string): string {
  // The position in this list decides the colour, so reordering, adding or removing an entry
  // recolours existing items.
  const colors = [
    palette.primary.main,
    palette.secondary.main,
    palette.info.main,
    palette.success.main,
    palette.warning.main,
    palette.error.main,
    palette.genderColors.female,
    palette.genderColors.male,
    palette.rankColors.third,
    palette.rankColors.fourth,
    palette.custom.accent,
  ];
  // For "A1" the character codes are 65 and 49. Their sum 114 leaves 4 when divided by the 11
  // colours, which selects the warning colour. Different ids can share a colour.
  const sum = Array.from(id).reduce((total, character) => total + character.charCodeAt(0), 0);
  return colors[sum % colors.length]!;
}

interface BucketTexts {
  labelOf: (id: string) => string;
  colorOf: (id: string) => string;
}

/**
 * An entry is whatever should be counted once: a participant for age groups, or a single
 * membership for groups.
 */
interface ParticipantBuckets<Entry> extends BucketTexts {
  participants: readonly Entry[];
  bucketIdOf: (participant: Entry) => string;
}

function bucketParticipants<Entry>({
  participants,
  bucketIdOf,
  ...texts
}: ParticipantBuckets<Entry>): ChartItem[] {
  return sortedItems(countIds(participants.map((participant) => [bucketIdOf(participant), 1])), texts);
}

interface SummaryBuckets extends BucketTexts {
  rows: readonly SummaryRow[];
  normalise: (value: SummaryRow['value']) => string;
}

function bucketSummaryRows({ rows, normalise, ...texts }: SummaryBuckets): ChartItem[] {
  // A count that is missing or not a number adds 0. Rows whose values are equal after normalising
  // are added together.
  return sortedItems(countIds(rows.map((row) => [normalise(row.value), Number(row.count) || 0])), texts);
}

/**
 * Entries with an empty id are dropped, so they get no slice and do not enter the total behind the
 * percentages. The pairs A 1, empty 1 and A 1 give just A with 2.
 */
function countIds(entries: readonly (readonly [id: string, count: number])[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const [id, count] of entries) {
    if (id !== '') counts.set(id, (counts.get(id) ?? 0) + count);
  }
  return counts;
}

/**
 * Shares refer to the sum of these counts: 3 and 1 become 75 and 25 percent. Larger items come
 * first, and equal ones are ordered by label.
 */
function sortedItems(counts: ReadonlyMap<string, number>, { labelOf, colorOf }: BucketTexts): ChartItem[] {
  const total = sumOf([...counts.values()]);
  return [...counts]
    .map(([id, value]) => ({
      id,
      label: labelOf(id),
      value,
      color: colorOf(id),
      percentage: shareOf(value, total),
    }))
    .sort((a, b) => b.value - a.value || a.label.localeCompare(b.label));
}

interface Texts {
  t: TFunction;
  theme: Theme;
  genderMapping?: GenderMapping | null;
}

interface DemographicsInput extends Texts {
  participants: readonly CountedParticipant[];
}

export function buildDemographicsDistributions(input: DemographicsInput): DemographicsDistributions {
  const { participants, genderMapping } = input;
  const genders = participants.map(({ gender }) => [classifyGenderBucket(gender, genderMapping), 1] as const);
  // Holds one entry per group of each participant, so its length can exceed the number of
  // participants. That is why asSharesOf replaces the percentages below. If three of four
  // participants are in A and two in B, the shares are 75 and 50 percent.
  const memberships = participants.flatMap(getParticipantGroupIds);
  return {
    gender: genderItems(countIds(genders), input),
    age_group: bucketParticipants({
      participants,
      // Participants without an age group get the empty id and are left out, so the shares cover
      // only those who have one.
      bucketIdOf: ({ age_group }) => age_group?.trim() ?? '',
      ...ageGroupTexts(input),
    }),
    group: asSharesOf(
      participants.length,
      bucketParticipants({ participants: memberships, bucketIdOf: (id) => id.trim(), ...groupTexts(input) }),
    ),
  };
}

export interface DemographicsSummary {
  participantsCount?: number | null;
  genderRows?: readonly SummaryRow[] | null;
  ageGroupRows?: readonly SummaryRow[] | null;
  groupRows?: readonly SummaryRow[] | null;
}

/**
 * Gives the same result shape as buildDemographicsDistributions, but from counted rows. The group
 * shares are based on the sum of the gender counts, because the group rows can count a participant
 * several times. Without gender rows this sum is 0, and shareOf then returns 0 for every group.
 */
export function demographicsDistributionsFromSummary(
  input: DemographicsSummary & Texts,
): DemographicsDistributions {
  const genders = (input.genderRows ?? []).map(
    ({ value, count }) => [classifyGenderBucket(value, input.genderMapping), Number(count) || 0] as const,
  );
  const normalise = (value: SummaryRow['value']) => value?.trim() ?? '';
  return {
    gender: genderItems(countIds(genders), input),
    age_group: bucketSummaryRows({ rows: input.ageGroupRows ?? [], normalise, ...ageGroupTexts(input) }),
    group: asSharesOf(
      sumOf(genders.map(([, count]) => count)),
      bucketSummaryRows({ rows: input.groupRows ?? [], normalise, ...groupTexts(input) }),
    ),
  };
}

function genderItems(counts: ReadonlyMap<string, number>, { t, theme }: Texts): ChartItem[] {
  const items = sortedItems(counts, {
    labelOf: (id) => genderBucketLabel(t, id),
    colorOf: (id) => genderBucketColor(theme, id),
  });
  // Replaces the order by size with the order of GENDER_BUCKETS and leaves out buckets that count
  // nobody.
  return GENDER_BUCKETS.flatMap((bucket) => items.filter(({ id, value }) => id === bucket && value > 0));
}

function ageGroupTexts({ t, theme }: Texts): BucketTexts {
  return { labelOf: (id) => ageGroupLabel(t, id), colorOf: (id) => bucketColor(theme, id) };
}

function groupTexts({ t, theme }: Texts): BucketTexts {
  return { labelOf: (id) => groupLabel(t, id), colorOf: (id) => bucketColor(theme, id) };
}

/** The percentages can add up to more than 100, because a participant can be in several groups. */
function asSharesOf(participantsCount: number, items: ChartItem[]): ChartItem[] {
  return items.map((item) => ({ ...item, percentage: shareOf(item.value, participantsCount) }));
}

function sumOf(values: readonly number[]): number {
  return values.reduce((sum, value) => sum + value, 0);
}

/**
 * Keeps the order of DEMOGRAPHICS_MODES, so the first entry serves as the fallback mode wherever a
 * wanted one has no items.
 */
export function availableDemographicsModes(distributions: DemographicsDistributions): DemographicsMode[] {
  return DEMOGRAPHICS_MODES.filter((mode) => distributions[mode].length > 0);
}

/**
 * Anything unknown, including a missing value, counts as gender.
 */
function normalizeDemographicsMode(value: unknown): DemographicsMode {
  return value === 'age_group' || value === 'group' ? value : 'gender';
}

/**
 * Accepts any stored value. An id is turned into trimmed text, so the number 12 becomes "12", and
 * a blank or missing id means that there is no filter.
 */
export function normalizeDemographicsFilter(value: unknown): DemographicsFilter | null {
  if (typeof value !== 'object' || value === null) return null;
  const { mode, value: id } = value as Record<string, unknown>;
  const text = String(id ?? '').trim();
  return text === '' ? null : { mode: normalizeDemographicsMode(mode), value: text };
}

export interface StoredDemographics {
  participantDemographicsMode?: unknown;
  participantDemographicsFilter?: unknown;
}

interface DemographicsChoice {
  demographicsMode: DemographicsMode;
  demographicsFilter: DemographicsFilter | null;
}

/**
 * Removes the filter if its slice no longer exists, because the user could not remove it by clicking the slice. While
 * the distributions are still loading, the filter is kept.
 */
export function effectiveDemographics(
  stored: StoredDemographics,
  distributions: DemographicsDistributions | null,
): DemographicsChoice {
  const storedMode = normalizeDemographicsMode(stored.participantDemographicsMode);
  const modes = distributions ? availableDemographicsModes(distributions) : [storedMode];
  // If the stored mode is group but only gender has items, gender is used. A stored group filter
  // then fails the mode comparison below and is dropped too.
  const demographicsMode = modes.includes(storedMode) ? storedMode : (modes[0] ?? 'gender');
  const filter = normalizeDemographicsFilter(stored.participantDemographicsFilter);
  const isOffered =
    filter?.mode === demographicsMode &&
    (!distributions || distributions[demographicsMode].some(({ id }) => id === filter.value));
  return { demographicsMode, demographicsFilter: isOffered ? filter : null };
}

/**
 * Returns only the fields whose stored values must change, so an empty object means that nothing
 * has to be saved. It needs finished distributions, since a filter is judged by the slices that
 * exist.
 */
export function demographicsCorrections(
  stored: StoredDemographics,
  distributions: DemographicsDistributions,
): StoredDemographics {
  const { demographicsMode, demographicsFilter } = effectiveDemographics(stored, distributions);
  const corrections: StoredDemographics = {};
  if (normalizeDemographicsFilter(stored.participantDemographicsFilter) && !demographicsFilter) {
    corrections.participantDemographicsFilter = null;
  }
  // If no mode has items, there is nothing to switch to, so the stored mode is kept. A stored
  // filter is still removed in that case.
  const hasModes = availableDemographicsModes(distributions).length > 0;
  if (hasModes && normalizeDemographicsMode(stored.participantDemographicsMode) !== demographicsMode) {
    corrections.participantDemographicsMode = demographicsMode;
  }
  return corrections;
}
