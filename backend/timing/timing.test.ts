import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { at, CLASSICAL, createRaceDay, LAPS, type RaceDayArguments } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

const raceDay = (...[race, participants, ranking]: RaceDayArguments) =>
  createRaceDay(backend, race, participants, ranking);

test("adds a start wave's time difference to the gun time", async () => {
  const day = await raceDay(CLASSICAL, [{ bib: '1' }, { bib: '2', group_id: 'W2' }], 'gun');
  await day.read('E1 S 10:00:05', 'E2 S 10:10:03', 'E1 F 10:40:00', 'E2 F 10:49:30');
  expect(await day.classified('1')).toEqual([
    'S 10:00:05 VALID 0 5000',
    'F 10:40:00 VALID 9999 2400000',
    'FINISH',
  ]);
  expect(await day.classified('2')).toEqual([
    'S 10:10:03 VALID 0 3000',
    'F 10:49:30 VALID 9999 2370000',
    'FINISH',
  ]);
  expect(await day.results()).toEqual(['2 1 2367000', '1 2 2395000']);
});

test('ignores a finish before the start of the wave, unless the runner started with an earlier wave', async () => {
  const wave = ['2', '3', '4'].map((bib) => ({ bib, group_id: 'W2' }));
  const day = await raceDay(CLASSICAL, wave);
  await day.read('E2 F 10:08:00', 'E2 S 10:10:05', 'E2 F 10:50:05', 'E3 F 10:09:00', 'E3 F 10:50:00');
  await day.read('E4 S 10:00:05', 'E4 F 10:09:05');
  expect(await day.classified('2')).toEqual([
    'F 10:08:00 TIME_INVALID - -120000',
    'S 10:10:05 VALID 0 5000',
    'F 10:50:05 VALID 9999 2405000',
    'FINISH',
  ]);
  expect(await day.results()).toEqual(['4 1 540000', '2 2 2400000', '3 2 2400000']);
});

test("ignores the wave's time difference for participants with an individual start time", async () => {
  const day = await raceDay(CLASSICAL, [{ bib: '1', individual_start_time: '10:05:00', group_id: 'W2' }]);
  await day.read('E1 S 10:04:58', 'E1 S 10:05:01', 'E1 F 10:45:00');
  expect(await day.classified('1')).toEqual([
    'S 10:04:58 TIME_INVALID - -2000',
    'S 10:05:01 VALID 0 1000',
    'F 10:45:00 VALID 9999 2400000',
    'FINISH',
  ]);
  expect(await day.results()).toEqual(['1 1 2399000']);
});

test('treats an individual start time after midnight as a time on the next day', async () => {
  const race = { ...CLASSICAL, start_timestamp: '2025-05-31T23:30:00.000' };
  const day = await raceDay(race, [{ bib: '1', individual_start_time: '00:05:00' }]);
  await day.read('E1 S 00:05:03', 'E1 F 00:55:00');
  expect(await day.classified('1')).toEqual([
    'S 00:05:03 VALID 0 3000',
    'F 00:55:00 VALID 9999 3000000',
    'FINISH',
  ]);
  expect(await day.results()).toEqual(['1 1 2997000']);
});

test.each([
  [
    'a synthetic start counts',
    {},
    ['S 10:00:00 SYNTHETIC_START_CREATED 0 120000', 'F 10:41:00 VALID 9999 2580000', 'FINISH'],
    ['1 1 2580000'],
    [
      'S 10:00:00 INVALIDATED_BY_POLICY 0 120000',
      'S 10:00:10 VALIDATED_BY_POLICY 0 130000',
      'F 10:41:00 VALID 9999 2580000',
      'FINISH',
    ],
  ],
  [
    'the finish counts without a start',
    { auto_create_missing_start: false },
    ['F 10:41:00 VALID 9999 2580000', 'FINISH'],
    ['1 - -'],
    ['S 10:00:10 VALID 0 130000', 'F 10:41:00 VALID 9999 2580000', 'FINISH'],
  ],
  [
    'the finish is blocked',
    { auto_create_missing_start: false, allow_finish_without_start: false },
    ['F 10:41:00 BLOCKED_MISSING_START - 2580000', 'NOT_STARTED'],
    [],
    ['S 10:00:10 VALID 0 130000', 'F 10:41:00 VALID 9999 2580000', 'FINISH'],
  ],
])(
  'counts a start that is uploaded late (before the upload: %s)',
  async (_, switches, before, results, after) => {
    const day = await raceDay({ ...CLASSICAL, ...switches }, [{ bib: '1', group_id: 'LATE' }]);
    await day.read('E1 F 10:41:00');
    expect(await day.classified('1')).toEqual(before);
    expect(await day.results()).toEqual(results);
    await day.read('E1 S 10:00:10');
    expect(await day.classified('1')).toEqual(after);
    expect(await day.results()).toEqual(['1 1 2450000']);
  },
);

test('counts the next reading at the finish when the operator invalidates the first one', async () => {
  const day = await raceDay(CLASSICAL, [{ bib: '1' }]);
  const times = ['10:40:00', '10:40:04', '10:40:09.999', '10:40:10', '10:40:59.999', '10:41:03.500'];
  await day.read('E1 S 10:00:05', ...times.map((time) => `E1 F ${time}`));
  const statuses = async () => (await day.classified('1')).slice(1, -1).map((line) => line.split(' ')[2]);
  expect(await statuses()).toEqual([
    'VALID',
    'BOUNCED_BY_DEVICE',
    'BOUNCED_BY_DEVICE',
    'BOUNCED_BY_CHECKPOINT',
    'BOUNCED_BY_CHECKPOINT',
    'EOTR',
  ]);
  expect(await day.results()).toEqual(['1 1 2395000']);
  const passing_tokens = [day.tokenOf('10:40:00')];
  await day.call('ChangePassingsStatus', { passing_tokens, new_status: 'INVALIDATED_BY_USER' });
  expect(await statuses()).toEqual([
    'INVALIDATED_BY_USER',
    'VALID',
    'BOUNCED_BY_DEVICE',
    'BOUNCED_BY_DEVICE',
    'BOUNCED_BY_CHECKPOINT',
    'BOUNCED_BY_CHECKPOINT',
  ]);
  expect(await day.results()).toEqual(['1 1 2399000']);
});

test('uses the last reading at the start line if the race settings require it', async () => {
  const day = await raceDay({ ...CLASSICAL, start_creation_mode: 'AUTO_SELECT_LAST_START_TIME' }, [
    { bib: '1' },
  ]);
  await day.read('E1 S 10:00:02', 'E1 S 10:00:30', 'E1 S 10:03:00', 'E1 M 10:20:00', 'E1 S 11:30:00');
  expect(await day.classified('1')).toEqual([
    'S 10:00:02 INVALIDATED_BY_POLICY 0 2000',
    'S 10:00:30 INVALIDATED_BY_POLICY 0 30000',
    'S 10:03:00 VALIDATED_BY_POLICY 0 180000',
    'M 10:20:00 VALID 1 1200000',
    'S 11:30:00 EOTR - 5400000',
    'IN_RACE',
  ]);
});

test.each([true, false])(
  'raises the flag when the leader completes a lap after the cutoff (cutoff marks the finish: %s)',
  async (cutoff_marks_finish) => {
    const race = { ...LAPS, duration_limit_ms: 3_600_000, cutoff_enforced: true, cutoff_marks_finish };
    const day = await raceDay(race, [{ bib: 'A' }, { bib: 'B' }]);
    await day.read('EA G 10:20:00', 'EB G 10:21:00', 'EA G 10:40:00', 'EB G 10:42:00', 'EA G 10:59:00');
    await day.read('EB G 11:03:00', 'EB X 11:10:00');
    expect(day.store.races.get('R')?.checkered_by).toBeUndefined();
    await day.read('EA G 11:18:30', 'EB G 11:24:00', 'EA G 11:40:00');

    expect(day.store.races.get('R')).toMatchObject({
      checkered_by: 'A',
      checkered_at_ts: at('11:18:30'),
      checkered_virtual_lap: 4,
    });
    expect((await day.classified('A')).slice(-2)).toEqual(['G 11:40:00 AFTER_CUTOFF - 6000000', 'FINISH']);
    expect((await day.classified('B')).slice(2)).toEqual([
      'G 11:03:00 VALID 3 3780000',
      'X 11:10:00 VALID 4 4200000',
      'G 11:24:00 AFTER_CUTOFF - 5040000',
      cutoff_marks_finish ? 'FINISH' : 'IN_RACE',
    ]);
    expect(await day.control('FinishTTRace')).toBe('SUCCESS');
    expect((await day.classified('B')).at(-1)).toBe('FINISH');
    expect(await day.results()).toEqual([
      'A 1 4710000 1200000+1200000+1140000+1170000',
      'B 2 4200000 1260000+1260000+1260000+open',
    ]);
  },
);

test('raises the flag for the new leader when a false lap is invalidated', async () => {
  const race = { ...LAPS, duration_limit_ms: 3_600_000, cutoff_enforced: true, cutoff_marks_finish: true };
  const day = await raceDay(race, [{ bib: 'A' }, { bib: 'B' }]);
  await day.read('EB G 10:20:00', 'EB G 10:25:00', 'EB G 10:50:00');
  await day.read('EA G 10:20:00', 'EA G 10:40:00', 'EA G 11:05:00');
  expect(day.store.races.get('R')?.checkered_by).toBeUndefined();
  const passing_tokens = [day.tokenOf('10:25:00')];
  await day.call('ChangePassingsStatus', { passing_tokens, new_status: 'INVALIDATED_BY_USER' });
  expect(day.store.races.get('R')).toMatchObject({ checkered_by: 'A', checkered_virtual_lap: 3 });
  expect((await day.classified('B')).at(-1)).toBe('FINISH');
});

test('lets everyone complete their lap after the winner of a fixed-lap race has finished', async () => {
  const race = { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true };
  const day = await raceDay(race, [{ bib: 'A' }, { bib: 'B' }, { bib: 'C' }]);
  await day.read(
    ...['EC G 10:19:50', 'EC G 10:39:00'],
    ...['X 10:05:00', 'G 10:12:00', 'X 10:17:00', 'G 10:25:00', 'G 10:33:00'].map((read) => `EB ${read}`),
    ...['X 10:04:00', 'G 10:10:00', 'X 10:14:00', 'G 10:19:30'].map((read) => `EA ${read}`),
  );
  expect(day.store.races.get('R')).toMatchObject({
    checkered_by: 'A',
    checkered_at_ts: at('10:19:30'),
    checkered_virtual_lap: 2,
  });
  expect((await day.classified('B')).slice(-3)).toEqual([
    'G 10:25:00 VALID 2 1500000',
    'G 10:33:00 EOTR - 1980000',
    'FINISH',
  ]);
  expect(await day.classified('C')).toEqual([
    'G 10:19:50 VALID 1 1190000',
    'G 10:39:00 EOTR - 2340000',
    'FINISH',
  ]);
  expect(await day.results()).toEqual([
    'A 1 1170000 600000+570000',
    'B 2 1500000 720000+780000',
    'C 3 1190000 1190000',
  ]);
  expect(day.store.passings.get(day.tokenOf('10:14:00'))).toMatchObject({
    virtual_lap: 2,
    sector_seq: 1,
    closes_lap: false,
  });
});

test("updates every participant's status when the operator sets or clears the winner", async () => {
  const pauses = [{ start_ts: at('10:20:00'), end_ts: at('10:30:00') }];
  const day = await raceDay({ ...LAPS, duration_limit_ms: 3_600_000, pauses }, [
    { bib: 'A' },
    { bib: 'B' },
    { bib: 'C' },
  ]);
  await day.read('EA G 10:15:00', 'EA G 10:40:00', 'EA G 11:12:00', 'EC G 10:18:00', 'EC G 10:50:00');
  await day.read('EB G 10:16:00', 'EB G 10:45:00', 'EB G 11:15:00');
  const statuses = async () =>
    (await Promise.all(['A', 'B', 'C'].map(day.classified))).map((lines) => lines.at(-1));
  expect(await day.classified('A')).toEqual([
    'G 10:15:00 VALID 1 900000',
    'G 10:40:00 VALID 2 1800000',
    'G 11:12:00 VALID 3 3720000',
    'IN_RACE',
  ]);
  await expect(day.control('FinishTTRace')).rejects.toThrow('no checkered flag');

  expect(await day.control('SetParticipantAsWinner', { participant_token: 'A' })).toBe('SUCCESS');
  expect(day.store.races.get('R')).toMatchObject({
    checkered_at_ts: at('11:12:00'),
    checkered_virtual_lap: 3,
  });
  expect(await statuses()).toEqual(['FINISH', 'FINISH', 'IN_RACE']);
  expect(await day.control('FinishTTRace')).toBe('SUCCESS');
  expect(await statuses()).toEqual(['FINISH', 'FINISH', 'FINISH']);
  expect(await day.results()).toEqual([
    'A 1 3720000 900000+900000+1920000',
    'B 2 3900000 960000+1140000+1800000',
    'C 3 2400000 1080000+1320000',
  ]);
  expect(await day.control('RemoveLapsRaceWinner')).toBe('SUCCESS');
  expect(await statuses()).toEqual(['IN_RACE', 'IN_RACE', 'IN_RACE']);
  expect((await day.results()).map((line) => line.slice(0, 3))).toEqual(['A -', 'B -', 'C -']);
});

test.each([
  [false, 'A - 1230000 600000+570000', 60_000],
  [true, 'A - 1230000 60000+600000+570000', undefined],
])(
  'shows the time before the first lap, unless its reading is missing (missing: %s)',
  async (isMissing, result, initial) => {
    const day = await raceDay({ ...LAPS, target_laps: 5, initial_finish_crossing: true }, [
      { bib: 'A', tt_initial_section_missing: isMissing },
    ]);
    await day.read('EA G 10:01:00', 'EA G 10:11:00', 'EA G 10:20:30');
    expect((await day.classified('A')).at(-1)).toBe('IN_RACE');
    expect(await day.results()).toEqual([result]);
    const detail = await day.control('GetResultsByRacePage', {
      kind: 'TIME_TRIAL',
      include_non_finishers: true,
    });
    const [row] = (JSON.parse(detail as string) as { items: { initial_section?: { time_millis: number } }[] })
      .items;
    expect(row?.initial_section?.time_millis).toBe(initial);
  },
);

test.each(['ResetRace', 'ResetEvent'])(
  'expects the reading before the first lap again after "%s"',
  async (reset) => {
    const day = await raceDay({ ...LAPS, target_laps: 5, initial_finish_crossing: true }, [
      { bib: 'A', tt_initial_section_missing: true },
    ]);
    expect(await day.control(reset)).toBe('SUCCESS');
    await day.control('SaveRace', { race: { start_timestamp: at('10:00:00') } });
    await day.read('EA G 10:01:00', 'EA G 10:11:00');
    expect(await day.results()).toEqual(['A - 660000 600000']);
  },
);

test("reports the leader's completed laps as the race's progress", async () => {
  const day = await raceDay({ ...LAPS, target_laps: 2 }, [{ bib: 'A' }]);
  await day.read('EA G 10:10:00', 'EA X 10:15:00');
  expect((await day.classified('A')).at(-2)).toContain('X 10:15:00 VALID');
  const page = await day.control('GetResultsByRacePage', { kind: 'TIME_TRIAL' });
  expect(JSON.parse(page as string)).toMatchObject({ time_trial_progress: { leader_laps: 1 } });
});

test('counts readings from a closed race only after the operator reprocesses them', async () => {
  const day = await raceDay(CLASSICAL, [{ bib: 'P' }, { bib: 'Q' }]);
  await day.read('EP S 10:00:05', 'EP F 10:40:00');
  const last = [...day.store.passings.keys()].at(-1)!;
  await day.call('ChangeParticipantsStatus', {
    participants_tokens: ['Q'],
    new_status: { status: 'DNF', status_reason: 'cramp' },
  });
  await day.setOpen(false);

  const resets = await backend.subscribe('RaceReset', { event_token: day.event_token });
  expect(await day.control('ResetRace')).toBe('SUCCESS');
  expect(await resets.next()).toMatchObject({ race_token: 'R', reset_scope: 'race-reset' });
  expect(await day.classified('P')).toEqual(['NOT_STARTED']);
  expect(await day.classified('Q')).toEqual(['NOT_STARTED']);
  expect(day.store.participants.get('Q')?.status_reason).toBeNull();
  expect(day.store.races.get('R')?.start_timestamp).toBeNull();

  await day.read('EP F 10:40:00');
  const token = day.tokenOf('10:40:00');
  expect(Number(token)).toBeGreaterThan(Number(last));
  await day.setOpen(true);
  await day.call('SetGunTimeNow', { start_timestamp: at('10:00:00') });
  expect(await day.classified('P')).toEqual(['F 10:40:00 RACE_CLOSED - 2400000', 'NOT_STARTED']);
  expect(await day.call('SetGunTimeNow')).toBe('NO_ELIGIBLE_RACES');

  await day.call('ReprocessPassingsV2', { passing_tokens: [token] });
  expect((await day.classified('P')).toSorted()).toEqual([
    'F 10:40:00 RE_PROCESSED - 2400000',
    'F 10:40:00 VALID 9999 2400000',
    'FINISH',
    'S 10:00:00 SYNTHETIC_START_CREATED 0 1',
  ]);
  expect(day.store.passings.get(token)?.status).toBe('RE_PROCESSED');
  expect(day.store.passings.get(day.tokenOf('10:40:00', 'VALID'))?.type).toBe('REPROCESS');
});

test.each(['BIB', 'TIME'])('swaps the readings of two participants (mode: %s)', async (mode) => {
  const day = await raceDay(CLASSICAL, [{ bib: '12' }, { bib: '40' }]);
  await day.read('E12 S 10:00:05', 'E40 S 10:00:07', 'E12 F 10:40:00', 'E40 F 10:45:00');
  expect(await day.results()).toEqual(['12 1 2395000', '40 2 2693000']);
  const swap_info = { participant1_bib: '12', participant2_bib: '40', mode };
  expect(await day.call('SwapParticipantsBibs', { swap_info })).toBe('SUCCESS');

  expect((await day.classified('40')).slice(0, 2)).toEqual([
    'S 10:00:05 VALID 0 5000',
    'F 10:40:00 VALID 9999 2400000',
  ]);
  expect((await day.classified('12')).slice(0, 2)).toEqual([
    'S 10:00:07 VALID 0 7000',
    'F 10:45:00 VALID 9999 2700000',
  ]);
  // After a swap of bibs, bib 12 stays first, but another person wears it. After a swap of times, bib 40 is first.
  expect(await day.results()).toEqual(
    mode === 'BIB' ? ['12 1 2395000', '40 2 2693000'] : ['40 1 2395000', '12 2 2693000'],
  );
  expect(day.store.participants.get('12')).toMatchObject(
    mode === 'BIB' ? { bib: '40', chip: 'E40' } : { bib: '12', chip: 'E12' },
  );
  // A rewind sends the old readings again, together with a new reading. Only the new reading is stored. It belongs to
  // the participant who now owns the old readings.
  await day.read('E12 F 10:40:00', 'E12 M 10:20:00');
  expect(await day.classified('40')).toContain('M 10:20:00 VALID 1 1200000');
  expect(day.store.passings.size).toBe(5);
});

test('ignores upper and lower case in bibs, unless two bibs differ only in case', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: 'A12' }, { bib: 'b7' }, { bib: 'B7' }]);
  const finish = (bib: string, minute: number) =>
    day.call('AddManualPassingV2', {
      checkpoint_token: 'F',
      passing: { bib, timestamp: at(`10:${minute}:00`) },
    });
  const references = [{ chip_code: 'T12', bib: 'a12' }];
  await day.call('ApplyChipBibReferenceMutation', { operation: 'UPSERT', references });
  await day.read('T12 S 10:00:05');
  await finish('a12', 40);
  await finish('b7', 41);
  await finish('B7', 42);
  await finish('c5', 43);
  await day.call('NewParticipant', { participant: { name: 'Late', bib: 'C5', race_token: 'R' } });
  expect(await day.results()).toEqual(['A12 1 2395000', 'b7 2 2460000', 'B7 3 2520000', 'C5 4 2580000']);

  const swap_info = { participant1_bib: 'a12', participant2_bib: 'c5', mode: 'TIME' };
  await day.call('SwapParticipantsBibs', { swap_info });
  expect((await day.results())[0]).toBe('C5 1 2395000');
  const twin = { name: 'Twin', bib: 'a12' };
  expect(await day.call('NewParticipantsFromList', { participants: [twin] })).toContain(
    '"imported_new":["a12"]',
  );
});

test('counts a late upload if the race was open when the chip was read', async () => {
  const twice = [1, 2].map((lap_id) => ({ checkpoint_token: 'C', checkpoint_type: 'INTERMEDIATE', lap_id }));
  const [start, , finish] = CLASSICAL.checkpoints!;
  const day = await raceDay({ ...CLASSICAL, checkpoints: [start!, ...twice, finish!] }, [{ bib: '1' }]);
  await day.read('E1 S 10:00:05', 'E1 C 10:40:00', 'E1 F 11:00:00');
  await day.setOpen(false);

  const { event_token } = day;
  const window = await backend.subscribe('PassingAdded', { event_token });
  const screen = await backend.subscribe(
    'PassingAdded',
    { event_token },
    { origin: 'http://localhost:3721' },
  );
  const moved = day.tokenOf('10:40:00');
  await day.read('E1 C 10:20:00');
  expect(await day.classified('1')).toEqual([
    'S 10:00:05 VALID 0 5000',
    'C 10:20:00 VALID 1 1200000',
    'C 10:40:00 VALID 2 2400000',
    'F 11:00:00 VALID 9999 3600000',
    'FINISH',
  ]);
  expect(await day.results()).toEqual(['1 1 3595000']);
  const added = { passing_token: day.tokenOf('10:20:00'), lap_id: 1, participant_status: 'FINISH' };
  expect(await screen.next()).toMatchObject(added);
  expect(await screen.next()).toMatchObject({ passing_token: moved, lap_id: 2 });
  expect(await window.next()).toMatchObject(added);
  expect(window.received).toEqual([]);
  expect([...day.store.passings.keys()].at(-1)).toBe(added.passing_token);
});

test('keeps counting the readings of a file device that was removed', async () => {
  const day = await raceDay(LAPS, [{ bib: '1' }]);
  const device = { device_name: 'File', bounce_time: 300, checkpoints: ['G'], device_interface: 'FILE' };
  await day.call('AddFileDevice', { device_token: 'file', device });
  const passings = ['10:10:00', '10:13:00'].map((time) => ({
    chip: 'E1',
    timestamp: at(time),
    device_token: 'file',
  }));
  await day.call('AddPassingsFromListV2', { passings });
  const before = await day.classified('1');
  expect(before).toEqual(['G 10:10:00 VALID 1 600000', 'G 10:13:00 BOUNCED_BY_DEVICE - 780000', 'IN_RACE']);
  expect(await day.call('RemoveFileDevice', { device_token: 'file' })).toBe('SUCCESS');
  await day.read('E1 X 10:20:00');
  expect((await day.classified('1')).slice(0, 2)).toEqual(before.slice(0, 2));
});

test('counts each lap once when the same file is imported as two devices', async () => {
  const day = await raceDay(LAPS, [{ bib: '1' }]);
  await day.call('SaveCheckpoint', { checkpoint_token: 'G', checkpoint: { bounce_time: 0 } });
  for (const device_token of ['file-1', 'file-2']) {
    const device = { device_interface: 'FILE', bounce_time: 0, checkpoints: ['G'] };
    await day.call('AddFileDevice', { device_token, device });
    const passings = ['10:10:00', '10:20:00'].map((time) => ({
      chip: 'E1',
      timestamp: at(time),
      device_token,
    }));
    await day.call('AddPassingsFromListV2', { passings });
  }
  expect(await day.results()).toEqual(['1 - 1200000 600000+600000']);
});

test('ignores a reprocessed reading whose checkpoint was deleted', async () => {
  const day = await raceDay(CLASSICAL, [{ bib: '1' }]);
  await day.read('E1 S 10:00:05', 'E1 C 10:10:00');
  expect(await day.call('DeleteCheckpoint', { checkpoint_token: 'C' })).toBe('SUCCESS');
  await day.call('ReprocessPassingsV2', { passing_tokens: [day.tokenOf('10:10:00')] });
  expect((await day.classified('1')).toSorted()).toEqual([
    'C 10:10:00 RE_PROCESSED - 600000',
    'C 10:10:00 WRONG_RACE - 600000',
    'IN_RACE',
    'S 10:00:05 VALID 0 5000',
  ]);
});

test('stores a cloud reading once, although the cloud sends it twice', async () => {
  const day = await raceDay(CLASSICAL, [{ bib: '1' }]);
  const send = (passing_token: string, checkpoint_token: string, fields: object) =>
    day.call('AddPassingExt', {
      passing: { event_token: day.event_token, passing_token, checkpoint_token, chip: 'E1', ...fields },
    });
  const finish = { timestamp: '2025-06-01T10:40:00Z' };
  const [first, again] = [await send('cloud-1', 'F', finish), await send('cloud-1', 'F', finish)];
  expect(first).toMatchObject({ bib: '1', status: 'VALID', type: 'CLOUD', participant_status: 'FINISH' });
  expect(first).not.toMatchObject({ passing_token: 'cloud-1' });
  expect(again).toEqual(first);
  await send('cloud-2', 'deleted', { timestamp: at('10:20:00') });
  expect(await day.classified('1')).toEqual([
    'S 10:00:00 SYNTHETIC_START_CREATED 0 1',
    'deleted 10:20:00 WRONG_RACE - 1200000',
    'F 10:40:00 VALID 9999 2400000',
    'FINISH',
  ]);
});

test('does not store a reprocessed reading twice when the reader sends it again', async () => {
  const day = await raceDay(CLASSICAL, [{ bib: '1' }]);
  await day.read('E1 S 10:00:05');
  await day.call('ReprocessPassingsV2', { passing_tokens: [day.tokenOf('10:00:05')] });
  const passing_tokens = [day.tokenOf('10:00:05', 'RE_PROCESSED')];
  await day.call('DeletePassings', { participant_token: '1', passing_tokens });
  await day.read('E1 S 10:00:05');
  expect(await day.classified('1')).toEqual(['S 10:00:05 VALID 0 5000', 'IN_RACE']);
});

test('sends the main window a single notification for a quiet import', async () => {
  const day = await raceDay(LAPS, [{ bib: '1' }]);
  const several = await backend.subscribe('PassingsAdded', { event_token: day.event_token });
  const passings = ['10:10:00', '10:20:00'].map((time) => ({
    chip: 'E1',
    timestamp: at(time),
    device_token: 'reader-G',
  }));
  await day.call('AddPassingsFromListV2', { passings, quietly: true });
  expect(await several.next()).toMatchObject({ count: 0, passings: [] });
  expect(await day.results()).toEqual(['1 - 1200000 600000+600000']);
});

test('delivers each passing exactly once, even to a subscriber that was disconnected', async () => {
  const bibs = Array.from({ length: 30 }, (_, index) => String(index + 1));
  const day = await raceDay(
    CLASSICAL,
    bibs.map((bib) => ({ bib })),
  );
  const single = await backend.subscribe('PassingAdded', { event_token: day.event_token });
  const several = await backend.subscribe('PassingsAdded', { event_token: day.event_token });
  const pass = (bib: string, checkpoint_token: string, time: string) =>
    day.call('AddManualPassingV2', { checkpoint_token, passing: { bib, timestamp: at(time) } });
  await pass('1', 'S', '10:00:01');
  await Promise.all(bibs.map((bib) => pass(bib, 'S', '10:00:01')));
  await day.read('E1 F 10:40:00', 'E2 F 10:40:00', 'E1 F 10:40:00', 'E99 F 10:40:00');
  await pass('3', 'F', '10:41:00');

  const feed = (cursor: string | null) =>
    backend.call('GetPassingsFeed', { event_token: day.event_token, cursor });
  const stored = await feed(null);
  expect(stored).toHaveLength(34);
  const seen = () => [...single.received, ...several.received.flatMap(({ passings }) => passings!)];
  const tokens = stored.map(({ passing_token }) => passing_token).reverse();
  await vi.waitFor(() =>
    expect(
      seen()
        .map(({ passing_token }) => passing_token)
        .sort(),
    ).toEqual(tokens),
  );

  const cursor = stored[10]!.passing_token!;
  expect(await feed(cursor)).toEqual(stored.slice(0, 10));
  expect(await feed(stored[0]!.passing_token!)).toEqual([]);
  expect(
    await backend.call('GetPassingsFeed', { event_token: day.event_token, before: cursor, limit: 5 }),
  ).toEqual(stored.slice(11, 16));

  const page = (options: Record<string, unknown>) =>
    backend.call('GetCheckpointPassingsPage', {
      event_token: day.event_token,
      checkpoint_token: 'F',
      ...options,
    });
  const atFinish = stored.filter(({ checkpoint_token }) => checkpoint_token === 'F');
  expect(await page({ offset: 1, limit: 2 })).toMatchObject({
    total_count: 4,
    offset: 1,
    limit: 2,
    items: atFinish.slice(1, 3).map(({ passing_token }) => ({ passing_token })),
  });
  expect((await page({ race_token: 'R' })).total_count).toBe(3);
  const orphan = [{ status: 'ORPHAN', chip: 'E99' }];
  expect((await page({ search: 'e99' })).items).toMatchObject(orphan);
  const column_filter = { items: [{ field: 'status', operator: 'equals', values: ['orphan'] }] };
  expect((await page({ column_filter })).items).toMatchObject(orphan);
});
