import { expect, it } from 'vitest';
import { rankingsOfParticipant, type RankingSource } from './rankingRows';
import { segmentRows, segmentsOfResult, type ListedSegment } from './segmentRows';

const t = ((text: string, values: Record<string, string> = {}) =>
  text.replace(/{{(\w+)}}/g, (_, name: string) => values[name]!)) as never;

const ana = {
  participant_token: 'ana',
  participant_status: 'FINISH',
  race_time_millis: 60_000,
  gender: 'F',
  group_id: 'Elite',
  rankings: { global_rank: 2, gender_rank: 1, group_rank: 1 },
  race_order_override_applied: true,
  group_race_order_segment_name: 'Climb',
  group_race_order_segment_token: 'climb',
};
const leo = { ...ana, participant_token: 'leo', gender: 'M', group_id: null, rankings: { global_rank: 1 } };

it.each<[string, RankingSource, unknown]>([
  [
    'ranks among the results, and tells what ranks the group',
    { participantToken: 'ana', results: [leo, ana] },
    {
      isFound: true,
      rows: [
        { label: 'Overall', place: 2, total: 2 },
        { label: 'Gender', place: 1, total: 1 },
        { label: 'Group', value: 'Elite', raceOrderOverrideLabel: 'by Climb' },
      ],
    },
  ],
  [
    'takes the ranks of the backend as they are',
    { participantToken: 'ana', results: [leo, ana], rankingRows: [], rankingParticipant: ana },
    { isFound: true, rows: [] },
  ],
  [
    'ranks nobody who is out of the race, however that is written',
    { participantToken: 'ana', results: [{ ...ana, participant_status: ' dnf ' }] },
    { isOutOfRace: true, rows: [] },
  ],
  [
    'knows who is not among the results',
    { participantToken: 'eva', results: [ana] },
    { isFound: false, rows: [] },
  ],
])('%s', (_, source, expected) => expect(rankingsOfParticipant(source, t)).toMatchObject(expected as object));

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

it('lists segments as they were run, the ranking one last, and without ranks for who is out', () => {
  const segments = [
    segment('race', '09:00:00', { race_order_segment: true }),
    segment('later', null),
    segment('last', null),
    segment('second', null, { order: 2 }),
    segment('run', '10:30:00.250'),
    segment('bike', '09:45:00'),
  ];
  const rows = segmentRows(segments, 'IN_RACE');
  expect(rows.map(({ name }) => name)).toEqual(['bike', 'run', 'second', 'later', 'last', 'race']);
  expect(rows[1]).toMatchObject({ start_clock: '10:30:00', end_clock: null, segment_rank: 3 });
  expect(segmentRows(segments, ' dnf ').map((row) => row.segment_rank)).toEqual(segments.map(() => null));
});

it('marks the segment that ranks the group', () => {
  const { segments, groupRanking } = segmentsOfResult(
    { ...ana, segments: [segment('climb', null), segment('race', null)] },
    t,
  );
  const note = 'Elite group rankings use Climb as race order segment';
  expect(groupRanking).toEqual({ label: 'Elite ranked by Climb', note });
  expect(segments.map((each) => each.group_race_order_override_tooltip)).toEqual([note, undefined]);
});
