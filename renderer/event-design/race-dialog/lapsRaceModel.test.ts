/*
 * Checks the validation rules of the laps form and the conversion of a draft into a race input.
 * Two shared fixtures feed the cases: a valid draft without checkpoints, and a circuit built from
 * it with two sectors and a closing lap gate. The functions return new drafts instead of changing
 * the given one, so the tests can share both fixtures in any order.
 */
import { expect, it } from 'vitest';
import type { Race } from '../../domain/generated/records';
import { LAPS_FORMAT, toLapsRaceInput, type LapsDraft, type LapsRole } from './lapsRaceModel';

const { draftOf, entryRefusal, addEntry, removeEntry, problems } = LAPS_FORMAT;
const point = (checkpoint_token: string) => ({ checkpoint_token, name: checkpoint_token });
/**
 * The name has exactly 20 characters, the longest length accepted, so the single character that a
 * case below appends makes it invalid.
 */
const validDraft: LapsDraft = {
  ...draftOf(null),
  name: 'A name of 20 letters',
  type: 'BIKE',
  target_laps: '5',
};
const circuit = addEntry(
  addEntry(addEntry(validDraft, point('A'), 'SECTOR'), point('B'), 'SECTOR'),
  point('G'),
  'LAP_GATE',
);

// A is already in the circuit, so the duplicate message wins over the lap gate message. C is new,
// so its message depends on the role.
it.each<[string, LapsRole, string]>([
  ['A', 'LAP_GATE', 'Checkpoint already added to the race'],
  ['C', 'LAP_GATE', 'Only one lap gate can be added per race'],
  ['C', 'SECTOR', 'No more sectors can be added once the lap gate is defined'],
])('refuses to add checkpoint %s as %s once the race has a lap gate', (token, role, refusal) => {
  expect(entryRefusal(circuit.entries, point(token), role)).toBe(refusal);
});

it('renumbers the remaining sectors after a sector is removed', () => {
  // Without A, sector B moves from 2 to 1 and the lap gate G from 3 to 2.
  expect(toLapsRaceInput(removeEntry(circuit, circuit.entries[0]!.id), null).checkpoints).toMatchObject([
    { checkpoint_token: 'B', sector_seq: 1, lap_id: 1, closes_lap: false },
    { checkpoint_token: 'G', sector_seq: 2, lap_id: 1, closes_lap: true },
  ]);
});

// A length of '12.7' passes because its whole part is used, and '-1' minutes are ignored while
// laps are the objective. '0.5' fails because its whole part is 0, and '20.5' because it is a
// fraction. The expected names follow the key order of the problems object.
it.each<[Partial<LapsDraft>, string[]]>([
  [{ lap_length_meters: '12.7', duration_minutes: '-1' }, []],
  [
    { name: `${validDraft.name}!`, lap_length_meters: '0', target_laps: '' },
    ['name', 'lap_length_meters', 'target_laps'],
  ],
  [{ objective_type: 'TARGET_MINUTES', duration_minutes: '0.5', target_laps: '' }, ['duration_minutes']],
  [{ objective_type: 'TARGET_MINUTES', duration_minutes: '20.5', target_laps: '' }, ['duration_minutes']],
  [{ target_laps: '5.5', duration_minutes: '20.5' }, ['target_laps']],
  [{ initial_finish_crossing: true }, ['initial_section_distance_meters']],
])('reports an error for each invalid field: %o → %o', (changes, fields) => {
  const wrong = Object.entries(problems({ ...validDraft, ...changes })).filter(([, problem]) => problem);
  expect(wrong.map(([field]) => field)).toEqual(fields);
});

it('sends only the chosen objective, either laps or minutes', () => {
  const both = {
    ...validDraft,
    duration_minutes: '90',
    cutoff_enforced: true,
    cutoff_marks_finish: true,
    lap_length_meters: '12.7',
  };
  const overLaps = toLapsRaceInput(both, null);
  expect(overLaps).toMatchObject({
    target_laps: 5,
    duration_limit_ms: null,
    cutoff_enforced: false,
    cutoff_marks_finish: false,
    fixed_laps_checkered_on_winner: true,
    lap_length_meters: 12,
  });
  // The draft has no initial section and no race is being edited, so the key is left out instead
  // of being sent as false.
  expect(overLaps).not.toHaveProperty('initial_finish_crossing');
  expect(toLapsRaceInput({ ...both, objective_type: 'TARGET_MINUTES' }, null)).toMatchObject({
    target_laps: null,
    duration_limit_ms: 5_400_000,
    cutoff_enforced: true,
    cutoff_marks_finish: true,
    fixed_laps_checkered_on_winner: false,
  });
});

it('keeps the stored start policy when a race is edited', () => {
  // The 150,000 ms are 2.5 minutes, which the draft shows as 2, so 120,000 ms are sent back.
  const stored: Race = {
    race_token: 'R',
    duration_limit_ms: 150_000,
    allow_finish_without_start: false,
    initial_finish_crossing: true,
    initial_section_distance_meters: 300,
  };
  expect(toLapsRaceInput({ ...draftOf(stored), initial_finish_crossing: false }, stored)).toMatchObject({
    duration_limit_ms: 120_000,
    allow_finish_without_start: false,
    initial_finish_crossing: false,
    initial_section_distance_meters: null,
  });
});
