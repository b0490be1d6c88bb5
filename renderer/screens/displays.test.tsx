/*
 * Checks the event displays and the models behind them: how many rows fit, when a screen moves on,
 * and how ties, laps and missing values are shown. The components receive their settings and data
 * as props, so a test delivers a new snapshot by rendering again. The clock is fake and stands
 * still except in `advance`, and timestamps made with `Date.now()` follow it too.
 */
import { act, screen } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { EventScreen } from '../domain/generated/records';
import type { ProgressRow } from '../domain/results/classicalProgress';
import type { PodiumsView } from '../domain/results/screenViews';
import { renderInPage } from '../testing/renderInPage';
import { ScreenCheckpointInfo } from './checkpoint-info/ScreenCheckpointInfo';
import { arrivalsPages } from './last-arrivals/lastArrivalsModel';
import { ScreenLastArrivalsTwoColumn } from './last-arrivals/ScreenLastArrivalsTwoColumn';
import { podiumGroups, turnPage } from './podiums/podiumsModel';
import { ScreenPodiumsLowRes } from './podiums/ScreenPodiumsLowRes';
import { ScreenPodiumsRotator } from './podiums/ScreenPodiumsRotator';
import { racesToShow, raceStayMillis, rankingRows, tallyStatuses } from './race-progress/raceProgressModel';
import { ScreenEventShowcase } from './showcase/ScreenEventShowcase';
import { arrangeShowcase } from './showcase/showcaseModel';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Moves one second at a time, so React can render and its effects can set new timers in between. A
 * single long jump would run the timers against an outdated render.
 */
const advance = (seconds: number) => {
  for (let second = 0; second < seconds; second += 1) act(() => void vi.advanceTimersByTime(1000));
};
const title = () => screen.getByRole('heading', { level: 1 }).textContent;

describe('last arrivals', () => {
  // There are 17 arrivals, one more than the largest expected page, so a page of 16 is the result
  // of a limit and not of a lack of data.
  const arrivals = Array.from({ length: 17 }, (_, index) => ({
    id: `a${index}`,
    participantToken: `p${index}`,
  }));

  // The setting is not always the result: 10 rows with a pinned winner give 8 arrivals, 20 rows
  // end at 16, and 9 rows in low resolution become 8.
  test.each<[EventScreen, boolean, number]>([
    [{ pin_winner: true, visible_rows: 10 }, false, 8],
    [{ visible_rows: 10 }, false, 10],
    [{ visible_rows: 20 }, false, 16],
    [{ visible_rows: null }, false, 8],
    [{ pin_winner: true }, true, 12],
    [{ visible_rows: 9 }, true, 8],
  ])(
    'shows as many arrivals as the settings of the screen allow: %j (low resolution: %s)',
    (config, isLowRes, count) => {
      const [page] = arrivalsPages(
        config,
        { races: [{ race_token: 'R', arrivals, winner: arrivals[2] }] },
        isLowRes,
      );
      expect(page!.rows).toHaveLength(count);
      // The winner is third in the list and would fit on every page tested here. Its absence
      // therefore shows that it was taken out, not cut off.
      expect(page!.rows.includes(arrivals[2]!)).toBe(!config.pin_winner);
    },
  );

  test('switches to a race when one of its participants arrives', () => {
    const screenWith = (arrivals: { id: string; timestamp: number }[]) => {
      const races = [
        { race_token: 'A', label: '10K', arrivals },
        { race_token: 'B', has_order_segment: false },
      ];
      return <ScreenLastArrivalsTwoColumn screenConfig={{}} snapshotView={{ races }} />;
    };
    const { rerender } = renderInPage(screenWith([]));
    // The first race stays for 30 seconds: it is still there after 29, and one more second brings
    // the next race.
    advance(29);
    expect(title()).toBe('10K');
    advance(1);
    expect(title()).toBe('B');
    screen.getByText(/Missing race order segment/);

    // The arrival belongs to race A while B is on screen. Two seconds are far less than a regular
    // turn, so only the arrival can explain the switch.
    rerender(screenWith([{ id: 'new', timestamp: Date.now() }]));
    advance(2);
    expect(title()).toBe('10K');
  });
});

describe('podiums', () => {
  const podium_types = ['R1', 'R2'].map((race_token) => ({ race_token, podium_type: 'Overall' }));
  // A function, so that each call creates new objects, as a new snapshot does. The type `overall`
  // has to match `Overall` from the settings, and the group without rankings must not appear.
  const newView = (): PodiumsView => ({
    selections: ['R1', 'R2'].map((race_token) => ({
      race_token,
      podium_type: 'overall',
      groups: [
        { label: `Best of ${race_token}`, code: 'All', rankings: [0, 2, 2, 4].map((place) => ({ place })) },
        { label: 'Nobody', rankings: [] },
      ],
    })),
  });

  test('includes all participants who are tied for the last podium place', () => {
    // The places are 0, 2, 2 and 4, and the limit is 2. The first row is expected as place 1, both
    // rows at place 2 stay although that makes three rows, and the row at place 4 is dropped.
    const groups = podiumGroups({ podium_types }, newView(), 2);
    expect(groups.map(({ id, rankings }) => [id, ...rankings.map(({ place }) => place)])).toEqual([
      ['R1:overall-All', 1, 2, 2],
      ['R2:overall-All', 1, 2, 2],
    ]);
  });

  // Each race has two pages. Going forward from page 1 opens the next race, and going back from
  // page 0 of the first race opens the first page of the last race. If there is only one race,
  // going back wraps to its other page.
  test.each([
    [0, 1, 3, { race: 0, page: 1 }],
    [1, 1, 3, { race: 1, page: 0 }],
    [0, -1, 3, { race: 2, page: 0 }],
    [0, -1, 1, { race: 0, page: 1 }],
  ] as const)(
    'shows all pages of a race before it moves to another race: from page %i by %i, races: %i',
    (page, step, raceCount, next) => {
      expect(turnPage({ race: 0, page }, step, 2, raceCount)).toEqual(next);
    },
  );

  test('rotates through the races in the configured order', () => {
    // R9 has no podium type and must be skipped without leaving a gap in the rotation.
    const screenConfig = { podium_types, race_tokens: ['R2', 'R9', 'R1'] };
    renderInPage(<ScreenPodiumsRotator screenConfig={screenConfig} snapshotView={newView()} />);
    // Each step advances the clock and then reads the title, at 11, 12 and 24 seconds after the
    // start. The changes therefore fall on multiples of 12 seconds.
    const titles = [11, 1, 12].map((seconds) => (advance(seconds), title()));
    expect(titles).toEqual(['R2', 'R1', 'R2']);
  });

  test('keeps rotating in low resolution, even if new data arrives every few seconds', () => {
    const screenConfig = { podium_types, low_res: true };
    const { rerender } = renderInPage(
      <ScreenPodiumsLowRes screenConfig={screenConfig} snapshotView={newView()} />,
    );
    for (let views = 0; views < 4; views += 1) {
      advance(5);
      rerender(<ScreenPodiumsLowRes screenConfig={screenConfig} snapshotView={newView()} />);
    }
    // The four updates took 20 seconds, so the titles are read at 23, 24 and 36 seconds. The
    // change at 24 fits steps of 8 seconds counted from the start. A timer restarted by the last
    // update at second 20 would not have changed yet.
    const titles = [3, 1, 12].map((seconds) => (advance(seconds), title()));
    expect(titles).toEqual(['Best of R1 (All)', 'Best of R2 (All)', 'Best of R1 (All)']);
  });
});

test.each([
  ['podiums', ScreenPodiumsRotator, '30 laps 23:53:20'],
  ['podiums in low resolution', ScreenPodiumsLowRes, '30 L 23:53:20'],
  ['last arrivals', ScreenLastArrivalsTwoColumn, '30 laps 23:53:20'],
  ['showcase', ScreenEventShowcase, '30 laps 23:53:20'],
])('shows the number of laps before the time in a laps race: %s', (_, Screen, expected) => {
  const row = { id: '1', name: 'Ana', laps: '30 laps', time: '23:53:20', timestamp: 1 };
  // Contains the same row in the structure of each display, so one object serves all four cases.
  const snapshotView = {
    selections: [{ key: 'R:overall', race_token: 'R', groups: [{ label: 'Overall', rankings: [row] }] }],
    races: [{ race_token: 'R', arrivals: [row] }],
    arrivals: [{ ...row, raceToken: 'R' }],
  };
  const screenConfig = { podium_types: [{ race_token: 'R', podium_type: 'overall' }] };
  renderInPage(<Screen screenConfig={screenConfig} snapshotView={snapshotView} />);
  expect(screen.getByRole('main').textContent).toContain(expected);
});

test('a checkpoint screen first shows the checkpoint where participants are arriving', () => {
  const rows = [
    { id: '1', name: 'Ana', status: 'FINISH', lapId: 1, timestamp: Date.now() - 20_000 },
    { id: '2', name: 'Bo', status: 'FINISH', lapId: 9999, timestamp: Date.now() - 10_000 },
  ];
  // The idle checkpoint comes first in the list but has no rows, so showing `busy` proves that the
  // order of the settings does not decide.
  const selections = [
    { race_token: 'idle', checkpoint_token: 'F' },
    { race_token: 'busy', checkpoint_token: 'F', rows },
  ];
  renderInPage(<ScreenCheckpointInfo screenConfig={{}} snapshotView={{ selections }} />);
  expect(title()).toBe('busy');
  const lines = screen.getAllByRole('listitem').map((line) => line.textContent);
  // Bo arrived ten seconds after Ana and is listed first. Both have the status FINISH, but only
  // the row with lap 9999 is labelled as a finish. Lines that start with `Bib` are left out of the
  // comparison.
  expect(lines.filter((line) => !line.startsWith('Bib'))).toEqual(['FinishBo', 'Ana']);
});

test('the showcase shows every race that has finishers if no races are configured', () => {
  // The race token may be spelled in two ways, and both must be read. The arrival without a token
  // belongs to no race and is left out.
  const arrivals = [{ race_token: 'B', timestamp: 1 }, { raceToken: 'A', timestamp: 2 }, { timestamp: 3 }];
  const shown = (race_tokens: string[]) => {
    const showcase = arrangeShowcase({ race_tokens }, { arrivals });
    return [showcase.races.map(({ token }) => token), showcase.arrivals.map(({ id }) => id)];
  };
  // The value `all` counts as no selection. Races keep the order in which they first appear, while
  // arrivals are sorted with the latest first. The number in an id is the position in the input,
  // so A, second in the input, becomes `A-1`.
  expect(shown(['all'])).toEqual([
    ['B', 'A'],
    ['A-1', 'B-0'],
  ]);
  expect(shown(['B'])).toEqual([['B'], ['B-0']]);
});

describe('race progress', () => {
  test('calculates percentages without the participants who did not start', () => {
    const { eligible, FINISH } = tallyStatuses({ FINISH: 12, IN_RACE: 26, DNS: 2 });
    // 12 and 26 make 38 eligible participants, and 12 of 38 is 31.6 percent, rounded to 32. With
    // the two who did not start, it would be 30.
    expect([eligible, Math.round(FINISH.percent)]).toEqual([38, 32]);
    // Without any counts the percentage must be 0, not the NaN of a division by zero.
    expect(tallyStatuses(null).FINISH.percent).toBe(0);
  });

  test('shows the latest checkpoint of each participant', () => {
    // The finish has no time yet, so the bridge is the latest checkpoint reached.
    const checkpoints = [
      { checkpoint_name: 'Bridge', checkpoint_time_millis: 600_000 },
      { checkpoint_name: 'Finish', checkpoint_time_millis: null },
    ];
    const row = (bib: string, position: number, participant_status = 'IN_RACE') =>
      ({
        bib,
        position,
        participant_status,
        checkpoints,
        current_race_time_millis: null,
        gap_millis: 65_000,
      }) as ProgressRow;
    // The disqualified row disappears although it has position 1, and the row with position 0
    // moves behind the placed one. A missing race time becomes dashes, and a gap of 65,000 ms
    // becomes one minute and five seconds.
    expect(rankingRows([row('none', 0), row('out', 1, 'DSQ'), row('second', 2)], 'SECONDS')).toMatchObject([
      { bib: 'second', time: '--:--', gap: '+1:05', lastCheckpointLabel: 'Bridge' },
      { bib: 'none' },
    ]);
    expect([0, 90, 360].map(raceStayMillis)).toEqual([14_000, 15_200, 23_200]);
  });
});

// An empty list of available races means that it is still loading, so the configured races are
// kept. Once A and C are known, B is dropped because it no longer exists, and C stays out because
// it was not configured.
test.each([
  ['all races if none are configured', [], ['A', 'B'], ['A', 'B']],
  ['the configured races while the list of races is loading', ['B'], [], ['B']],
  ['no race that was deleted', ['A', 'B'], ['A', 'C'], ['A']],
])('race progress chooses the races to show: %s', (_case, configured, availableRaces, shown) => {
  expect(racesToShow(configured, availableRaces)).toEqual(shown);
});
