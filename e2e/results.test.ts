/*
 * Checks that the results of a race agree wherever they appear: on the podium, in the results
 * grid, in the CSV, in the PDF and in the segment views. One test covers a classical race with a
 * tie, penalties and a disqualification, the other a time trial over two laps. Finishes and
 * penalties enter through the backend, and the page has to follow. Grid rows are reduced to short
 * strings such as "1 2 40:20", so a whole table can be compared in one assertion.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { createReportsFolder, downloadCsv, itWithReports } from './support/exportedFiles';
import { button, prepareEvent, signInAsNewOperator, type BackendCall } from './support/operator';
import { openPreparedRace, startWithFinish } from './support/preparedRace';

let application: RunningApplication;
let page: Page;
let reports: ReturnType<typeof createReportsFolder>;

beforeEach(async () => {
  // The folder has to exist before the application starts, because its environment is passed at
  // launch.
  reports = createReportsFolder();
  application = await startApplication({ env: reports.env });
  page = application.page;
});
afterEach(async () => {
  // The application stops before the folder is removed, so nothing is still running that could
  // write into it.
  await application?.stop();
  reports.remove();
});

/** In display order. The grid reorders rows without moving their elements. */
function rowsOf(grid: string, fields: string[]): Promise<string[]> {
  const rows = page.getByRole('region', { name: grid, exact: true }).locator('.ag-row');
  // The callback runs inside the browser and cannot see the variables of this function, which is
  // why the fields are passed as an argument. A missing cell adds an empty text instead of
  // failing.
  return rows.evaluateAll(
    (elements, wanted) =>
      elements
        .toSorted((a, b) => Number(a.getAttribute('row-index')) - Number(b.getAttribute('row-index')))
        .map((row) =>
          wanted
            .map((field) => row.querySelector(`[col-id="${field}"]`)?.textContent)
            .join(' ')
            .trim(),
        ),
    fields,
  );
}

/**
 * Polls until the grid shows exactly these rows in this order, since a change made through the
 * backend reaches the page with some delay.
 */
const shows = (grid: string, fields: string[], rows: string[]) =>
  expect.poll(() => rowsOf(grid, fields)).toEqual(rows);

/**
 * The steps run one after another while the menu is open. They are passed as functions, so that
 * none of them starts before the menu has been opened.
 */
async function openFromMenu(menu: string, ...steps: (() => Promise<unknown>)[]): Promise<void> {
  await button(menu).click();
  for (const step of steps) await step();
  // The side menu closes when the pointer leaves it.
  await page.keyboard.press('Escape');
  await page.mouse.move(900, 60);
}

/**
 * Returns a function rather than clicking at once, so that it can serve as a step of openFromMenu.
 */
const menuRow = (name: string) => () => page.getByRole('listitem').getByTitle(name, { exact: true }).click();

/**
 * The first Export button on the page belongs to the podium and the last one to the grid. The
 * click is deferred, because the helpers that collect the file need to start listening before it
 * happens.
 */
const exportFrom = (place: 'podium' | 'grid', entry: string) => async () => {
  await (place === 'podium' ? button('Export').first() : button('Export').last()).click();
  await page.getByRole('menuitem', { name: entry }).click();
};

/** Uses the backend, as another computer would. */
async function givePenalty(
  call: BackendCall,
  event_token: string,
  bib: string,
  seconds: number,
): Promise<void> {
  const { participant_token } = await call('GetParticipantInfo', { event_token, bib });
  const participant = {
    participant_token,
    penalty_or_reward_time_seconds: seconds,
    penalty_or_reward_reason: 'Short cut',
  };
  // The answer is checked here, so a rejected penalty fails at this point and not later as a wrong
  // ranking.
  expect(await call('SaveParticipantInfo', { event_token, participant })).toBe('SUCCESS');
}

itWithReports(
  'shows the same results of a classical race on screen, in the CSV and in the podium PDF',
  async () => {
    const race = await openPreparedRace(application, 6);
    const { call, event_token, race_token } = race;
    const finish = await startWithFinish(race);
    // The position in the list gives the bib: bib 1 finishes at 10:40:00. Bibs 3 and 4 share
    // 10:41:00 and must therefore share rank 3.
    for (const [index, time] of ['10:40:00', '10:40:20', '10:41:00', '10:41:00'].entries())
      await finish(String(index + 1), time);
    await openFromMenu('Results', menuRow('10K'));
    const result = ['global_rank', 'bib', 'race_time_millis'];
    const place = ['rank', 'bib', 'race_time_millis'];
    await shows('Results', result, ['1 1 40:00', '2 2 40:20', '3 3 41:00', '3 4 41:00']);

    await givePenalty(call, event_token, '1', 30);
    // The penalty turns 40:00 into 40:30. Runner 1 thus falls behind runner 2 with 40:20, while
    // the tie at rank 3 stays as it was.
    await shows('Results', result, ['1 2 40:20', '2 1 40:30', '3 3 41:00', '3 4 41:00']);
    await shows('Podiums', place, ['1 2 40:20', '2 1 40:30', '3 3 41:00', '3 4 41:00']);

    await page.getByRole('region', { name: 'Results' }).getByText('Runner 3').click({ button: 'right' });
    await page.getByRole('menuitem', { name: /DSQ/ }).click();
    // With runner 3 disqualified, runner 4 holds rank 3 alone.
    await shows('Podiums', place, ['1 2 40:20', '2 1 40:30', '3 4 41:00']);
    const csv = await downloadCsv(page, exportFrom('grid', 'Download as CSV'));
    const sheet = await reports.pdfOf(exportFrom('podium', 'Overall podium only'));
    // Rows without a numeric rank are dropped: "DSQ" becomes NaN and an empty text becomes 0, and
    // both count as false.
    const winners = csv
      .filter((row) => Number(row.Global))
      .map((row) => [row.Global, row.Name!.trim(), row.BIB, row.Racetime].join());
    expect(winners).toEqual(['1,Runner 2,2,40:20', '2,Runner 1,1,40:30', '3,Runner 4,4,41:00']);
    // The texts of the PDF are joined with commas just like the CSV values, so a match proves that
    // rank, name, bib and time stand next to each other in the same order.
    for (const winner of winners) expect(sheet.texts.join()).toContain(winner);
    expect(sheet.texts).not.toContain('Runner 3');
    expect(csv.find((row) => row.BIB === '3')!.Global).toBe('DSQ');
    expect(sheet.fileName).toBe('10K_Podiums_OVERALL_Top3.pdf');

    await page.getByRole('combobox', { name: 'Top' }).click();
    await page.getByRole('option', { name: '2', exact: true }).click();
    await shows('Podiums', ['bib'], ['2', '1']);
    // The choice must also reach the backend, not just change the podium on screen.
    await expect
      .poll(async () => (await call('GetRaceInfo', { event_token, race_token })).podium_top_n)
      .toBe(2);
    await page.getByRole('button', { name: /^Female/ }).click();
    await shows('Results', ['bib'], ['1', '4']);

    // A segment shows times without the penalty, and the penalty next to the name.
    await openFromMenu('Segments', () => button('Segments: 10K').click(), menuRow('Gun time'));
    // Takes the second row of the segment. Without penalties runner 1 leads with 40:00, so runner
    // 2 with 40:20 comes second.
    const second = async () => (await rowsOf('Segment', ['full_name', 'segment_time_millis']))[1];
    await expect.poll(second).toMatch(/^Runner 2\s+40:20$/);
    await givePenalty(call, event_token, '2', 45);
    // The penalty of 45 seconds appears beside the name, but the time stays at 40:20 and so does
    // the position.
    await expect.poll(second).toMatch(/^Runner 2\s*\+45s 40:20$/);

    await openFromMenu('Segments', menuRow('10K'));
    await page.getByRole('img', { name: 'Bar Chart View' }).getByText('4-Runner 4').waitFor();
    await button('Grid View').click();
    await expect
      .poll(async () => (await rowsOf('Grid View', ['full_name', 'segment_Gun time'])).join())
      .toMatch(/Runner 1\s*\+30s 40:00/);
  },
  120_000,
);

itWithReports(
  'shows the same results of a laps race on screen and in exports, and its laps in a chart',
  async () => {
    const call = await signInAsNewOperator(application);
    const event_token = await prepareEvent(call, { name: 'City Ride', start_date: '2026-05-01' });
    await call('NewCheckpoint', { event_token, checkpoint: { name: 'Line', bounce_time: 0 } });
    const { checkpoint_token } = (await call('GetCheckpointsList', { event_token }))[0]!;
    // A single checkpoint closes the lap, so two passings there complete the two laps of the race.
    const checkpoints = [
      { checkpoint_token, checkpoint_type: 'LAP_GATE', lap_id: 1, sector_seq: 1, closes_lap: true },
    ];
    await call('NewRace', {
      event_token,
      race: { name: 'Criterium', timing_format: 'TIME_TRIAL', target_laps: 2, checkpoints },
    });
    const race_token = (await call('GetRacesList', { event_token }))[0]!.race_token!;
    const participants = ['Łucja', 'Bia'].map((name, index) => ({ name, bib: String(index + 1) }));
    await call('NewParticipantsFromList', { event_token, race_token, participants, clean: false });
    // Processing is switched on for the checkpoint and for the race before the first passing is
    // sent.
    await call('SaveCheckpoint', { event_token, checkpoint_token, checkpoint: { process_passings: true } });
    await call('SaveRace', {
      event_token,
      race_token,
      race: { process_passings: true, start_timestamp: '2026-05-01T10:00:00.000' },
    });
    // Minutes and seconds after 10:00, when the race starts. Bib 2 passes at 05:10 and 10:20,
    // which makes two laps of 5:10 each.
    for (const [bib, time] of [
      ['1', '05:00'],
      ['2', '05:10'],
      ['1', '10:00'],
      ['2', '10:20'],
    ]) {
      const passing = { bib, timestamp: `2026-05-01T10:${time}.000` };
      await call('AddManualPassingV2', { event_token, checkpoint_token, passing });
    }
    // The event was created through the backend, so the page is reloaded to list it.
    await page.reload();
    await page.getByText('City Ride').click();
    await openFromMenu('Results', menuRow('Criterium'));
    const figures = ['bib', 'race_time_millis', 'gap'];
    await shows('Podiums', figures, ["1 10:00 0''", "2 10:20 20.0''"]);

    await givePenalty(call, event_token, '1', 30);
    // With 30 seconds added, 10:00 becomes 10:30. Bib 2 now leads with 10:20, and the gap shrinks
    // from 20 to 10 seconds and changes sides.
    await shows('Podiums', figures, ["2 10:20 0''", "1 10:30 10.0''"]);
    await shows('Results', figures, ["2 10:20 0''", "1 10:30 10.0''"]);
    const csv = await downloadCsv(page, exportFrom('grid', 'Download as CSV'));
    const sheet = await reports.pdfOf(exportFrom('podium', 'Overall podium only'));
    // No filter is needed here, as both participants finish with a rank.
    const winners = csv.map((row) =>
      [row.Global, row.Name!.trim(), row.BIB, row.Laps, row.Racetime, row.Gap].join(),
    );
    expect(winners).toEqual(["1,Bia,2,2 / 2,10:20,0''", "2,Łucja,1,2 / 2,10:30,10.0''"]);
    for (const winner of winners) expect(sheet.texts.join()).toContain(winner);

    await openFromMenu('Segments', menuRow('Criterium'));
    // The bars of a lap share a fill colour, and the first bar in this colour belongs to the
    // leader. The tooltip text below confirms that it is the second lap.
    const secondLap = page
      .getByRole('img', { name: 'Bar Chart View' })
      .locator('path[fill="#82ca9d"]')
      .first();
    await secondLap.hover();
    await page.getByText('Lap 2: 5:10').waitFor();
    await button('Grid View').click();
    // The grid has to show its rows before the export starts. Doing both inside the callback keeps
    // that order, and the final pair of brackets runs the function that exportFrom returns.
    const report = await downloadCsv(page, async () => {
      await shows('Grid View', ['bib', 'lap_1'], ['2 5:10', '1 5:00']);
      await exportFrom('grid', 'Download as CSV')();
    });
    // Compares just the named columns, so further columns in the export do not matter.
    expect(report[0]).toMatchObject({ Laps: '2/2', 'Total time': '10:20', 'Lap 2': '5:10' });

    await button('Bar Chart View').click();
    // A double click on a bar opens the participant it belongs to, here the leader Bia.
    await secondLap.dblclick();
    await page.getByRole('heading', { name: /Bia/ }).waitFor();
  },
  120_000,
);
