/** Measures the dashboard of a classical race with 5,000 participants in a real browser. */
import { formatWallClock } from '../renderer/domain/formats/wallClock';
import { measureDashboard } from './dashboard-page/measureDashboard';
import { openDashboard } from './dashboard-page/openDashboard';
import { chipOf, EVENT, POINTS } from './dashboard-page/raceDay';
import { now } from './tools/runningRace';

const PARTICIPANTS = 5000;

const dashboard = await openDashboard({ participants: PARTICIPANTS, startedMinutesAgo: 90 });

/** All participants have started, and half of them have passed the next two checkpoints. */
async function importFirstHour(): Promise<void> {
  const passings = [0, 1, 2].flatMap((point) =>
    Array.from({ length: point === 0 ? PARTICIPANTS : PARTICIPANTS / 2 }, (_, index) => ({
      chip: chipOf(index),
      timestamp: formatWallClock(now() - (90 - point * 30) * 60_000 + index * 200),
      device_token: `reader ${POINTS[point]}`,
    })),
  );
  await dashboard.backend.call('AddPassingsFromListV2', { event_token: EVENT, passings });
}

await importFirstHour();
await measureDashboard(dashboard, (index) => ({
  checkpoint_token: POINTS[3 + (index % 2)],
  chip: chipOf((index * 7919) % PARTICIPANTS),
}));
