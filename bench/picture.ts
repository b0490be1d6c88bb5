/** Takes the README's picture: the dashboard of a simulated race when the first have finished. */
import { openDashboard } from './dashboard-page/openDashboard';
import { EVENT, RACE } from './dashboard-page/raceDay';

const FILE = 'docs/dashboard.png';
const RUNNERS = 1200;
const MINUTES = 35;
const SPEED = 200;

const pause = (seconds: number) => new Promise((resolve) => setTimeout(resolve, seconds * 1000));

const { page, backend, close } = await openDashboard({ participants: RUNNERS, startedMinutesAgo: MINUTES });
// The picture needs no internet, but it shows a place that has it.
await page.route(/^https:/, (route) => route.fulfill({ status: 204 }));
await page.evaluate(() => {
  Object.defineProperty(navigator, 'onLine', { value: true });
  window.dispatchEvent(new Event('online'));
});
await page.getByRole('timer').waitFor();

const run = backend.call('SimulateRace', {
  input: {
    event_token: EVENT,
    race_tokens: [RACE.race_token],
    participant_limit: RUNNERS,
    speed_multiplier: SPEED,
  },
});
await pause((MINUTES * 60) / SPEED);
await backend.call('CancelRaceSimulation', { event_token: EVENT });
await run;
await pause(20);
await page.screenshot({ path: FILE });
console.log(`Wrote ${FILE}`);
await close();
