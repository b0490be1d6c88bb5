/*
 * Prepares a running race for a benchmark and returns a handle on it. It starts an application,
 * signs up a client, and creates the event, its checkpoints, the race and the participants through
 * that client. The order matters, because later calls use the tokens that earlier ones return. The
 * caller finishes with `stop`, which closes the client before the application.
 */
import { startApplication } from '../../e2e/support/application';
import { signUp } from '../../e2e/support/signUp';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { generateDefaultSegments } from '../../renderer/domain/results/defaultSegments';

/**
 * Falls to 0 when the current time gives no number.
 */
export const now = () => wallClockMillis(new Date()) ?? 0;

interface RunningRace {
  event: string;
  race: string;
  /** From the start to the finish. */
  checkpoints: string[];
  meters?: number;
  gun: number;
  participants: object[];
}

/** The started race has the segments that the race dialog proposes. */
export async function startRunningRace({
  event,
  race,
  checkpoints: names,
  meters,
  gun,
  participants,
}: RunningRace) {
  const application = await startApplication();
  const { page } = application;
  const client = await signUp(application);
  const start_timestamp = formatWallClock(gun);
  const event_token: string = await client.call('NewEvent', {
    event: { name: event, start_date: start_timestamp.slice(0, 10) },
  });
  // Adds the event token to the variables. They are spread last, so an `event_token` among them
  // would win.
  const call: typeof client.call = (name, variables) => client.call(name, { event_token, ...variables });

  // One call at a time, because `names[index]` must belong to `points[index]` below.
  for (const name of names) await call('NewCheckpoint', { checkpoint: { name } });
  const points = (await call('GetCheckpointsList')).map(({ checkpoint_token }) => checkpoint_token!);
  const finish = points.at(-1)!;
  // Three names give START, INTERMEDIATE and FINISH with the laps 0, 1 and 9999.
  const checkpoints = points.map((checkpoint_token, index) => ({
    checkpoint_token,
    checkpoint_type: index === 0 ? 'START' : checkpoint_token === finish ? 'FINISH' : 'INTERMEDIATE',
    lap_id: checkpoint_token === finish ? 9999 : index,
  }));
  const eventCheckpoints = points.map((checkpoint_token, index) => ({
    checkpoint_token,
    name: names[index],
  }));
  const segments = generateDefaultSegments({ race: { checkpoints }, eventCheckpoints });
  const length = { discipline: 'RUNNING', distance: meters, units: 'METERS' };
  // The distance goes only to the segment that decides the race order, and only if `meters` is
  // given.
  await call('NewRaceWithSegments', {
    race: { name: race, type: 'RUN', timing_format: 'CLASSICAL', checkpoints },
    segments: segments.map((segment) =>
      segment.race_order_segment && meters ? { ...segment, ...length } : segment,
    ),
  });
  // The event is new, so its first race is the one just created.
  const race_token = (await call('GetRacesList'))[0]!.race_token!;
  await call('SaveRace', { race_token, race: { process_passings: true, start_timestamp } });
  await call('NewParticipantsFromList', { race_token, participants, clean: false });

  async function open(): Promise<void> {
    await page.reload();
    await page.getByText(event).click();
    await page.getByRole('heading', { name: event }).first().waitFor();
  }

  async function stop(): Promise<void> {
    client.closeAll();
    await application.stop();
  }

  return { page, client, call, event_token, race_token, points, open, stop };
}
