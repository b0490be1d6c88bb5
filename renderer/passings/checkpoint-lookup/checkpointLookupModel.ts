/*
 * Holds the lookup rules as pure functions, without React or requests. A lookup has two sources, a
 * backend page read by `parseLookupPage` or local entries filtered by `lookUpEntries`, and both
 * give the same `LookupResult`, so the view need not know which was used. The remaining functions
 * turn a page number or an entry into the text that is shown.
 */
import { formatDateValue } from '../../domain/formats/dates';
import { bibCloseness } from '../../domain/formats/searchText';
import {
  formatCrossingCount,
  formatCrossingTimeAgo,
  timestampToMillis,
  trimToNull,
  type CheckpointCrossingEntry,
  type CheckpointCrossingStatus,
} from '../../domain/results/checkpointProgress';
import { normalizePage } from '../../domain/contracts/readModels';

/**
 * Both the request's offset and limit and the range shown by the pager use this size, so they have
 * to change together.
 */
export const LOOKUP_PAGE_SIZE = 100;
const RECENT_SHOWN = 26;
const PENDING_SHOWN = 26;
const MATCHES_SHOWN = 80;

export interface LookupFilter {
  /** In lower case, without surrounding spaces. */
  search: string;
  /** An empty string means all statuses. */
  status: CheckpointCrossingStatus | '';
}

export interface LookupResult {
  entries: readonly CheckpointCrossingEntry[];
  total: number;
  crossed: number;
  pending: number;
  /** The number of participants who are not listed because the list would be too long. */
  hidden: number;
}

interface LookupPageAnswer {
  entries?: CheckpointCrossingEntry[] | null;
  total_count?: unknown;
  status_counts?: Partial<Record<CheckpointCrossingStatus, number>> | null;
}

/**
 * Accepts incomplete answers: missing entries give an empty list, and missing or unreadable
 * numbers give 0. Counts of 3 `CROSSED`, 2 `PARTIAL` and 4 `NOT_CROSSED` become 5 crossed and 4
 * pending. `hidden` is 0 because the other participants can be reached by paging.
 */
export function parseLookupPage(answer: unknown): LookupResult {
  const page = normalizePage<LookupPageAnswer>(answer);
  const { CROSSED = 0, PARTIAL = 0, COMPLETE = 0, NOT_CROSSED = 0 } = page?.status_counts ?? {};
  return {
    entries: page?.entries ?? [],
    total: Number(page?.total_count) || 0,
    crossed: CROSSED + PARTIAL + COMPLETE,
    pending: NOT_CROSSED,
    hidden: 0,
  };
}

/**
 * Without a search text, returns the participants who crossed most recently, followed by the pending participants with
 * the lowest bibs.
 */
export function lookUpEntries(
  selected: readonly CheckpointCrossingEntry[],
  { search, status }: LookupFilter,
): LookupResult {
  const isPending = (entry: CheckpointCrossingEntry) => entry.status === 'NOT_CROSSED';
  const hasCrossed = (entry: CheckpointCrossingEntry) => entry.lastCrossingTimestamp !== null;
  const candidates = status ? selected.filter((entry) => entry.status === status) : selected;
  // Counted before the status and search filters, so these two numbers describe the selected
  // splits as a whole and stay the same while the user filters.
  const counts = {
    crossed: selected.filter(hasCrossed).length,
    pending: selected.filter(isPending).length,
  };

  if (search) {
    // `filter` returns a new array, so `sort` does not reorder the caller's entries.
    const matches = candidates.filter((entry) => matchesText(entry, search)).sort(byMatch(search));
    const entries = matches.slice(0, MATCHES_SHOWN);
    return { ...counts, entries, total: entries.length, hidden: 0 };
  }
  // With 50 crossed and 250 pending participants, this lists 26 of each and reports 300 - 52 = 248
  // as hidden. If only the crossed ones are selected, 26 are listed and 24 are hidden.
  const entries = [
    ...candidates.filter(hasCrossed).sort(latestFirst).slice(0, RECENT_SHOWN),
    ...candidates.filter(isPending).sort(byBib).slice(0, PENDING_SHOWN),
  ];
  return { ...counts, entries, total: candidates.length, hidden: candidates.length - entries.length };
}

/**
 * The search text must already be in lower case, because only the entry's texts are converted
 * here. Each field is tested separately, so a text that spans two fields, such as a bib followed
 * by a name, does not match.
 */
function matchesText(entry: CheckpointCrossingEntry, search: string): boolean {
  const { bib, participantName, raceName, participant } = entry;
  return [bib, participantName, raceName, participant?.name, participant?.lastname].some((text) =>
    trimToNull(text)?.toLowerCase().includes(search),
  );
}

/**
 * The closest bib comes first, and ties fall back to bib order. For `12` the order is 12, 120,
 * then 7, 312 and x12, which do not start with the search text.
 */
const byMatch = (search: string) => (a: CheckpointCrossingEntry, b: CheckpointCrossingEntry) =>
  bibCloseness(b, search) - bibCloseness(a, search) || byBib(a, b);

function latestFirst(a: CheckpointCrossingEntry, b: CheckpointCrossingEntry): number {
  const [first, second] = [a, b].map((entry) => timestampToMillis(entry.lastCrossingTimestamp));
  return first === second ? 0 : first! < second! ? 1 : -1;
}

/** Participants without a bib come first, and bibs that contain letters come last. */
function byBib(a: CheckpointCrossingEntry, b: CheckpointCrossingEntry): number {
  const [first, second] = [a, b].map(({ bib }) => {
    const number = Number(bib ?? 0);
    // `NaN` is unequal even to itself, which would make the sort order inconsistent. As
    // `Infinity`, two bibs with letters compare as equal here and are then ordered as text.
    return Number.isNaN(number) ? Infinity : number;
  });
  if (first !== second) return first! < second! ? -1 : 1;
  return (a.bib ?? '').localeCompare(b.bib ?? '');
}

/** The first and last entry on a page, for example 101 and 200 on the second page. */
export function pageRange(page: number, total: number): { start: number; end: number } {
  // An empty result gives 0-0 instead of 1-0. The third page of 250 entries gives 201-250.
  const start = total === 0 ? 0 : page * LOOKUP_PAGE_SIZE + 1;
  return { start, end: Math.min((page + 1) * LOOKUP_PAGE_SIZE, total) };
}

type Translate = (text: string, parameters?: Record<string, string | number>) => string;

/**
 * The short text on a chip. The crossing count is added only if more than one crossing is
 * expected, since it tells nothing new otherwise.
 */
export function crossingDetail(t: Translate, entry: CheckpointCrossingEntry, now: number): string {
  if (entry.status === 'NOT_CROSSED') return t('Pending');
  const timeAgo = formatCrossingTimeAgo(t, entry.lastCrossingTimestamp, now);
  return (entry.expectedCrossingCount ?? 0) > 1 ? `${formatCrossingCount(t, entry)} ${timeAgo}` : timeAgo;
}

export function crossingSummary(t: Translate, entry: CheckpointCrossingEntry, now: number): string {
  const { bib, participantName, raceName, lastCrossingTimestamp, expectedCrossingCount } = entry;
  // For a pending participant the count text takes the place of the time, for example "Ana • 10K •
  // Pending". With 2 of 4 crossings the line contains both "2/4" and the time since the last one.
  const isCounted = entry.status === 'NOT_CROSSED' || (expectedCrossingCount ?? 0) > 1;
  const parts = [
    bib && `#${bib}`,
    participantName,
    raceName,
    formatDateValue(lastCrossingTimestamp, 'H:mm:ss'),
    isCounted && formatCrossingCount(t, entry),
    entry.status !== 'NOT_CROSSED' && formatCrossingTimeAgo(t, lastCrossingTimestamp, now),
  ];
  // Drops the parts that are null, empty or false, so no separator is left without a text beside
  // it.
  return parts.filter(Boolean).join(' • ');
}
