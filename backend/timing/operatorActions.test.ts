import { afterAll, beforeAll, expect, test } from 'vitest';
import { at, CLASSICAL, createRaceDay, runAt, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

type RaceDay = Awaited<ReturnType<typeof createRaceDay>>;
const saveParticipant = (day: RaceDay, participant_token: string, fields: Record<string, unknown>) =>
  day.call('SaveParticipantInfo', { participant: { participant_token, ...fields } });

test('restores the automatic status when a manually set status is removed', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  const set = async (status: string, status_reason: string | null = null) => {
    const new_status = { status, status_reason };
    await day.call('ChangeParticipantsStatus', { participants_tokens: ['1'], new_status });
    const participant = day.store.participants.get('1')!;
    expect(participant.participant_status_reason).toBe(participant.status_reason);
    return [participant.status, participant.status_reason];
  };
  const statusAfter = async (...reads: string[]) => {
    await day.read(...reads);
    return (await day.classified('1')).at(-1);
  };
  expect(await statusAfter('E1 S 10:00:05')).toBe('IN_RACE');
  await expect(set('FINISH')).rejects.toThrow('a different status');
  expect(await set('DNF', 'cramp')).toEqual(['DNF', 'cramp']);
  expect(await statusAfter('E1 M 10:20:00')).toBe('DNF');
  await day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: ['1'] });
  expect(day.store.participants.get('1')).toMatchObject({ status: 'IN_RACE', status_reason: null });

  // The page sends a note together with the status that it last received.
  expect(await statusAfter('E1 F 10:40:00')).toBe('FINISH');
  expect(await set('IN_RACE', 'sprained ankle')).toEqual(['FINISH', 'sprained ankle']);
  expect(await set('NOT_STARTED')).toEqual(['NOT_STARTED', null]);
  expect(await statusAfter('E1 F 10:40:30')).toBe('NOT_STARTED');
  await day.call('SavePassing', {
    participant_token: '1',
    passing: { timestamp: at('10:21:00'), checkpoint_token: 'M', lap_id: 1, status: 'VALIDATED_BY_USER' },
  });
  expect(await day.classified('1')).toEqual([
    'S 10:00:05 VALID 0 5000',
    'M 10:20:00 EOTR - 1200000',
    'M 10:21:00 VALIDATED_BY_USER 1 1260000',
    'F 10:40:00 VALID 9999 2400000',
    'F 10:40:30 BOUNCED_BY_CHECKPOINT - 2430000',
    'FINISH',
  ]);
  await expect(set('WINNER')).rejects.toThrow('is not a participant status');
});

test.each([
  ['a classical race', CLASSICAL, 'S', 'F', 'F 10:40:00 VALID 9999 1200000'],
  ['a laps race', LAPS, 'G', 'G', 'G 10:40:00 VALID 1 1200000'],
])('ignores passings that were added by hand before %s was restarted', async (_, race, added, last, line) => {
  const day = await createRaceDay(backend, race, [{ bib: '1' }]);
  const passing = { timestamp: at('10:02:00'), checkpoint_token: added, status: 'VALIDATED_BY_USER' };
  await runAt('10:03:00', () => day.call('SavePassing', { participant_token: '1', passing }));
  await day.control('SaveRace', { race: { start_timestamp: at('10:20:00') } });
  expect((await day.classified('1')).at(-1)).toBe('NOT_STARTED');
  await day.read(`E1 ${last} 10:40:00`);
  expect(await day.classified('1')).toContain(line);
});

test('refuses to validate an early start before the gun', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }, { bib: '2' }]);
  await day.read('E1 S 09:30:00', 'E1 F 10:50:00');
  const new_status = 'VALIDATED_BY_USER';
  const confirm = () =>
    day.call('ChangePassingsStatus', { passing_tokens: [day.tokenOf('09:30:00')], new_status });
  const passing = { timestamp: at('09:30:01'), checkpoint_token: 'S', lap_id: 0, status: new_status };
  const add = () => day.call('SavePassing', { participant_token: '2', passing });
  for (const say of [confirm, add]) {
    for (const start_timestamp of [null, at('10:00:00')]) {
      await day.control('SaveRace', { race: { start_timestamp } });
      await runAt('09:31:00', () => expect(say()).rejects.toThrow('a classical race that has started'));
    }
    await runAt('10:01:00', say);
  }
  await day.control('SaveRace', { race: { start_timestamp: at('10:00:02') } });
  expect(await day.classified('1')).toContain('S 09:30:00 VALIDATED_BY_USER 0 -1802000');
  expect(await day.classified('2')).toEqual(['S 09:30:01 VALIDATED_BY_USER 0 -1801000', 'IN_RACE']);
  expect(await day.results()).toContain('1 1 4800000');
});

test('accepts a finish that was added by hand before the race has a start time', async () => {
  const checkpoints = CLASSICAL.checkpoints!.map((entry) => ({ ...entry, checkpoint_token: 'F' }));
  const race = { ...CLASSICAL, checkpoints, start_timestamp: null };
  const day = await createRaceDay(backend, race, [{ bib: '1' }]);
  const add = (lap_id: number) => {
    const passing = { timestamp: at('10:40:00'), checkpoint_token: 'F', lap_id, status: 'VALIDATED_BY_USER' };
    return day.call('SavePassing', { participant_token: '1', passing });
  };
  await expect(add(0)).rejects.toThrow('a classical race that has started');
  expect(await add(9999)).toBe('SUCCESS');
  await day.control('SaveRace', { race: { start_timestamp: at('10:00:00') } });
  expect(await day.classified('1')).toContain('F 10:40:00 VALIDATED_BY_USER 9999 2400000');
});

test('notifies screens when a participant is disqualified after the last finish', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  await day.read('E1 F 10:40:00', 'E1 S 10:00:05');
  const { event_token } = day;
  const origin = 'http://localhost:3721';
  const screen = await backend.subscribe('PassingAdded', { event_token }, { origin });
  const window = await backend.subscribe('PassingAdded', { event_token });
  const passing_token = day.tokenOf('10:40:00');

  await day.call('ChangeParticipantsStatus', { participants_tokens: ['1'], new_status: { status: 'DSQ' } });
  expect(await screen.next()).toMatchObject({ passing_token, participant_status: 'DSQ' });
  await saveParticipant(day, '1', { penalty_or_reward_time_seconds: 30 });
  expect(await screen.next()).toMatchObject({ participant_token: '1' });
  expect(window.received).toEqual([]);
});

test('stops the clock of a laps race while the red flag is shown', async () => {
  const day = await createRaceDay(backend, { ...LAPS, start_timestamp: null }, [{ bib: '1' }]);
  await day.call('SetGunTimeNow');
  const race = () => day.store.races.get('R')!;
  expect(await day.control('StartRaceRedFlag')).toBe('SUCCESS');
  expect(race()).toMatchObject({ flag: 'RED', pauses: [{ end_ts: null }] });
  await expect(day.control('StartRaceRedFlag')).rejects.toThrow('already paused');
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(await day.control('StopRaceRedFlag')).toBe('SUCCESS');
  await expect(day.control('StopRaceRedFlag')).rejects.toThrow('not paused');
  const paused = race().red_flag_offset_seconds!;
  expect(paused).toBeGreaterThan(0.01);

  const [start, pause] = [race().start_timestamp!, race().pauses![0]!];
  const hour = (text: string) => `${Number(text.slice(0, 4)) + 1}${text.slice(4)}`;
  await day.call('AddManualPassingV2', {
    checkpoint_token: 'G',
    passing: { bib: '1', timestamp: hour(start) },
  });
  const raced = async () =>
    (
      await backend.call('GetPassingsByParticipant', { event_token: day.event_token, participant_token: '1' })
    )[0]!.race_time_millis!;
  const withPause = await raced();
  await day.control('DeleteRaceRedFlag', { pause_start_ts: pause.start_ts });
  expect(race()).toMatchObject({ flag: 'GREEN', pauses: [], red_flag_offset_seconds: 0 });
  expect((await raced()) - withPause).toBe(Math.round(paused * 1000));
});

test("updates participants' statuses when a checkpoint is reset", async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }, { bib: '2' }]);
  await day.read('E1 S 10:00:05', 'E1 F 10:40:00', 'E2 S 10:00:06');
  const { event_token } = day;
  const screen = await backend.subscribe('RaceReset', { event_token }, { origin: 'http://localhost:3721' });
  const window = await backend.subscribe('RaceReset', { event_token });
  const checkpoint_token = 'F';
  expect(await day.call('ResetCheckpoint', { checkpoint_token })).toBe('CheckpointIsProcessingPassings');
  await day.call('SaveCheckpoint', { checkpoint_token, checkpoint: { process_passings: false } });
  expect(await day.call('ResetCheckpoint', { checkpoint_token })).toBe('SUCCESS');

  expect(await day.classified('1')).toEqual(['S 10:00:05 VALID 0 5000', 'IN_RACE']);
  // A reader that sends its backlog again must not restore what the reset has removed.
  await day.read('E2 F 10:41:00');
  expect(await day.classified('2')).toContain('F 10:41:00 CHECKPOINT_CLOSED - 2460000');
  expect(await screen.next()).toMatchObject({ race_token: 'R', reset_scope: 'race-reset' });
  expect(JSON.parse((await day.call('GetEventCompactPrewarmStatus')) as string)).toMatchObject({
    status: 'ready',
    reason: 'action_recalculation',
    cleanup_scope: 'checkpoint-reset',
    stage: 'action_reset_cleanup_complete',
    processed_passing_rows: 1,
  });

  expect(await day.call('PurgeLocalDevicePassings', { device_token: 'reader-S' })).toBe('SUCCESS');
  expect(day.store.passings.size).toBe(1);
  expect(await day.call('ResetEvent')).toBe('SUCCESS');
  expect(await window.next()).toMatchObject({ race_token: null, reset_scope: 'event-reset' });
  expect(day.store.races.get('R')?.start_timestamp).toBeNull();
});

test('moves readings when their chip is given to another participant', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }, { bib: '2', race_token: null }]);
  await day.read('E1 S 10:00:05', 'E2 S 10:00:07', 'E7 M 10:20:00');
  const owners = () =>
    [...day.store.passings.values()]
      .filter(({ type }) => type !== 'SYSTEM')
      .map((passing) => passing.participant_token);
  expect(owners()).toEqual(['1', '2', null]);
  expect(await day.classified('2')).toEqual(['S 10:00:07 NO_RACE - ', 'NOT_STARTED']);

  await saveParticipant(day, '1', { chip: 'E7' });
  expect(owners()).toEqual(['1', '2', '1']);
  expect(await day.classified('1')).toContain('M 10:20:00 VALID 1 1200000');
  await saveParticipant(day, '2', { chip: 'E1' });
  await day.control('ChangeParticipantsRace', { participants_tokens: ['2'] });
  expect(owners()).toEqual(['2', '2', '1']);
  expect((await day.classified('2')).slice(0, 1)).toEqual(['S 10:00:05 VALID 0 5000']);
  await day.call('DeleteParticipantsFromList', { participants_tokens: ['1'] });
  expect(owners()).toEqual(['2', '2', null]);
  expect(day.store.passings.size).toBe(3);
});

test("keeps a participant's results when their chip is worn in the next race", async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  await day.call('NewRace', { race: { name: 'Next', ...CLASSICAL } });
  const race_token = [...day.store.races.keys()].at(-1)!;
  await day.read('E1 S 10:00:05', 'E1 F 10:40:00');
  const finished = await day.classified('1');
  await saveParticipant(day, '1', { chip: null });
  const next = await day.call('NewParticipant', { participant: { bib: '2', chip: 'E1', race_token } });
  await day.call('ReprocessPassingsV2', { passing_tokens: [day.tokenOf('10:40:00')] });
  expect((await day.classified('1')).filter((line) => !line.includes('RE_PROCESSED'))).toEqual(finished);

  const race = { start_timestamp: at('11:00:00'), process_passings: true };
  await day.call('SaveRace', { race_token, race });
  await day.read('E1 S 11:00:03');
  expect(await day.classified(next as string)).toEqual(['S 11:00:03 VALID 0 3000', 'IN_RACE']);
});

test('sorts passings by time, not by order of arrival', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  const minutes = [30, 50, 10, 40, 50, 15, 20, 5, 25];
  await day.read(...minutes.map((minute, index) => `X${index} M 10:${String(minute).padStart(2, '0')}:00`));
  const chips = async (offset: number) => {
    const variables = { event_token: day.store.token, offset, limit: 2 };
    const { items, total_count } = await backend.call('GetEventDashboardPassingsPage', variables);
    return [total_count, ...items!.map((passing) => passing!.chip)];
  };
  expect(await chips(0)).toEqual([9, 'X4', 'X1']);
  expect(await chips(2)).toEqual([9, 'X3', 'X0']);
  expect(await chips(8)).toEqual([9, 'X7']);
});

test('leaves out later passings on request, but includes reprocessed ones', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  const page = (newest?: string | null) =>
    backend.call('GetEventDashboardPassingsPage', { event_token: day.store.token, newest });
  await day.read('X1 M 10:10:00', 'X2 M 10:20:00');
  const { newest } = await page();
  await day.read('X3 M 10:15:00', 'X4 M 10:30:00');
  await day.call('ReprocessPassingsV2', { passing_tokens: [day.tokenOf('10:10:00')] });

  const { total_count, items } = await page(newest);
  expect([total_count, ...items!.map((passing) => `${passing!.chip} ${passing!.status}`)]).toEqual([
    3,
    'X2 ORPHAN',
    'X1 ORPHAN',
    'X1 RE_PROCESSED',
  ]);
});

test('counts readings of a participant whose status "not started" has a note', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1', race_token: null }]);
  await day.read('E1 S 10:00:05', 'E1 F 10:40:00');
  const participants_tokens = ['1'];
  const new_status = { status: 'NOT_STARTED', status_reason: 'Asked at the desk' };
  await day.call('ChangeParticipantsStatus', { participants_tokens, new_status });
  await day.control('ChangeParticipantsRace', { participants_tokens });
  expect((await day.classified('1')).at(-1)).toBe('FINISH');
});

test("moves an invalidated synthetic start to the participant's new race", async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  await day.call('NewRace', { race: { name: 'Next' } });
  const race_token = [...day.store.races.keys()].at(-1)!;
  await day.read('E1 M 10:30:00');
  const passing_tokens = [...day.store.passings.keys()];
  await day.call('ChangePassingsStatus', { passing_tokens, new_status: 'INVALIDATED_BY_USER' });
  await day.call('ChangeParticipantsRace', { race_token, participants_tokens: ['1'] });
  const races = [...day.store.passings.values()].map((passing) => passing.race_token);
  expect(races).toEqual([race_token, race_token]);
});

test('refuses to delete a race that is still open', async () => {
  const race = { ...LAPS, target_laps: 1, fixed_laps_checkered_on_winner: true };
  const day = await createRaceDay(backend, race, [{ bib: '1' }]);
  await day.read('E1 G 10:05:00');
  await expect(day.control('DeleteRace')).rejects.toThrow('Close it first');
  await day.control('SaveRace', { race: { process_passings: false } });
  expect(await day.control('DeleteRace')).toBe('SUCCESS');
  expect([...day.store.races.keys()]).toEqual([]);
});

test("keeps a participant's results when their chip is given to somebody in the next race", async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1', chip: null }]);
  await day.call('NewRace', { race: { name: 'Next', ...CLASSICAL } });
  const next = { race_token: [...day.store.races.keys()].at(-1)! };
  // The next race was started together with the first one by mistake.
  await day.call('SaveRace', { ...next, race: { start_timestamp: at('10:00:00') } });
  const giveTo = (bib: string) => {
    const references = [{ chip_code: 'T1', bib }];
    return day.call('ApplyChipBibReferenceMutation', { operation: 'REPLACE', references });
  };
  await giveTo('1');
  await day.read('T1 S 10:00:05', 'T1 F 10:40:00');
  const before = await day.classified('1');
  await day.control('SaveRace', { race: { process_passings: false } });
  await giveTo('2');
  const late = await day.call('NewParticipant', { participant: { bib: '2', ...next } });
  expect(await day.classified('1')).toEqual(before);

  await day.control('ChangeParticipantsRace', { participants_tokens: [late] });
  await day.call('ChangeParticipantsRace', { ...next, participants_tokens: [late] });
  expect(await day.classified('1')).toEqual(before);
});

test('assigns a reading with a bib to the participant with that bib', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }, { bib: '2' }]);
  await day.read('E1 S 10:00:05', 'E2 S 10:00:09');
  await day.call('SwapParticipantsBibs', {
    swap_info: { participant1_bib: '1', participant2_bib: '2', mode: 'TIME' },
  });
  const passings = [{ bib: '1', device_token: 'reader-M', timestamp: at('10:20:00') }];
  await day.call('AddPassingsFromListV2', { passings });
  expect(await day.classified('1')).toContain('M 10:20:00 VALID 1 1200000');
});

test('moves readings when the operator corrects two swapped bibs', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [
    { bib: '7', chip: null },
    { bib: '8', chip: null },
  ]);
  await day.call('NewRace', { race: { name: 'Next', ...CLASSICAL } });
  const next = { race_token: [...day.store.races.keys()].at(-1)! };
  await day.call('SaveRace', {
    ...next,
    race: { start_timestamp: at('10:00:00'), process_passings: true },
  });
  await day.call('ChangeParticipantsRace', { ...next, participants_tokens: ['8'] });
  const references = ['7', '8'].map((bib) => ({ chip_code: `T${bib}`, bib }));
  await day.call('ApplyChipBibReferenceMutation', { operation: 'REPLACE', references });
  await day.read('T7 F 10:40:00', 'T8 F 10:50:00');
  await saveParticipant(day, '7', { bib: '70' });
  await saveParticipant(day, '8', { bib: '7' });
  await saveParticipant(day, '7', { bib: '8' });
  expect(await day.classified('7')).toContain('F 10:50:00 VALID 9999 3000000');
  expect(await day.classified('8')).toContain('F 10:40:00 VALID 9999 2400000');
});

test('changes the status "not started" when the participant crosses the start after the gun', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  const set = (status: string) =>
    day.call('ChangeParticipantsStatus', { participants_tokens: ['1'], new_status: { status } });
  await set('DNS');
  await day.read('E1 S 09:59:52', 'E1 S 09:59:54');
  await set('NOT_STARTED');
  await day.read('E1 S 09:59:56', 'E1 S 09:59:58', 'E1 S 10:00:00.500');
  expect((await day.classified('1')).at(-1)).toBe('IN_RACE');
});
