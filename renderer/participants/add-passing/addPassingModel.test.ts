import { describe, expect, it } from 'vitest';
import { wallClockMillis } from '../../domain/formats/wallClock';
import type { Race } from '../../domain/generated/records';
import {
  addPassingErrors,
  checkpointOptions,
  EMPTY_FORM,
  passingOf,
  raceTimingOf,
  withClock,
  withMoment,
  withRaceTime,
  type AddPassingForm,
  type RaceTiming,
} from './addPassingModel';

const t = ((key: string) => key) as never;
const timing = (start_timestamp: string | null, timekeeping = 'MILLISECONDS', isTimeTrial = false) =>
  raceTimingOf(
    { start_timestamp, timing_format: isTimeTrial ? 'TIME_TRIAL' : 'CLASSICAL' } as Race,
    {},
    { timekeeping },
  );
const nine = timing('2026-05-01T09:00:00Z');
const storedTime = (form: AddPassingForm, race: RaceTiming) => passingOf(form, {}, {}, race).timestamp;
const typed = (date: string, time: string, race: RaceTiming) =>
  withClock(withClock(EMPTY_FORM, { date }, race), { time }, race);

describe('date, time and race time of a new passing', () => {
  it('uses the time of day if it was edited more recently than the race time', () => {
    const form = withRaceTime(EMPTY_FORM, '00:10:00.000', nine);
    expect(form).toMatchObject({ date: '01.05.2026', time: '09:10:00' });
    const corrected = withClock(form, { time: '09:12:00' }, nine);
    expect(corrected.raceTime).toBe('00:12:00.000');
    expect(storedTime(corrected, nine)).toBe('2026-05-01T09:12:00.000');
  });

  it('keeps the fraction of a second in a typed race time', () => {
    const form = withRaceTime(EMPTY_FORM, '00:10:00.250', nine);
    const echoed = withClock(withClock(form, { date: form.date }, nine), { time: form.time }, nine);
    expect(echoed.raceTime).toBe('00:10:00.250');
    expect(storedTime(echoed, nine)).toBe('2026-05-01T09:10:00.250');
  });

  it('keeps typed times exact, even if the start time includes a fraction of a second', () => {
    const race = timing('2026-05-01T10:14:50.118', 'SECONDS');
    const form = withRaceTime(EMPTY_FORM, '00:41:30', race);
    expect(storedTime(withClock(form, { time: form.time }, race), race)).toBe('2026-05-01T10:56:20.118');
    const byClock = withClock(form, { time: '11:00:00' }, race);
    expect(storedTime(withRaceTime(byClock, byClock.raceTime, race), race)).toBe('2026-05-01T11:00:00.000');
  });

  it('leaves the race time empty if the passing is days after the start', () => {
    const form = typed('06.05.2026', '10:30:15', nine);
    expect(form.raceTime).toBe('');
    expect(storedTime(form, nine)).toBe('2026-05-06T10:30:15.000');
    const now = withMoment(EMPTY_FORM, wallClockMillis('2026-05-06T10:30:15.700')!, nine);
    expect(storedTime(now, nine)).toBe('2026-05-06T10:30:15.000');
  });

  it.each([
    ['before the start', '01.05.2026', '08:59:59', nine, ''],
    ['without a start time', '01.05.2026', '09:10:00', timing(null), ''],
    ['with an incomplete date', '01.05', '09:10:00', nine, ''],
    ['in whole seconds', '01.05.2026', '09:10:00', timing('2026-05-01 09:00', 'SECONDS'), '00:10:00'],
  ])('computes the race time of a passing %s', (_when, date, time, race, raceTime) =>
    expect(typed(date, time, race).raceTime).toBe(raceTime),
  );
});

it.each([
  ['the gun', {}, '09:00:00'],
  ['the individual start', { individual_start_time: '09:10:00', group_id: 'W2' }, '09:10:00'],
  ['the start of a later wave', { group_id: 'W2' }, '09:15:00'],
])('counts the race time from %s', (_who, participant, start) => {
  const groups = [{ label: 'W2', time_difference: -900 }];
  const { start: begins } = raceTimingOf({ start_timestamp: '2026-05-01T09:00:00' } as Race, participant, {
    groups,
  });
  expect(begins).toBe(wallClockMillis(`2026-05-01T${start}`));
});

it('subtracts the pauses of a laps race from the race time', () => {
  const paused = {
    timing_format: 'TIME_TRIAL',
    start_timestamp: '2026-05-01T09:00:00',
    pauses: [{ start_ts: '2026-05-01T09:30:00', end_ts: '2026-05-01T09:40:00' }],
  } as Race;
  const groups = [{ label: 'W2', time_difference: -60 }];
  const laps = raceTimingOf(paused, { group_id: 'W2' }, { groups, timekeeping: 'MILLISECONDS' });
  expect(withRaceTime(EMPTY_FORM, '00:29:00.000', laps).time).toBe('09:30:00');
  const form = withRaceTime(EMPTY_FORM, '00:45:00.000', laps);
  expect(form.time).toBe('09:56:00');
  expect(storedTime(form, laps)).toBe('2026-05-01T09:56:00.000');
  expect(typed('01.05.2026', '09:56:00', laps).raceTime).toBe('00:45:00.000');

  const withinPause = typed('01.05.2026', '09:35:00', laps);
  expect(storedTime(withinPause, laps)).toBe('2026-05-01T09:35:00.000');
});

const race = {
  checkpoints: [
    { checkpoint_token: 'S', checkpoint_type: 'START', lap_id: 0 },
    { checkpoint_token: 'X', checkpoint_type: 'SECTOR', sector_seq: 2 },
    { checkpoint_token: 'F', checkpoint_type: 'FINISH', lap_id: 9999, closes_lap: true },
  ],
};

it('stores the lap number of a passing in a laps race', () => {
  const names = [{ checkpoint_token: 'S', name: 'Arch' }];
  const labels = (isTimeTrial: boolean) =>
    checkpointOptions(race, names, isTimeTrial, t).map(({ label }) => label);
  expect(labels(false)).toEqual(['Arch / lap: 0 (START)', 'F / Finish']);
  expect(labels(true)).toEqual([
    'Arch / sector: - (START)',
    'X / sector: 2 (SECTOR)',
    'F / sector: - (FINISH)',
  ]);

  const laps = timing('2026-05-01T09:00:00', 'SECONDS', true);
  const checkpoint = checkpointOptions(race, [], true, t)[2]!;
  const form = { ...typed('01.05.2026', '09:30:00', laps), checkpoint, lap: '2' };
  expect(addPassingErrors(form, laps)).toEqual({});
  expect(passingOf(form, { bib: '7' }, { race_token: 'R' }, laps)).toMatchObject({
    bib: '7',
    race_token: 'R',
    checkpoint_token: 'F',
    status: 'VALIDATED_BY_USER',
    virtual_lap: 2,
    lap_no: 2,
    closes_lap: true,
  });
});

it('reports an error for each invalid field', () => {
  const form = { ...EMPTY_FORM, date: '31.02.2026', time: '24:00:00', raceTime: '00:99:00', lap: '0' };
  const errors = addPassingErrors(form, timing('2026-05-01T09:00:00', 'SECONDS', true));
  expect(Object.keys(errors).sort()).toEqual(['checkpoint', 'date', 'lap', 'raceTime', 'time']);
});
