import { expect, it } from 'vitest';
import { assessPassingsCompatibility } from './passingsCompatibility';
import { describeUnswappedDetails, readRankingPreview } from './swapModel';

const race = {
  race_token: 'R',
  name: ' 10K ',
  checkpoints: [{ checkpoint_token: 'A' }, { checkpoint_token: 'B' }],
};
const passings = (...tokens: (string | null)[]) =>
  tokens.map((checkpoint_token) => ({ checkpoint_token, status: ' valid ' }));

it.each([
  [passings('A', 'B', 'A', 'B'), 'NONE', 0],
  [passings('A', 'B', 'A', 'X'), 'LOW', 1],
  [passings('A', 'B', 'X', null), 'MEDIUM', 2],
  [passings('X', 'X', 'X', 'X'), 'HIGH', 4],
  [[{ checkpoint_token: 'X', status: 'BOUNCED_BY_DEVICE' }], 'NONE', 0],
  [null, 'NONE', 0],
])(
  'rates how many of the passings %j would not count in another race: %s',
  (given, severity, incompatible_count) => {
    expect(assessPassingsCompatibility(given, race)).toMatchObject({
      severity,
      incompatible_count,
      zero_overlap: severity === 'HIGH',
      target_race_name: '10K',
      target_checkpoint_count: 2,
    });
  },
);

it('rates all passings as incompatible with a race without a course', () => {
  expect(assessPassingsCompatibility(passings('A'), null)).toMatchObject({ severity: 'HIGH' });
});

it('parses a ranking preview from a string or an object', () => {
  const preview = { available: true, participants: [{ name: 'Ana', rows: [] }] };
  expect(readRankingPreview(JSON.stringify(preview))).toEqual(preview);
  expect(readRankingPreview(preview)).toEqual(preview);
  expect(readRankingPreview('{ broken')).toEqual({ available: false, participants: [] });
});

it('lists the start time, status and penalty that a participant keeps after a bib swap', () => {
  const ann = {
    name: 'Ann',
    lastname: 'Lee',
    participant_status: 'IN_RACE',
    penalty_or_reward_time_seconds: 0,
  };
  expect(describeUnswappedDetails(ann)).toBe('');
  const marks = {
    individual_start_time: '10:01:00',
    participant_status: 'DNF',
    penalty_or_reward_time_seconds: 30,
  };
  expect(describeUnswappedDetails({ ...ann, ...marks })).toBe('Ann Lee (10:01:00, DNF, +30s)');
});
