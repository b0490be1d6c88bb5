import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { at, CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

/** More runners than can be classified in one step. */
const RUNNERS = 1200;

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

async function startLargeRace() {
  const people = Array.from({ length: RUNNERS }, (_, index) => ({
    bib: String(index),
    participant_token: `P${index}`,
  }));
  const day = await createRaceDay(backend, CLASSICAL, people);
  await day.read(...people.map(({ bib }) => `E${bib} F 10:40:00`));
  const storeNow = () => backend.backend.database.openEvent(day.event_token)!;
  return {
    ...day,
    storeNow,
    counts: () => {
      const { participants, passings } = storeNow();
      const counts: Record<string, number> = {};
      for (const { status } of [...participants.values(), ...passings.values()])
        counts[status!] = (counts[status!] ?? 0) + 1;
      return counts;
    },
  };
}

test('accepts readings while a large race is being classified again', async () => {
  const day = await startLargeRace();
  expect(day.counts()).toEqual({ FINISH: RUNNERS, VALID: RUNNERS, SYNTHETIC_START_CREATED: RUNNERS });
  const saving = day.control('SaveRace', { race: { start_timestamp: at('10:50:00') } });
  const steps = new Set<number>();
  const watching = setInterval(() => steps.add(day.counts().FINISH ?? 0), 1);
  await day.read('E7 F 11:30:00');
  expect(await saving).toBe('SUCCESS');
  clearInterval(watching);
  expect([...steps].some((finishers) => finishers > 1 && finishers < RUNNERS)).toBe(true);
  expect(day.counts()).toMatchObject({
    FINISH: 1,
    NOT_STARTED: RUNNERS - 1,
    TIME_INVALID: RUNNERS,
    VALID: 1,
  });
});

test.each([
  ['a crash', { undecided: true }],
  ['a change of the rules', { decided_by_rules: 1 }],
])('classifies all participants again when an event is opened after %s', async (_reason, values) => {
  const day = await startLargeRace();
  const race = { ...day.store.races.get('R')!, start_timestamp: at('10:50:00') };
  day.store.save({ put: { races: [race] }, values });
  await backend.restart();
  await expect.poll(day.counts).toMatchObject({ NOT_STARTED: RUNNERS, TIME_INVALID: RUNNERS });
  const [name, value] = Object.entries(values)[0]!;
  await expect.poll(() => day.storeNow().value<unknown>(name, value)).not.toBe(value);
});

test('classifies all participants again after a full disk has interrupted the classification', async () => {
  const day = await startLargeRace();
  const save = day.store.save.bind(day.store);
  const disk = vi.spyOn(day.store, 'save').mockImplementationOnce(save);
  disk.mockImplementationOnce(() => {
    throw new Error('full');
  });
  const start = { race: { start_timestamp: at('10:50:00') } };
  await expect(day.control('SaveRace', start)).rejects.toThrow();
  expect(backend.failures.splice(0)).toHaveLength(1);
  disk.mockRestore();
  expect(day.counts()).toMatchObject({ FINISH: RUNNERS });

  await backend.backend.timing.whenClassified(day.store);
  expect(day.counts()).toMatchObject({ NOT_STARTED: RUNNERS, TIME_INVALID: RUNNERS });
  expect(day.store.value('undecided', true)).toBe(false);
});

test('never shows finishers as "not started" while the statuses of a large race are restored', async () => {
  const day = await startLargeRace();
  const save = vi.spyOn(day.store, 'save');
  const participants_tokens = [...day.store.participants.keys()];
  await day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens });
  const saved = save.mock.calls.flatMap(([{ put }]) => put?.participants ?? []);
  expect(new Set(saved.map(({ status }) => status))).toEqual(new Set(['FINISH']));
});

test('sends only a few messages to the screens when a large race is reset', async () => {
  const day = await startLargeRace();
  const { event_token } = day;
  const news = await backend.subscribe('RaceReset', { event_token }, { origin: 'http://localhost:3721' });
  expect(await day.control('ResetRace')).toBe('SUCCESS');
  await news.next(({ reset_scope }) => reset_scope === 'race-reset');
  expect(news.received.length).toBeLessThan(3);
  expect(day.counts()).toEqual({ NOT_STARTED: RUNNERS });
  expect(day.storeNow().races.get('R')!.start_timestamp).toBeNull();
});

test('does not restore a race that was deleted during its reset', async () => {
  const day = await startLargeRace();
  const save = day.store.save.bind(day.store);
  vi.spyOn(day.store, 'save').mockImplementationOnce((firstStep) => {
    save(firstStep);
    save({ remove: { races: ['R'] } });
  });
  await expect(day.control('ResetRace')).rejects.toThrow('The race was not found.');
  expect(day.store.races.has('R')).toBe(false);
});

test('processes thousands of readings of a chip that was left beside a mat', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }, { bib: '2' }]);
  const second = { ...day.store.devices.get('reader-F')!, device_token: 'reader-SECOND' };
  day.store.save({ put: { devices: [second] } });
  const readBy = (reader: string, later: number) => {
    const timeOf = (index: number) =>
      formatWallClock(wallClockMillis(at('10:30:00'))! + index * 1000 + later);
    return day.read(...Array.from({ length: 5000 }, (_, index) => `E1 ${reader} ${timeOf(index).slice(11)}`));
  };
  await readBy('F', 0);
  expect(await day.results()).toEqual(['1 1 1800000']);

  const passing_tokens = [...day.store.passings.keys()];
  await day.call('ChangePassingsStatus', { passing_tokens, new_status: 'INVALIDATED_BY_USER' });
  await day.call('ReprocessPassingsV2', { passing_tokens });
  const swap_info = { mode: 'TIME', participant1_bib: '1', participant2_bib: '2' };
  await day.call('SwapParticipantsBibs', { swap_info });
  await readBy('SECOND', 300);
  expect(await day.results()).toEqual([]);
});
