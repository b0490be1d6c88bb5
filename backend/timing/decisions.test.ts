/*
 * Plays random race days and checks that decisions do not depend on the way they came about. Chip
 * readings and operator actions change a store step by step, and after each step a fresh draft
 * classifies everything from scratch and must agree with what the store already holds. Every fifth
 * step also tries to add a passing and delete it again, which must change no decision. At the end
 * of the day an exported and imported copy must agree too. The choices come from a seeded
 * generator and the clock is set by the test, so a failing day can be repeated.
 */
import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { MINUTE } from '../../renderer/domain/formats/calendar';
import type { EventStore } from '../storage/eventStore';
import { at, CLASSICAL, createRaceDay, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';
import { moveToOwner } from './ownerChanges';
import { isCounted } from './course';
import { TimingDraft } from './timingDraft';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterEach(() => vi.useRealTimers());
afterAll(() => backend.stop());

/** Number of random days for each race. Set DAYS=300 for a thorough search. SEED is the number of the first day. */
const { DAYS = 4, SEED = 0 } = process.env;
/**
 * The clock starts at 10:01 and moves 2.5 minutes in each step, so a day ends at 12:06. The race
 * LATER, which starts at 11:00, is thus under way in the second half.
 */
const STEPS = 50;
const GUN = new Date(at('10:00:00')).getTime();

type RaceDay = Awaited<ReturnType<typeof createRaceDay>>;

/** Makes the same "random" choices in every run. */
function chooser(seed: number) {
  let state = seed;
  const below = (count: number) => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31;
    // The state is below 2 ** 31, so the index is below count. A state of 2 ** 30 with eight
    // choices gives index 4.
    return Math.floor((state / 2 ** 31) * count);
  };
  return <Choice>(choices: readonly Choice[]): Choice => choices[below(choices.length)]!;
}

/** The backend may refuse some of these actions. */
function actions({ store, call, control, read }: RaceDay, pick: ReturnType<typeof chooser>) {
  // The participants begin with the bibs 1 to 6, so 7 and 8 belong to nobody until an action
  // assigns them.
  const numbers = [1, 2, 3, 4, 5, 6, 7, 8];
  const checkpoint = () => pick(store.races.get('R')!.checkpoints!).checkpoint_token!;
  const time = () => {
    // Needs at least one full minute since the start, or there is nothing to pick from. In the
    // first step it is 10:03:30, so the minutes 0 to 2 are possible and the latest time is
    // 10:02:30. Times are never in the future, but often earlier than those already stored. The
    // offsets of 5 and 30 seconds put crossings within one bounce time.
    const minutes = Math.floor((Date.now() - GUN) / MINUTE);
    const since =
      pick(Array.from({ length: minutes }, (_, minute) => minute)) * MINUTE + pick([0, 5, 30]) * 1000;
    return new Date(GUN + since).toTimeString().slice(0, 8);
  };
  const person = () => pick([...store.participants.keys()]);
  // The empty token keeps the choice possible while there are no passings. The tokens are looked
  // up when the action runs, so they fit the store at that step.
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
  // One batch of eight readings, in which chips, checkpoints and times may repeat and are not in
  // order.
  const reading = () => read(...numbers.map(() => `E${pick(numbers)} ${checkpoint()} ${time()}`));
  // Readings are listed four times, which makes them four times as likely as any other single
  // action. Without enough of them the other actions would have little to work on.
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
    () => save({ race_token: pick(['R', 'LATER', null]) }),
    () =>
      call('ApplyChipBibReferenceMutation', {
        operation: 'REPLACE',
        references: pick([[], [1, 2, 3], [4, 5, 6]]).map((bib) => ({
          chip_code: `E${pick(numbers)}`,
          bib: String(bib),
        })),
      }),
    () =>
      call('ChangeParticipantsStatus', {
        participants_tokens: [person()],
        new_status: { status: pick(['DNF', 'DSQ', 'NOT_STARTED', 'IN_RACE']) },
      }),
    () => call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: [person()] }),
    () => {
      // A swap names bibs, not tokens, and earlier actions may have changed them, so they are
      // looked up now. Both may be the same person.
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

/** A start that replaces another start has its own status, but counts in the same way. */
const verdictOf = (status: string) => (status === 'VALIDATED_BY_POLICY' ? 'VALID' : status);

/** Synthetic starts that are not needed are left out. */
function decisionsOf(draft: TimingDraft) {
  const { store, changedPassings, races } = draft;
  const bibOf = (token: string | null | undefined) => draft.participant(token)?.bib ?? '-';
  // Classifying can create passings that exist only in the draft, so both sources are needed.
  // Those that the draft no longer has are dropped below.
  const tokens = new Set([...store.passings.keys(), ...changedPassings.keys()]);
  // Bibs stand in for participant tokens, and passing tokens are left out, because a start that is
  // created again or an imported event need not have the same ones. The passings are sorted for
  // the same reason, while people and flags keep the order of their maps.
  return {
    passings: [...tokens]
      .flatMap((token) => draft.passing(token) ?? [])
      .filter(({ type, status }) => type !== 'SYSTEM' || isCounted(status))
      .map(({ timestamp, chip, type, participant_token, status, lap_id }) =>
        [timestamp, chip ?? type, bibOf(participant_token), verdictOf(status), lap_id].join(' '),
      )
      .sort(),
    people: [...store.participants.keys()].map(
      (token) => `${bibOf(token)} ${draft.participant(token)?.status}`,
    ),
    flags: [...races.values()].map(({ checkered_by, checkered_at_ts, checkered_virtual_lap }) =>
      [bibOf(checkered_by), checkered_at_ts, checkered_virtual_lap].join(' '),
    ),
  };
}

function classifiedAgain(store: EventStore) {
  const draft = new TimingDraft(store);
  // Owners come first, because the classification of a participant depends on which passings are
  // theirs. The draft is only compared and not saved, so the next step continues from the
  // backend's own decisions.
  for (const passing of store.passings.values()) moveToOwner(draft, passing);
  for (const token of store.participants.keys()) draft.classifyAgain(token, true);
  draft.classify();
  return decisionsOf(draft);
}

async function copyOf({ call }: RaceDay): Promise<EventStore> {
  const file_path = join(backend.dataFolder, 'copy.tar.gz');
  await call('ExportEventToFile', { file_path });
  const { event_token } = await backend.call('ImportEventFromFile', { file_path });
  const store = backend.backend.database.openEvent(event_token!)!;
  // Decisions may only be read once the imported event has been classified.
  await backend.backend.timing.whenClassified(store);
  return store;
}

/** Returns false if the passing already existed, because the backend then only validated it. */
async function addAndDelete({ store, call }: RaceDay, add: () => Promise<unknown>): Promise<boolean> {
  const before = new Set(store.passings.keys());
  await add().catch(() => undefined);
  // Starts that the backend created as a consequence are not deleted here. They must stop counting
  // by themselves once the added passing is gone.
  const added = [...store.passings.values()].filter(
    ({ passing_token, type }) => !before.has(passing_token) && type !== 'SYSTEM',
  );
  const passing_tokens = added.map(({ passing_token }) => passing_token);
  if (passing_tokens.length === 0) return false;
  await call('DeletePassings', { participant_token: '-', passing_tokens });
  return true;
}

// Each race stresses another rule. In the third, C is passed on laps 1, 3 and 4, twice in direct
// succession, so a reading there can fit several entries. The time limit of 2,400,000 ms is 40
// minutes, far shorter than the two hours of a day.
describe.each([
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
  ['a race with a time limit', { ...LAPS, duration_limit_ms: 2_400_000, cutoff_enforced: true }],
  ['a race over two laps', { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true }],
])('random operator actions in %s', (_, race) => {
  // The number in the title is the seed: if day 3 fails, SEED=3 with DAYS=1 runs just that day for
  // each race.
  test.each(Array.from({ length: Number(DAYS) }, (_, index) => Number(SEED) + index))(
    'give the same result when all passings are classified again: day %i',
    async (seed) => {
      // Only Date is replaced. Real timers keep running, so asynchronous work in the backend can
      // finish.
      vi.useFakeTimers({ toFake: ['Date'], now: GUN + MINUTE });
      const pick = chooser(seed * 7919 + 1);
      const participants = ['1', '2', '3', '4', '5', '6'].map((bib) => ({
        bib,
        group_id: pick([null, 'LATE']),
      }));
      const day = await createRaceDay(backend, race, participants);
      const { store } = day;
      const later = { ...store.races.get('R')!, race_token: 'LATER', start_timestamp: at('11:00:00') };
      // A copy of the race with the same checkpoints. Participants who are moved to it may have
      // crossings from before its start.
      store.save({ put: { races: [later] } });
      const decided = () => decisionsOf(new TimingDraft(store));
      const { all, adds } = actions(day, pick);
      for (let step = 0; step < STEPS; step += 1) {
        vi.setSystemTime(Date.now() + 2.5 * MINUTE);
        const action = pick(all);
        // A refused action is a valid step: the decisions must agree afterwards all the same.
        await Promise.resolve(action()).catch(() => undefined);
        const now = decided();
        // The message contains the source text of the action, which shows what kind of step broke
        // the agreement.
        expect(classifiedAgain(store), `step ${step}: ${action}`).toEqual(now);
        // The clock stands still between the two comparisons, so a difference can only come from
        // the added passing. If nothing was added, an existing passing may have been validated,
        // and the decisions may rightly differ.
        if (step % 5 === 0 && (await addAndDelete(day, pick(adds))))
          expect(decided(), `step ${step}: a passing that is deleted leaves a trace`).toEqual(now);
      }
      expect(decisionsOf(new TimingDraft(await copyOf(day)))).toEqual(decided());
      expect(backend.failures).toEqual([]);
    },
  );
});
