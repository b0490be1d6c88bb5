/** Takes the README's pictures in the real application, during a simulated race with the first finishers. */
import { setTimeout as pause } from 'node:timers/promises';
import { settings } from '../settings/testPorts';
import { personOf, POINTS, RACE } from './dashboard-page/raceDay';
import { launchBrowser } from './tools/browserPage';
import { now, startRunningRace } from './tools/runningRace';

const RUNNERS = 1200;
/**
 * The gun went off 38 minutes ago. At 200 times the normal speed, the simulation covers this time
 * in 11.4 seconds.
 */
const RUN_MS = 38 * 60_000;
const SPEED = 200;

/**
 * Attributes repeat by index. Runner 6, for example, has bib 7, an age group ending in 50 and the
 * country PT.
 */
const { page, call, event_token, race_token, open, stop } = await startRunningRace({
  event: 'City Run',
  race: RACE.name,
  checkpoints: POINTS,
  meters: 8000,
  gun: now() - RUN_MS,
  participants: Array.from({ length: RUNNERS }, (_, index) => ({
    ...personOf(index),
    bib: String(index + 1),
    age_group: `${personOf(index).gender}${30 + (index % 4) * 10}`,
    country: ['ES', 'PT', 'DE', 'IT', 'BR'][index % 5],
  })),
});

async function simulate(): Promise<void> {
  const input = {
    event_token,
    race_tokens: [race_token],
    participant_limit: RUNNERS,
    speed_multiplier: SPEED,
  };
  // Not awaited here, because the simulation has to run while the pause below measures its length.
  // The promise is awaited after the cancellation, so no picture is taken before the simulation
  // has ended.
  const run = call('SimulateRace', { input });
  await pause(RUN_MS / SPEED);
  await call('CancelRaceSimulation');
  await run;
}

async function takeTab(area: string, file: string): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: area, exact: true }).click();
  await page.locator('aside').getByText(RACE.name).click();
  await page.keyboard.press('Escape');
  await page.mouse.click(900, 30);
  // A fixed wait, because nothing here tells when the page has finished loading and drawing.
  await pause(5000);
  await page.screenshot({ path: file });
}

/**
 * Registers a screen with an access code, then opens it in a separate browser as a display would
 * and unlocks it.
 */
async function takeLiveScreen(file: string): Promise<void> {
  const screen = {
    screen_token: 'arrivals',
    screen_type: 'last-arrivals',
    race_tokens: [race_token],
    access_code: '4321',
  };
  await call('NewEventScreen', { screen });
  const browser = await launchBrowser();
  const display = await browser.newPage({ viewport: { width: 1280, height: 720 } });
  await display.goto(`http://localhost:${settings.screensPort}/${event_token}/screen/${screen.screen_token}`);
  // The code can only be entered once the display shows its request to unlock.
  await display.getByText(/to unlock [A-Z]/).waitFor();
  await display.getByLabel('Access code').fill(screen.access_code);
  await display.keyboard.press('Enter');
  await pause(5000);
  await display.screenshot({ path: file });
  await browser.close();
}

try {
  // Saved before the page opens, so the guide is already dismissed when the pictures are taken.
  await call('SaveEventConfiguration', { event_info: { welcome_guide: { dismissed: true } } });
  await simulate();
  await open();
  await takeTab('Races', 'docs/dashboard.png');
  await takeTab('Results', 'docs/results.png');
  await takeLiveScreen('docs/live-screen.png');
} finally {
  await stop();
}
