import { afterAll, beforeAll, expect, test } from 'vitest';
import type { StoredPassing } from '../storage/records';
import { at, CLASSICAL, createRaceDay, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';
import { TimingDraft } from './timingDraft';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

type RaceDay = Awaited<ReturnType<typeof createRaceDay>>;

/** The same "random" choices in every run. */
function chooser(seed: number) {
  let state = seed;
  const below = (count: number) => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31;
    return Math.floor((state / 2 ** 31) * count);
  };
  return <Choice>(choices: readonly Choice[]): Choice => choices[below(choices.length)]!;
}

/** Whatever readers and operators do to a race, each as one call; a refusal is fine too. */
function actions({ store, call, control, read }: RaceDay, pick: ReturnType<typeof chooser>) {
  const numbers = [1, 2, 3, 4, 5, 6, 7, 8];
  const checkpoint = () => pick(store.races.get('R')!.checkpoints!).checkpoint_token!;
  const time = () =>
    `1${pick([0, 1])}:${pick([0, 1, 2, 3, 4, 5])}${pick(numbers)}:${pick(['00', '05', '30'])}`;
  const person = () => pick([...store.participants.keys()]);
  const passings = () => ({ passing_tokens: [pick([...store.passings.keys(), ''])] });
  const save = (fields: object) =>
    call('SaveParticipantInfo', { participant: { participant_token: person(), ...fields } });
  const typed = () => ({ passing: { bib: String(pick(numbers)), timestamp: at(time()) } });

  const adds = [
    () => call('AddManualPassingV2', { checkpoint_token: checkpoint(), ...typed() }),
    () => call('AddFloatingPassingV2', typed()),
    () =>
      call('SavePassing', {
        participant_token: person(),
        passing: { ...typed().passing, checkpoint_token: checkpoint(), lap_id: pick([0, 1, 9999]) },
      }),
  ];
  const reading = () => read(...numbers.map(() => `E${pick(numbers)} ${checkpoint()} ${time()}`));
  const all = [
    ...[reading, reading, reading, reading],
    ...adds,
    () =>
      call('ChangePassingsStatus', {
        ...passings(),
        new_status: pick(['VALIDATED_BY_USER', 'INVALIDATED_BY_USER']),
      }),
    () => call('DeletePassings', { participant_token: '-', ...passings() }),
    () => call('ReprocessPassingsV2', passings()),
    () => control('SaveRace', { race: { start_timestamp: pick([at('10:00:00'), at('10:05:00')]) } }),
    () => control('SaveRace', { race: { process_passings: pick([true, true, false]) } }),
    () =>
      call('SaveCheckpoint', {
        checkpoint_token: checkpoint(),
        checkpoint: { bounce_time: pick([0, 60, 600]), time_correction_seconds: pick([0, 600]) },
      }),
    () =>
      call('SaveGroup', {
        group_label: 'LATE',
        group: { label: 'LATE', time_difference: pick([0, 60, 120]) },
      }),
    () => save({ chip: pick([null, ...numbers.map((number) => `E${number}`)]) }),
    () => save({ bib: String(pick(numbers)) }),
    () => save({ individual_start_time: pick([null, '10:03:00']), group_id: pick([null, 'LATE']) }),
    () => save({ race_token: pick(['R', null]) }),
    () =>
      call('ChangeParticipantsStatus', {
        participants_tokens: [person()],
        new_status: { status: pick(['DNF', 'DSQ', 'NOT_STARTED', 'IN_RACE']) },
      }),
    () => call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: [person()] }),
    () => {
      const [participant1_bib, participant2_bib] = [person(), person()].map(
        (token) => store.participants.get(token)!.bib,
      );
      const swap_info = { participant1_bib, participant2_bib, mode: pick(['BIB', 'TIME']) };
      return call('SwapParticipantsBibs', { swap_info });
    },
    () => call('PurgeLocalDevicePassings', { device_token: `reader-${checkpoint()}` }),
    () => control('SetParticipantAsWinner', { participant_token: person() }),
    () => control('RemoveLapsRaceWinner'),
    () => control('FinishTTRace'),
  ];
  return { all, adds };
}

/** Everyone's result, and the flag. */
async function outcome({ store, results }: RaceDay) {
  const { checkered_by, checkered_at_ts, checkered_virtual_lap } = store.races.get('R')!;
  const statuses = [...store.participants.values()].map(({ status }) => status);
  const flag = checkered_by ? [checkered_by, checkered_at_ts, checkered_virtual_lap] : null;
  return [await results(), statuses, flag];
}

/** Adds a passing and deletes it, which has to leave no trace. */
async function addInVain(day: RaceDay, add: () => Promise<unknown>) {
  const before = { tokens: new Set(day.store.passings.keys()), outcome: await outcome(day) };
  await add().catch(() => undefined);
  const isAdded = ({ passing_token, type }: StoredPassing) =>
    !before.tokens.has(passing_token) && type !== 'SYSTEM';
  const passing_tokens = [...day.store.passings.values()].filter(isAdded).map((each) => each.passing_token);
  if (passing_tokens.length === 0) return;
  await day.call('DeletePassings', { participant_token: '-', passing_tokens });
  expect(await outcome(day)).toEqual(before.outcome);
}

/** What would be decided otherwise, if everyone were decided about once more. */
function outdated({ store }: RaceDay): string[] {
  const draft = new TimingDraft(store);
  for (const token of store.participants.keys()) draft.classifyAgain(token);
  const { outcome, put } = draft.decide();
  const passings = [...outcome.changed, ...outcome.added].map(
    ({ timestamp, status }) => `${timestamp} ${status}`,
  );
  const people = put.participants
    .filter(({ participant_token, status }) => store.participants.get(participant_token)?.status !== status)
    .map(({ bib, status }) => `${bib} ${status}`);
  return [...passings, ...people];
}

test.each([
  ['a classical race', CLASSICAL],
  [
    'a race in which the last start counts',
    { ...CLASSICAL, start_creation_mode: 'AUTO_SELECT_LAST_START_TIME' },
  ],
  [
    'a race that passes a mat several times',
    {
      ...CLASSICAL,
      checkpoints: ['S', 'C', 'M', 'C', 'C', 'F'].map((checkpoint_token, index) => ({
        checkpoint_token,
        checkpoint_type: ['START', ...Array<string>(4).fill('INTERMEDIATE'), 'FINISH'][index],
        lap_id: index === 5 ? 9999 : index,
      })),
    },
  ],
  ['a race for a time', { ...LAPS, duration_limit_ms: 2_400_000, cutoff_enforced: true }],
  ['a race over two laps', { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true }],
])(
  '%s: every action reaches everyone whom it concerns, and a passing that is deleted leaves no trace',
  async (_, race) => {
    for (let round = 0; round < 4; round += 1) {
      const pick = chooser(round * 7919 + 1);
      const bibs = ['1', '2', '3', '4', '5', '6'];
      const day = await createRaceDay(
        backend,
        race,
        bibs.map((bib) => ({ bib, group_id: pick([null, 'LATE']) })),
      );
      const { all, adds } = actions(day, pick);
      for (let step = 0; step < 50; step += 1) {
        const action = pick(all);
        await Promise.resolve(action()).catch(() => undefined);
        expect(outdated(day), `round ${round}, step ${step}: ${action}`).toEqual([]);
        if (step % 5 === 0) await addInVain(day, pick(adds));
      }
    }
    expect(backend.failures).toEqual([]);
  },
);
