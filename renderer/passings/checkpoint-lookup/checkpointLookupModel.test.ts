/*
 * Tests the pure functions behind the checkpoint lookup: choosing and ordering entries, reading a
 * backend page, numbering a page and writing the summary line. The entries come from one small
 * factory, so each case states only the bib, the minute of the crossing and, where it matters, the
 * name.
 */
import { expect, it, vi } from 'vitest';
import type { CheckpointCrossingEntry } from '../../domain/results/checkpointProgress';
import { crossingSummary, lookUpEntries, pageRange, parseLookupPage } from './checkpointLookupModel';

/**
 * A null `minute` makes a pending participant without a timestamp. Any other value makes one
 * crossing at that minute after 10:00.
 */
const entry = (bib: string | null, minute: number | null, participantName = 'Ana'): CheckpointCrossingEntry =>
  ({
    id: `row:${bib}`,
    bib,
    participantName,
    raceName: '10K',
    status: minute === null ? 'NOT_CROSSED' : 'CROSSED',
    expectedCrossingCount: 1,
    crossingCount: minute === null ? 0 : 1,
    lastCrossingTimestamp:
      minute === null ? null : `2026-05-01T10:${String(minute % 60).padStart(2, '0')}:00.000`,
  }) as CheckpointCrossingEntry;
const bibs = (entries: readonly CheckpointCrossingEntry[]) => entries.map(({ bib }) => bib);
const any = { search: '', status: '' } as const;

it('shows the latest crossings and the lowest pending bibs if the search field is empty', () => {
  // Bibs run down from 300 to 1, and the first 50 participants cross at minutes 0 to 49. Bib 251
  // is therefore the latest crossing.
  const runners = Array.from({ length: 300 }, (_, index) =>
    entry(String(300 - index), index < 50 ? index : null),
  );
  const { entries, ...counts } = lookUpEntries(runners, any);
  // 26 crossings and 26 pending participants are listed, so 300 - 52 = 248 are hidden.
  expect(counts).toEqual({ total: 300, crossed: 50, pending: 250, hidden: 248 });
  expect(bibs(entries).slice(0, 2)).toEqual(['251', '252']);
  expect(bibs(entries).slice(26, 28)).toEqual(['1', '2']);
  expect(lookUpEntries(runners, { search: '', status: 'CROSSED' })).toMatchObject({ total: 50, hidden: 24 });
});

it('lists exact bib matches first, then bibs that start with the search text', () => {
  const runners = [
    entry('312', 1),
    entry('x12', 1),
    entry('7', null, 'Runner 12'),
    entry('120', 1),
    entry('12', null),
  ];
  const found = lookUpEntries(runners, { search: '12', status: '' });
  expect(bibs(found.entries)).toEqual(['12', '120', '7', '312', 'x12']);
  expect(found).toMatchObject({ total: 5, crossed: 3, pending: 2, hidden: 0 });
  // The search ignores case, so `10k` matches the race name of all five. The status then leaves
  // the two pending ones, bibs 7 and 12.
  expect(lookUpEntries(runners, { search: '10k', status: 'NOT_CROSSED' }).total).toBe(2);
});

it.each([
  ['{"entries":[],"total_count":250,"status_counts":{"CROSSED":3,"PARTIAL":2,"NOT_CROSSED":4}}', 250, 5, 4],
  ['null', 0, 0, 0],
  ['no JSON', 0, 0, 0],
  [{ total_count: null, status_counts: null }, 0, 0, 0],
])('parses the response %j', (answer, total, crossed, pending) => {
  expect(parseLookupPage(answer)).toEqual({ entries: [], total, crossed, pending, hidden: 0 });
});

it('numbers the participants on a page, starting at 1', () => {
  expect([0, 1, 2].map((page) => Object.values(pageRange(page, 250)))).toEqual([
    [1, 100],
    [101, 200],
    [201, 250],
  ]);
  expect(pageRange(0, 0)).toEqual({ start: 0, end: 0 });
});

it('summarizes the crossings of a participant in one line', () => {
  // A minimal translator that only fills in the `{{name}}` placeholders.
  const t = (text: string, values?: object) =>
    text.replace(/{{(\w+)}}/g, (_, name) => (values as never)[name]);
  const now = new Date('2026-05-01T10:07:00').getTime();
  expect(crossingSummary(t, entry('12', 5), now)).toBe('#12 • Ana • 10K • 10:05:00 • 2m ago');
  expect(crossingSummary(t, entry(null, null), now)).toBe('Ana • 10K • Pending');
  const laps = { ...entry('12', 5), status: 'PARTIAL', crossingCount: 2, expectedCrossingCount: 4 } as const;
  expect(crossingSummary(t, laps, now)).toBe('#12 • Ana • 10K • 10:05:00 • 2/4 • 2m ago');

  // In Madrid the clocks jump from 2:00 to 3:00 on this date, so 2:25:08 does not exist there. The
  // summary must still show the recorded time and not shift it by an hour.
  vi.stubEnv('TZ', 'Europe/Madrid');
  const inLeftOutHour = { ...entry('12', 5), lastCrossingTimestamp: '2026-03-29T02:25:08.000' };
  expect(crossingSummary(t, inLeftOutHour, now)).toContain(' 2:25:08 ');
  vi.unstubAllEnvs();
});
