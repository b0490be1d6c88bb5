/*
 * Tests the functions that prepare rankings and segments for display, without rendering anything.
 * One participant, whose group is ranked by a segment, serves both halves. The ranking test goes
 * through each reason for an empty list, and the segment tests cover the sort order, the clock
 * times and the marked segment.
 */
import { expect, it } from 'vitest';
import { rankingsOfParticipant, type RankingSource } from './rankingRows';
import { segmentRows, segmentsOfResult, type ListedSegment } from './segmentRows';

/**
 * Returns the English text itself and fills in its placeholders: 'by {{name}}' with the name
 * 'Climb' becomes 'by Climb'. The cast lets it pass as a full translation function.
 */
const t = ((text: string, values: Record<string, string> = {}) =>
  text.replace(/{{(\w+)}}/g, (_, name: string) => values[name]!)) as never;

const ana = {
  participant_token: 'ana',
  participant_status: 'FINISH',
  group_id: 'Elite',
  race_order_override_applied: true,
  group_race_order_segment_name: 'Climb',
  group_race_order_segment_token: 'climb',
};
const place = { label: 'Group', place: 1, total: 2, scope: 'GROUP' } as const;
/**
 * Two group rankings that differ only in their group. The participant is in 'Elite', so the 'Club'
 * row must stay unchanged.
 */
const rankingRows = ['Elite', 'Club'].map((group) => ({
  ...place,
  id: group,
  value: group,
  group_key: group,
}));

it('explains why a participant has no rankings', () => {
  // The case is spread last, so it can replace the default rows, as the last check does with an
  // empty list.
  const rankings = (source: RankingSource) => rankingsOfParticipant({ rankingRows, ...source }, t);
  expect(rankings({ rankingParticipant: ana })).toEqual([
    {
      ...rankingRows[0],
      raceOrderOverrideLabel: 'by Climb',
      raceOrderOverrideTooltip: 'Elite group rankings use Climb as race order segment',
    },
    rankingRows[1],
  ]);
  const out = 'Participant excluded from rankings';
  // Lower case and surrounding spaces do not matter for a status.
  expect(rankings({ rankingParticipant: { ...ana, participant_status: ' dnf ' } })).toBe(out);
  // No participant is given, yet the exclusion is reported, because the status is checked first.
  expect(rankings({ participantStatus: 'DNS' })).toBe(out);
  // This status does not exclude anyone, so the missing participant becomes the reason.
  expect(rankings({ participantStatus: 'NOT_STARTED' })).toBe('Participant not found in results');
  expect(rankings({ rankingParticipant: ana, rankingRows: [] })).toBe('No rankings available');
});

/**
 * A null start stays null; otherwise the time is added to a fixed date.
 */
const segment = (name: string, start: string | null, more: Partial<ListedSegment> = {}): ListedSegment => ({
  segment_token: name,
  name,
  order: null,
  race_order_segment: false,
  segment_time_millis: 1000,
  segment_pace: null,
  segment_rank: 3,
  start_timestamp: start && `2026-05-01T${start}`,
  end_timestamp: null,
  ...more,
});

it('sorts segments by start time', () => {
  const segments = [
    segment('race', '09:00:00', { race_order_segment: true }),
    segment('later', null),
    segment('last', null),
    segment('second', null, { order: 2 }),
    segment('run', '10:30:00.250'),
    segment('bike', '09:45:00'),
  ];
  const rows = segmentRows(segments, 'IN_RACE');
  // 'race' starts first but ranks the whole race, so it goes last. 'bike' at 09:45 precedes 'run'
  // at 10:30. Among those without a start, 'second' has an order and comes first, while 'later'
  // and 'last' tie and keep their input order.
  expect(rows.map(({ name }) => name)).toEqual(['bike', 'run', 'second', 'later', 'last', 'race']);
  // The quarter of a second is cut off, not shown.
  expect(rows[1]).toMatchObject({ start_clock: '10:30:00', end_clock: null, segment_rank: 3 });
  // Being out of the race clears every rank, although each segment has rank 3.
  expect(segmentRows(segments, ' dnf ').map((row) => row.segment_rank)).toEqual(segments.map(() => null));
});

it('marks the segment that determines the group ranking', () => {
  // The token 'climb' matches the one in the participant's group override, so that segment alone
  // gets the note.
  const { segments, groupRanking } = segmentsOfResult(
    { ...ana, segments: [segment('climb', null), segment('race', null)] },
    t,
  );
  const note = 'Elite group rankings use Climb as race order segment';
  expect(groupRanking).toEqual({ label: 'Elite ranked by Climb', note });
  expect(segments.map((each) => each.group_race_order_override_tooltip)).toEqual([note, undefined]);
});
