/*
 * Checks the rules of the classical race model: which checkpoints may be added, how laps are
 * numbered, when start policies are disabled, and what is validated and sent. Most cases build
 * their draft with draftOf, which turns a short text into successive addEntry calls. It does not
 * ask entryRefusal, so a test can also build lists that the rules would refuse. The last case
 * takes a stored race through raceDraft and toRaceInput and expects its definition back.
 */
import { describe, expect, it } from 'vitest';
import type { Race } from '../../domain/generated/records';
import {
  addEntry,
  entryRefusal,
  newRaceDraft,
  raceDraft,
  raceProblems,
  removeEntry,
  startPolicySwitches,
  toRaceInput,
  type CheckpointRole,
  type RaceDraft,
} from './classicalRaceModel';
import { namedEntries } from './raceModel';

/**
 * The name differs from the token, so that a test can tell which of the two is shown.
 */
const checkpoint = (checkpoint_token: string) => ({ checkpoint_token, name: `${checkpoint_token} town` });
const roles: Record<string, CheckpointRole> = { S: 'START', I: 'INTERMEDIATE', F: 'FINISH' };

/** "S:a I:b F:a" means: START at checkpoint a, INTERMEDIATE at b, FINISH at a. */
function draftOf(passes: string, draft: RaceDraft = newRaceDraft): RaceDraft {
  // An empty text splits into one empty string, which the filter drops, so the result is the given
  // draft itself.
  return passes
    .split(' ')
    .filter(Boolean)
    .reduce((built, pass) => addEntry(built, checkpoint(pass.slice(2)), roles[pass[0]!]!), draft);
}
/**
 * Token and lap number in one string: checkpoint b on lap 2 becomes "b2".
 */
const laps = (draft: RaceDraft) => draft.entries.map((entry) => `${entry.checkpoint_token}${entry.lap_id}`);

describe('race checkpoint list', () => {
  it.each([
    ['', undefined, 'START', 'You have to select one checkpoint from the list'],
    ['', 'a', 'START', ''],
    ['I:a', 'b', 'START', 'The START checkpoint must be added first'],
    ['F:a', 'b', 'START', 'The START checkpoint must be added first'],
    ['S:a', 'b', 'START', 'You can only have one START checkpoint in the race'],
    ['S:a F:b', 'c', 'START', 'You can only have one START checkpoint in the race'],
    ['S:a F:b', 'c', 'INTERMEDIATE', 'No more checkpoints can be added once FINISH is added'],
    ['S:a', 'a', 'INTERMEDIATE', ''],
  ] as const)(
    'checks whether a checkpoint can be added: "%s" + %s as %s → "%s"',
    (passes, token, role, refusal) => {
      // An undefined token is passed on as an undefined checkpoint, which stands for nothing
      // picked in the list.
      expect(entryRefusal(draftOf(passes).entries, token && checkpoint(token), role)).toBe(refusal);
    },
  );

  it('numbers the laps in the order in which checkpoints are added', () => {
    // START gets 0 and FINISH 9999, whatever lies between. The others count the entries that are
    // not START: b gets 0 + 1, b again 1 + 1, and c 2 + 1.
    expect(laps(draftOf('S:a I:b I:b I:c F:a'))).toEqual(['a0', 'b1', 'b2', 'c3', 'a9999']);
  });

  it('never gives two passes of a checkpoint the same lap number', () => {
    const draft = draftOf('I:a I:b I:c');
    const shortened = removeEntry(draft, draft.entries[0]!.id);
    // After a1 is removed, b2 and c3 keep their numbers. Another c would get 2 + 1 = 3, which c
    // already has, so it moves on to 4.
    expect(laps(draftOf('I:c', shortened))).toEqual(['b2', 'c3', 'c4']);
  });

  it('shows the current name of each checkpoint', () => {
    const { entries } = draftOf('S:a F:b');
    const renamed = [{ checkpoint_token: 'a', name: 'Harbour' }];
    // Checkpoint b is not in the current list, so its entry keeps the name it was added with.
    expect(namedEntries(entries, renamed).map(({ name }) => name)).toEqual(['Harbour', 'b town']);
  });
});

describe('start policy switches', () => {
  const disabled = (draft: RaceDraft) =>
    startPolicySwitches(draft)
      .filter((each) => each.disabled)
      .map(({ policy, tooltip }) => [policy, tooltip]);
  // Creating lap 0 is off here, because it would disable allow_finish_without_start and add a
  // second switch to the results.
  const manual = { ...newRaceDraft, auto_create_missing_start: false, auto_select_last_start_time: true };

  it('are disabled if the race has no START checkpoint', () => {
    expect(disabled(draftOf('I:a F:b')).map(([, tooltip]) => tooltip)).toEqual(
      Array(3).fill('Requires a START checkpoint.'),
    );
    expect(disabled(draftOf('S:a F:b', manual))).toEqual([]);
    expect(disabled(draftOf('S:a F:b'))).toEqual([
      ['allow_finish_without_start', 'Disabled because lap 0 is auto-created.'],
    ]);
  });

  it('turn off "last start time" if the START checkpoint is passed again later', () => {
    const draft = draftOf('S:a I:b', manual);
    expect(toRaceInput(draft).start_creation_mode).toBe('AUTO_SELECT_LAST_START_TIME');

    // FINISH at a puts the START checkpoint on lap 9999 as well as lap 0, so the latest passing
    // there is no longer certain to be a start.
    const again = draftOf('F:a', draft);
    expect(again.auto_select_last_start_time).toBe(false);
    expect(disabled(again).map(([policy]) => policy)).toEqual(['auto_select_last_start_time']);
    expect(toRaceInput(again).start_creation_mode).toBe('RACE_START_TIME');
  });
});

// A name of one space counts as missing, yet the space in " 5K" counts towards the three letters.
// The upper limit is tested with 16, one more than allowed.
it.each([
  [' ', null, ['A name for the race is required', 'A sport type is required']],
  ['5K', 'RUN', ['Race name must have at least 3 letters', '']],
  [' 5K', 'RUN', ['', '']],
  ['x'.repeat(16), 'RUN', ['Race name cannot exceed 15 letters', '']],
])('validates the name and sport of a race: "%s", %s → %o', (name, type, problems) => {
  // Relies on the order of the keys: the name problem first, then the sport problem.
  expect(Object.values(raceProblems({ ...newRaceDraft, name, type }))).toEqual(problems);
});

it('sends an unchanged race exactly as it is stored', () => {
  const checkpoints = [
    { race_checkpoint_id: 'R1', checkpoint_token: 'a', lap_id: 0, checkpoint_type: 'START', placement: null },
    {
      race_checkpoint_id: 'R2',
      checkpoint_token: 'b',
      lap_id: 9999,
      checkpoint_type: 'FINISH',
      placement: {
        route_point_index: 7,
        course_distance_meters: 10_000,
        snapped_latitude: null,
        snapped_longitude: null,
        placed_at: null,
      },
    },
  ];
  // Holds just the fields that are sent. The token, process_passings and the start time are added
  // to the race below and must not come back.
  const definition = {
    name: '10 K',
    aliases: 'ten',
    type: 'RUN',
    timing_format: 'CLASSICAL',
    race_duration: null,
    checkpoints,
    start_mode: 'INDIVIDUAL',
    auto_create_missing_start: false,
    allow_finish_without_start: true,
    start_creation_mode: 'RACE_START_TIME',
  };
  const race: Race = {
    ...definition,
    race_token: 'A',
    process_passings: true,
    start_timestamp: '2026-05-01',
  };
  // Also proves that the ids and the placement of the checkpoints survive the way through the
  // draft.
  expect(toRaceInput(raceDraft(race))).toEqual(definition);
});
