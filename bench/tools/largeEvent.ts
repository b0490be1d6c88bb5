/*
 * Prepares a large event in the real application: a marathon under way, a team cup, a device for
 * each checkpoint and a practice reader at the finish. The devices are created before the earlier
 * readings are imported, because each reading names its device by token. The result extends the
 * running day with a function that sends live finishes and a `stop` that also closes the reader's
 * line. Both the sender and its callers use one map of finishes, which records when each bib was
 * sent.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { serveReader } from '../../backend/readers/practice/practiceLines';
import { PracticeReader } from '../../backend/readers/practice/practiceReader';
import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import { createDefaultTeamCup } from '../../renderer/domain/rules/teamCup';
import { chipOf } from '../dashboard-page/raceDay';
import { now, startRunningRace } from './runningRace';

const LEG_MS = 900_000;
const READINGS_PER_REQUEST = 100_000;

/**
 * `first` shifts the numbering so that two groups do not clash: a count of 200 from 20,000 gives
 * bibs 20,001 to 20,200.
 */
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
 * Starts the real application, signs in and creates the event "Big Day". The event has:
 * - the race "Marathon", whose runners have passed every checkpoint except the finish
 * - the team cup "Clubs"
 * - a started reader at the finish
 */
export async function startLargeEvent(runners: number, readingsOfEach: number) {
  const splits = Array.from({ length: readingsOfEach - 1 }, (_, leg) => `Split ${leg + 1}`);
  const names = ['Start', ...splits, 'Finish'];
  // With five readings each, the gun was 90 minutes ago and the last split begins 60 minutes after
  // it, so the stored readings lie in the past.
  const gun = now() - (readingsOfEach + 1) * LEG_MS;
  const day = await startRunningRace({
    event: 'Big Day',
    race: 'Marathon',
    checkpoints: names,
    gun,
    participants: participantsOf(runners),
  });
  const { call, race_token, points } = day;
  const finish = points.at(-1)!;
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
    // Only the finish device gets the port of a real reader. The others merely need to exist for
    // the import and are not connected here.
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
  for (let first = 0; first < stored.length; first += READINGS_PER_REQUEST) {
    await call('AddPassingsFromListV2', { passings: stored.slice(first, first + READINGS_PER_REQUEST) });
  }
  for (const command of ['CONNECT', 'START']) {
    await call('HandleLocalDevice', { device: { device_token: deviceAt(finish) }, command });
    await pause(1000);
  }

  /** By bib, in the order of arrival. */
  const finishes = new Map<string, number>();

  /** In mixed order, so that most finishes change the ranks of others. */
  async function sendFinishes(perSecond: number, seconds: number): Promise<void> {
    const [first, begin] = [finishes.size, performance.now()];
    const end = first + perSecond * seconds;
    if (end > runners) throw new Error('Not enough runners are left to finish.');
    for (; finishes.size < end; await pause(2)) {
      // The number due follows from the elapsed time, so a late pass catches up. At 50 per second,
      // 5 are due after 100 ms.
      const due = Math.min(end, first + ((performance.now() - begin) / 1000) * perSecond);
      while (finishes.size < due) {
        // Since 7919 is prime, each runner comes up once unless the number of runners is a
        // multiple of it. For 20,000 the order begins 0, 7919, 15838, 3757. A repeated runner
        // would not enlarge the map, and the loop would not end.
        const runner = (finishes.size * 7919) % runners;
        // Noted before the reader sends, so that the time is there when the result appears.
        finishes.set(String(runner + 1), performance.now());
        reader.read(chipOf(runner), formatWallClock(now()));
      }
    }
  }

  async function stop(): Promise<void> {
    await day.stop();
    await line.close();
  }

  return { ...day, gun, finish, finishes, sendFinishes, stop };
}
