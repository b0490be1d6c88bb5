/*
 * Checks the page as a visitor gets it. Each visit stores one event with one results list in a new
 * in-memory database, renders the page for a query and reads the places back from the table rows.
 */
import Database from 'better-sqlite3';
import { expect, it } from 'vitest';
import type { PublicTable } from '../../renderer/domain/contracts/publicLists';
import { PublicEvents } from './publicEvents';
import { publicPage } from './publicPage';

const runners = Array.from({ length: 450 }, (_, index) => `Runner ${index + 1}`);
/**
 * From the second row on, bibs run one behind places: bib 450 has place 451, while "Runner 450"
 * has place 450. A search for "450" therefore finds both, one by bib and one by name.
 */
const results: PublicTable = {
  title: 'Results',
  columns: ['Place', 'Bib', 'Name', 'Time'],
  rows: [...runners, 'Łukasz Pérez', '<b>Ana</b>', "O'Brien"].map((name, index) => [
    String(index + 1),
    index === 0 ? 'W450' : String(index),
    name,
    '1:00:00',
  ]),
};
const podiums: PublicTable = {
  title: 'Podiums',
  columns: ['Podium', 'Place', 'Bib', 'Name', 'Laps', 'Time', 'Penalty'],
  rows: [
    ['Overall', '1', 'W450', 'Runner 1', '3', '1:00:00', '+60 s'],
    ['Overall', '2', 'W451', 'Runner 2', '1', '1:00:01', ''],
  ],
};

function visit(query: string) {
  const events = new PublicEvents(new Database(':memory:'));
  const subjects = [{ token: 'R', name: '10K' }];
  const record = { name: 'Run', edition: null, location: null, start_date: '2026-12-26', subjects };
  const slug = events.store('C', 'E', record);
  events.storeLists('E', 'results', [{ subject: 'R', tables: [results, podiums] }]);
  const page = publicPage(events, events.bySlug(slug)!, new URLSearchParams(query));
  // Podium cards contain no table rows, so their places are not counted here.
  const places = [...page.matchAll(/<tr><td[^>]*>(\d+)/g)].map(([, place]) => Number(place));
  return { page, places };
}

it('shows the podiums above the list', () => {
  const { page, places } = visit('');
  expect(page).toContain('26 December 2026');
  expect(page.indexOf('Overall')).toBeLessThan(page.indexOf('<table>'));
  expect(page).toContain('<b>3 laps 1:00:00 (+60 s)</b>');
  // There is no closing tag in this text because the empty penalty still adds a space after the
  // time.
  expect(page).toContain('<b>1 lap 1:00:01');
  expect([places.length, places.at(-1)]).toEqual([200, 200]);
  expect(visit('page=3').places).toHaveLength(53);
});

it.each([
  ['450', [450, 451]],
  ['w450', [1]],
  ['perez lukasz', [451]],
  ['<b>', [452]],
  ['o’brien', [453]],
  ['nobody', []],
])('searches all pages of the list for "%s"', (search, places) => {
  const found = visit(`of=R&list=results&${new URLSearchParams({ find: search })}`);
  expect(found.places).toEqual(places);
  // Podium cards use this tag too, so the check covers both the escaping of names and the absence
  // of podiums in search results.
  expect(found.page).not.toContain('<b>');
});

it('tells visitors when a search has more results than the list shows', () => {
  const { page, places } = visit('find=runner');
  expect(places).toHaveLength(200);
  expect(page).toContain('The first 200 of 450');
});
