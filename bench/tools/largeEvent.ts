import { setTimeout as pause } from 'node:timers/promises';
import { serveReader } from '../../backend/readers/practice/practiceLines';
import { PracticeReader } from '../../backend/readers/practice/practiceReader';
import { startApplication } from '../../e2e/application';
import { signUp } from '../../e2e/signUp';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { createDefaultTeamCup } from '../../renderer/domain/rules/teamCup';

const LEG_MS = 900_000;
const LONGEST_LIST = 100_000;

const now = () => wallClockMillis(new Date()) ?? 0;
export const chipOf = (index: number) => `E2009A${String(index).padStart(10, '0')}`;

export const participantsOf = (count: number, first = 0) =>
  Array.from({ length: count }, (_, offset) => first + offset).map((index) => ({
    bib: String(index + 1),
    chip: chipOf(index),
    name: `Name${index % 997}`,
    lastname: `Lastname${index % 4999}`,
    gender: index % 3 === 0 ? 'F' : 'M',
    age_group: `A${30 + (index % 8) * 5}`,
    city: `City ${index % 200}`,
    team: `Team ${index % 500}`,
    country: 'ES',
  }));

/**
 * The real application, signed in, with the event "Big Day": the race "Marathon" whose runners have all been read at
 * every checkpoint but the finish, the team cup "Clubs", and a started reader at the finish.
 */
export async function startLargeEvent(runners: number, readingsOfEach: number) {
  const application = await startApplication();
  const client = await signUp(application);
  const gun = now() - (readingsOfEach + 1) * LEG_MS;
  const event = { name: 'Big Day', start_date: formatWallClock(gun).slice(0, 10) };
  const event_token: string = await client.call('NewEvent', { event });
  const call: typeof client.call = (name, variables) => client.call(name, { event_token, ...variables });

  const names = [
    'Start',
    ...Array.from({ length: readingsOfEach - 1 }, (_, leg) => `Split ${leg + 1}`),
    'Finish',
  ];
  for (const name of names) await call('NewCheckpoint', { checkpoint: { name } });
  const points = (await call('GetCheckpointsList')).map(({ checkpoint_token }) => checkpoint_token!);
  const finish = points.at(-1)!;
  const checkpoints = points.map((checkpoint_token, index) => ({
    checkpoint_token,
    checkpoint_type: index === 0 ? 'START' : checkpoint_token === finish ? 'FINISH' : 'INTERMEDIATE',
    lap_id: checkpoint_token === finish ? 9999 : index,
  }));
  await call('NewRace', { race: { name: 'Marathon', timing_format: 'CLASSICAL', checkpoints } });
  const race_token = (await call('GetRacesList'))[0]!.race_token!;
  await call('SaveRace', {
    race_token,
    race: { process_passings: true, start_timestamp: formatWallClock(gun) },
  });
  const from = { race_token, checkpoint_from: points[0], lap_from: 0 };
  await call('NewSegment', {
    segment: { ...from, name: 'Chip time', checkpoint_to: finish, lap_to: 9999, race_order_segment: true },
  });
  await call('NewSegment', { segment: { ...from, name: 'First leg', checkpoint_to: points[1], lap_to: 1 } });
  await call('NewParticipantsFromList', { race_token, participants: participantsOf(runners), clean: false });
  await call('SaveTeamCup', {
    team_cup: {
      ...createDefaultTeamCup(),
      name: 'Clubs',
      rosterRules: { minimumMembers: 2, maximumMembers: 100 },
      raceRules: [{ raceToken: race_token }],
    },
  });

  const reader = new PracticeReader();
  const line = await serveReader(reader);
  for (const [index, point] of points.entries()) {
    const port = point === finish ? line.port : index + 1;
    const device = {
      device_name: names[index],
      ip_address: '127.0.0.1',
      port,
      checkpoints: [point],
      process_passings: true,
    };
    await call('AddLocalDevice', { device });
  }
  const devices = await call('GetEventDevicesList');
  const deviceAt = (point: string) =>
    devices.find(({ checkpoints }) => checkpoints?.includes(point))!.device_token;

  const stored = points.slice(0, -1).flatMap((point, leg) =>
    Array.from({ length: runners }, (_, runner) => ({
      chip: chipOf(runner),
      timestamp: formatWallClock(gun + 1000 + leg * LEG_MS + runner * (10 + leg)),
      device_token: deviceAt(point),
    })),
  );
  for (let first = 0; first < stored.length; first += LONGEST_LIST) {
    await call('AddPassingsFromListV2', { passings: stored.slice(first, first + LONGEST_LIST) });
  }
  for (const command of ['CONNECT', 'START']) {
    await call('HandleLocalDevice', { device: { device_token: deviceAt(finish) }, command });
    await pause(1000);
  }

  /** When each finisher was read, by his bib, in the order of arrival. */
  const finishes = new Map<string, number>();

  /** Lets runners finish, not in the order of their start, so that most move others in the ranking. */
  async function sendFinishes(perSecond: number, seconds: number): Promise<void> {
    const [first, begin] = [finishes.size, performance.now()];
    const end = first + perSecond * seconds;
    if (end > runners) throw new Error('Everybody has finished.');
    for (; finishes.size < end; await pause(2)) {
      const due = Math.min(end, first + ((performance.now() - begin) / 1000) * perSecond);
      while (finishes.size < due) {
        const runner = (finishes.size * 7919) % runners;
        finishes.set(String(runner + 1), performance.now());
        reader.read(chipOf(runner), formatWallClock(now()));
      }
    }
  }

  async function open(): Promise<void> {
    await application.page.reload();
    await application.page.getByText('Big Day').click();
    await application.page.getByRole('heading', { name: 'Big Day' }).waitFor();
  }

  async function stop(): Promise<void> {
    client.closeAll();
    await application.stop();
    await line.close();
  }

  return {
    page: application.page,
    client,
    call,
    event_token,
    race_token,
    gun,
    finish,
    finishes,
    sendFinishes,
    open,
    stop,
  };
}
