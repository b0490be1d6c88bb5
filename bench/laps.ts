/** Measures the dashboard of a laps race in a real browser, with 2,000 riders in the last of 20 laps. */
import { formatWallClock } from '../renderer/domain/formats/wallClock';
import { measureDashboard } from './dashboard-page/measureDashboard';
import { openDashboard } from './dashboard-page/openDashboard';
import { chipOf, EVENT, POINTS } from './dashboard-page/raceDay';
import { now } from './tools/runningRace';

const RIDERS = 2000;
const LAPS = 20;
/**
 * The last of these three points closes the lap, the other two are sectors within it.
 */
const SECTORS = POINTS.slice(-3);
const SECTOR_MS = 120_000;
const STARTED_MINUTES_AGO = 120;

const gun = now() - STARTED_MINUTES_AGO * 60_000;
const dashboard = await openDashboard({
  participants: RIDERS,
  startedMinutesAgo: STARTED_MINUTES_AGO,
  race: {
    timing_format: 'TIME_TRIAL',
    start_mode: 'INDIVIDUAL',
    target_laps: LAPS,
    fixed_laps_checkered_on_winner: true,
    lap_length_meters: 4000,
    checkpoints: SECTORS.map((checkpoint_token, index) => ({
      checkpoint_token,
      checkpoint_type: index === 2 ? 'LAP_GATE' : 'SECTOR',
      lap_id: 1,
      sector_seq: index + 1,
      closes_lap: index === 2,
    })),
  },
});

/** The dashboard is measured during the last lap, in which the checkered flag is raised. */
async function importAllButLastLap(): Promise<void> {
  // This makes 19 laps of 3 sectors, 57 imports. Rider r needs r milliseconds more per sector, so
  // the field spreads out: rider 0 ends lap 19 after 114 minutes, rider 1999 after almost 116.
  // Both are before the present, 120 minutes after the start.
  for (let sector = 0; sector < (LAPS - 1) * SECTORS.length; sector += 1) {
    const passings = Array.from({ length: RIDERS }, (_, rider) => ({
      chip: chipOf(rider),
      timestamp: formatWallClock(gun + (sector + 1) * (SECTOR_MS + rider)),
      device_token: `reader ${SECTORS[sector % SECTORS.length]}`,
    }));
    await dashboard.backend.call('AddPassingsFromListV2', { event_token: EVENT, passings });
  }
}

await importAllButLastLap();
// Waits until the page shows 19 of 20 laps, so that the import is not still arriving during the
// measurement.
await dashboard.page
  .getByText(`${LAPS - 1} / ${LAPS}`)
  .first()
  .waitFor();
// The whole field passes one sector before the next begins. Index 4500 is rider 500 at the third
// point, where the lap closes.
await measureDashboard(dashboard, (index) => ({
  checkpoint_token: SECTORS[Math.floor(index / RIDERS) % SECTORS.length],
  chip: chipOf(index % RIDERS),
}));
