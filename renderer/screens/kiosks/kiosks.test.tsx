import { act, fireEvent, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, describe, expect, test, vi } from 'vitest';
import type { BibRegistration } from '../../domain/results/screensSnapshot';
import { packRecords } from '../../domain/results/packedRecords';
import type { RaceCheckEntry } from '../../domain/results/screenViews';
import { renderInPage } from '../../testing/renderInPage';
import { ScreenBibCheck } from './bib-check/ScreenBibCheck';
import { findEntries, formatLongDate, rankTilesOf } from './race-check/raceCheckModel';
import { ScreenRaceCheck } from './race-check/ScreenRaceCheck';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

function search(text: string): void {
  const field = screen.getByLabelText<HTMLInputElement>('Bib number');
  fireEvent.change(field, { target: { value: text } });
  fireEvent.submit(field.form!);
}

describe('bib check', () => {
  type Lookup = (bib: string) => Promise<BibRegistration | undefined>;
  const kiosk = (lookup: Lookup, kiosk_fields: string[] = []) => (
    <ScreenBibCheck eventToken="E" screenConfig={{ kiosk_fields }} lookupRegistration={lookup} />
  );
  const participant = {
    bib: '007',
    name: ' Ana ',
    race_token: 'R',
    country: 'es',
    status: 'NOT_STARTED',
  } as const;
  const values = async () => (await screen.findAllByRole('definition')).map((value) => value.textContent);

  test.each([
    [['email'], ['007', 'Ana', '---', '10K', '---', '---']],
    [
      ['status', 'email', 'country'],
      ['Not Started', 'ES'],
    ],
  ])(
    'shows the configured fields, or the default fields if none of them is available: %j',
    async (fields, shown) => {
      const lookup = vi
        .fn<Lookup>()
        .mockResolvedValue({ participant, races: [{ race_token: 'R', name: '10K' }] });
      renderInPage(kiosk(lookup, fields));
      search('0-0 7');
      expect(await values()).toEqual(shown);
      expect(lookup.mock.calls).toEqual([['007']]);

      press('Show keyboard');
      press('CLR');
      expect(await values()).toEqual(shown);
      press('Clear');
      screen.getByText('Ready to search');
    },
  );

  test('lets participants choose if several bibs match', async () => {
    const alike = [
      { bib: '121', name: 'Ana' },
      { bib: 'A121', name: 'Bo' },
    ];
    const lookup = vi.fn<Lookup>().mockResolvedValue({ participant: alike[0], alike });
    renderInPage(kiosk(lookup, ['name']));
    search('a-121');
    expect(await values()).toEqual(['Ana']);
    expect(lookup.mock.calls).toEqual([['a121']]);
    press('#A121 · Bo');
    expect(await values()).toEqual(['Bo']);
  });

  test.each<[string, Lookup]>([
    ['No registration found for bib #9.', () => Promise.resolve({ participant: null })],
    ['Unable to load registration information. Try again.', () => Promise.resolve(undefined)],
    ['Unable to load registration information. Try again.', () => Promise.reject(new Error('away'))],
  ])('explains why it shows no registration: "%s"', async (message, lookup) => {
    renderInPage(kiosk(lookup));
    search('9');
    await screen.findByText(message);
  });

  test('ignores a search result if the kiosk is reconfigured during the search', async () => {
    let answer = (_found: BibRegistration) => {};
    const lookup = vi.fn<Lookup>(() => new Promise((resolve) => (answer = resolve)));
    const { rerender } = renderInPage(kiosk(lookup));
    search('7');
    search('8');
    expect(lookup).toHaveBeenCalledTimes(1);
    rerender(kiosk(vi.fn()));
    await act(() => Promise.resolve(answer({ participant })));
    screen.getByText('Ready to search');
  });
});

describe('race check', () => {
  const entries: RaceCheckEntry[] = [
    { id: 'no time', bib: '12', race_label: 'A', participant_status: 'DNF' },
    { id: 'letter', bib: '12A', race_label: 'B', official_time_millis: 60_000 },
    { id: 'slow', bib: '012', race_label: 'C', race_time_millis: 180_000 },
    { id: 'fast', bib: '12', race_label: 'D', name: 'Ana', official_time_millis: 120_000 },
    { id: 'zero', bib: '0' },
    { id: 'no digit', bib: 'X' },
  ];

  test.each([
    ['0012', ['fast', 'slow', 'no time', 'letter']],
    ['012', ['slow', 'fast', 'no time', 'letter']],
    ['000', ['zero']],
    ['12-a', ['letter']],
    ['x', ['no digit']],
  ])('lists the closest match to the typed bib first: %s', (typed, ids) => {
    expect(findEntries({ entries }, typed).map(({ id }) => id)).toEqual(ids);
    const fields = ['id', 'bib', 'race_label', 'official_time_millis', 'race_time_millis'] as const;
    const packed = packRecords(
      entries,
      Object.fromEntries(fields.map((field) => [field, (entry: RaceCheckEntry) => entry[field]])),
    );
    expect(findEntries({ packed_entries: [packed] }, typed).map(({ id }) => id)).toEqual(ids);
  });

  test('offers both results if two bibs have the same digits', async () => {
    const laps = [{ lap_no: 1, segment_time_millis: 60_000 }];
    const field = [
      { bib: '19', race_label: 'Marathon', segments: laps },
      { bib: 'W19', race_label: 'Marathon' },
    ];
    renderInPage(<ScreenRaceCheck screenConfig={{}} snapshotView={{ entries: field }} />);
    search('19');
    screen.getByRole('button', { name: /#19 · Marathon/ });
    screen.getByRole('button', { name: /#W19 · Marathon/ });
    screen.getByText('Lap 1');
    press('ES');
    await screen.findByText('Vuelta 1');
    press('EN');
  });

  test('begins a new bib after each search, with the keyboard and with the keypad', async () => {
    const user = userEvent.setup();
    renderInPage(<ScreenRaceCheck screenConfig={{}} snapshotView={{ entries }} />);
    await user.keyboard('47{Enter}23{Enter}');
    screen.getByText('No race result found for bib #23.');
    await user.click(screen.getByLabelText('Bib number'));
    await user.keyboard('58{Enter}');
    screen.getByText('No race result found for bib #58.');
    press('Show keyboard');
    for (const key of ['6', '9', 'DEL', '1', 'Search...']) press(key);
    screen.getByText('No race result found for bib #61.');
    press('Clear');
    await user.keyboard('89{Enter}');
    screen.getByText('No race result found for bib #89.');
  });

  test('shows the date of the race instead of the start date of the event', () => {
    const entry = { bib: '7', race_date: '2025-05-02' };
    renderInPage(
      <ScreenRaceCheck
        screenConfig={{}}
        snapshotView={{ entries: [entry] }}
        snapshotEvent={{ start_date: '2025-05-01' }}
      />,
    );
    search('7');
    screen.getByText('2 May 2025');
    fireEvent.change(screen.getByLabelText('Bib number'), { target: { value: '' } });
    fireEvent.keyDown(screen.getByLabelText('Bib number'), { key: 'Enter' });
    screen.getByText('Enter a bib number.');
    screen.getByText('Ready to search');
  });

  test('highlights podium places in every ranking except the overall ranking', () => {
    const group_ranks = [
      { group_id: 'Out', rank: 0 },
      { group_id: 'Elite', rank: 3 },
    ];
    const tiles = rankTilesOf({
      rankings: { global_rank: 1, gender_rank: 2, age_group_rank: 4, team_rank: 1, group_ranks },
    });
    expect(tiles.map(({ label, isHighlighted }) => `${label} ${isHighlighted}`)).toEqual([
      'kiosk.overall false',
      'kiosk.gender true',
      'kiosk.ageGroup false',
      'Elite true',
    ]);
  });

  test('shows a date without a time as the same day in every time zone', () => {
    vi.stubEnv('TZ', 'America/Sao_Paulo');
    expect(formatLongDate('2025-05-01')).toBe('1 May 2025');
  });

  test('keeps the result on screen when the data changes', () => {
    vi.useFakeTimers();
    const kiosk = (held: RaceCheckEntry[]) => (
      <ScreenRaceCheck screenConfig={{}} snapshotView={{ entries: held }} />
    );
    const { rerender } = renderInPage(kiosk(entries));
    search('12');
    rerender(kiosk([]));
    press('Presentation mode');
    expect(screen.getByRole('dialog').textContent).toMatch(/15s.*2:00.*Ana/);
    act(() => void vi.advanceTimersByTime(14_000));
    screen.getByText('1s');
    act(() => void vi.advanceTimersByTime(1000));
    expect(screen.queryByRole('dialog')).toBeNull();
    screen.getByRole('heading', { name: 'Ana' });

    search('12');
    screen.getByText('Waiting for the latest live results snapshot.');
  });
});
