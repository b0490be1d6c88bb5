/*
 * Renders the public page of one event as HTML, with links to its published lists, a search form
 * and the list that the query selects. The query also decides between two views of that list:
 * search results, or one page of rows with the podiums above the first page. Both views tell
 * podium tables from ordinary ones by their first column and share the same table markup. Text
 * from events, lists and visitors is escaped where it enters the markup.
 */
import { lapsText } from '../../renderer/domain/formats/lapsText';
import { searchText } from '../../renderer/domain/formats/searchText';
import { clamp } from '../../renderer/domain/rules/clamp';
import type { PublicListKind, PublicTable } from '../../renderer/domain/contracts/publicLists';
import { escapeHtml, hiddenFields } from '../server/htmlPage';
import type { ListHead, PublicEvents, PublishedEvent } from './publicEvents';

/**
 * Also limits how many found rows a search shows per table.
 */
const ROWS_PER_PAGE = 200;
/**
 * The form sets this limit in the browser, and the page cuts the text again because a query can
 * also be typed into the address.
 */
const MAX_SEARCH_LENGTH = 60;

/** The lists that interest visitors most come first. */
const LABELS: Record<PublicListKind, string> = {
  results: 'Results',
  team_cup: 'Standings',
  progress: 'Progress',
  participants: 'Participants',
};
/**
 * The position in this array is the sort rank of a kind, so the order of the labels above matters.
 */
const KINDS = Object.keys(LABELS);

const HEAD = '<link rel="stylesheet" href="/events/page.css">';
/** On a phone, the first line of each row shows the first column and these columns. */
const MAIN_COLUMNS = new Set(['Name', 'Laps', 'Time', 'Penalty']);
/**
 * Further podium cards go into a closed section below these.
 */
const OPEN_PODIUMS = 3;

export function publicPage(events: PublicEvents, event: PublishedEvent, query: URLSearchParams): string {
  const facts = [event.edition, event.location, dateText(event.start_date)].filter(Boolean).join(' · ');
  const head = `${HEAD}<p>${escapeHtml(facts)}</p>`;
  // The database query sets no order. Sorting here puts the results first, both in the links and
  // when a default list is chosen.
  const stored = events
    .listsOf(event.event_token)
    .sort((a, b) => KINDS.indexOf(a.kind) - KINDS.indexOf(b.kind));
  // Keeps the subjects in the event's own order and leaves out those without a list.
  const subjects = event.subjects
    .map(({ token, name }) => ({ name, lists: stored.filter(({ subject }) => subject === token) }))
    .filter(({ lists }) => lists.length > 0);
  const isRequested = ({ subject, kind }: ListHead) =>
    subject === query.get('of') && kind === query.get('list');
  // An absent or unknown selection falls back to the first list of the first subject that has one,
  // so old links still lead to a list.
  const shown = stored.find(isRequested) ?? subjects[0]?.lists[0];
  if (!shown) return `${head}<p>No list has been published yet.</p>`;

  // Comparing by identity works because the shown list and the linked lists are the same objects
  // from the stored array.
  const link = (list: ListHead) =>
    `<a href="${addressOf(list)}"${list === shown ? ' aria-current="page"' : ''}>${LABELS[list.kind]}</a>`;
  const links = subjects.map(({ name, lists }) => `<p>${escapeHtml(name)} ${lists.map(link).join(' ')}</p>`);
  const name = event.subjects.find(({ token }) => token === shown.subject)?.name ?? '';
  const tables = events.tablesOf(event.event_token, shown);
  // Text of spaces only becomes empty and counts as no search. Any other text takes precedence
  // over the page number.
  const search = query.get('find')?.trim().slice(0, MAX_SEARCH_LENGTH) ?? '';
  return `${head}<nav>${links.join('')}</nav>
    <h2>${escapeHtml(name)}</h2>
    <p>Published ${timeText(shown.published_at)}</p>
    ${searchForm(shown, search)}
    ${search ? foundRows(shown, tables, search) : pageOfList(shown, tables, Number(query.get('page')))}`;
}

/** A date such as "2026-12-26" is a day at the venue, whatever the time zone of this computer. */
const dateText = (date: string | null) =>
  date && new Date(date).toLocaleDateString('en-GB', { dateStyle: 'long', timeZone: 'UTC' });

/** Includes the time zone, because visitors may be in a different one. */
const timeText = (time: string) =>
  new Date(time).toLocaleString('en-GB', {
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
    timeZoneName: 'short',
  });

/**
 * The address holds only a query, so the browser keeps the current path. Escaping turns each "&"
 * between the parameters into an entity, as an attribute needs.
 */
function addressOf({ subject, kind }: ListHead, page = 1): string {
  return escapeHtml(`?${new URLSearchParams({ of: subject, list: kind, page: String(page) })}`);
}

/**
 * The hidden fields keep the selected list, because submitting the form replaces the whole query.
 * The page number is left out, since a search covers all pages.
 */
function searchForm({ subject, kind }: ListHead, search: string): string {
  return `<form>${hiddenFields([
    ['of', subject],
    ['list', kind],
  ])}
    <input type="search" name="find" value="${escapeHtml(search)}" maxlength="${MAX_SEARCH_LENGTH}"
      placeholder="Bib or name" aria-label="Bib or name"><button>Find</button></form>`;
}

/** Finds the exact bib, or all words of the search text in the name or team. */
function foundRows(list: ListHead, tables: PublicTable[], search: string): string {
  // The search text and the cells go through the same conversion, so "perez lukasz" can match
  // "Łukasz Pérez".
  const requested = searchText(search);
  const found = tables
    .filter((table) => !isPodiums(table))
    .map((table) => {
      // The line break keeps the end of a name and the start of a team from running together into
      // one word.
      const namesOf = (row: string[]) =>
        searchText(row.filter((_, index) => ['Name', 'Team'].includes(table.columns[index]!)).join('\n'));
      const bib = table.columns.indexOf('Bib');
      // Bibs must match as a whole, but words may match inside a name and in any order: "45" finds
      // bib 45 and also "Runner 145".
      const isFound = (row: string[]) =>
        searchText(row[bib] ?? '') === requested ||
        requested.split(/\s+/).every((word) => namesOf(row).includes(word));
      return { ...table, rows: table.rows.filter(isFound) };
    })
    .filter(({ rows }) => rows.length > 0);
  const all = `<p><a href="${addressOf(list)}">Whole list</a></p>`;
  // The limit applies to each table separately, and the message gives the full count before the
  // cut.
  const markup = found.map((table) => {
    const shown = tableMarkup({ ...table, rows: table.rows.slice(0, ROWS_PER_PAGE) });
    const count = table.rows.length;
    if (count <= ROWS_PER_PAGE) return shown;
    return `<p role="status">The first ${ROWS_PER_PAGE} of ${count}. Add a first name to find fewer.</p>${shown}`;
  });
  return (markup.join('') || '<p role="alert">Nobody was found.</p>') + all;
}

function pageOfList(list: ListHead, tables: PublicTable[], requested: number): string {
  const lists = tables.filter((table) => !isPodiums(table));
  // All tables share one page number, so the longest decides the count: 453 rows give 3 pages. The
  // 1 keeps one page when there are no rows.
  const pages = Math.ceil(Math.max(1, ...lists.map(({ rows }) => rows.length)) / ROWS_PER_PAGE);
  // A missing, zero or unreadable number becomes page 1. Others are cut to the range: with 3
  // pages, 2.7 gives 2, -4 gives 1 and 99 gives 3.
  const page = clamp(Math.trunc(requested) || 1, 1, pages);
  const pageLink = (label: string, to: number) =>
    to >= 1 && to <= pages ? `<a href="${addressOf(list, to)}">${label}</a>` : '';
  const pager =
    pages > 1
      ? `<nav><p>Page ${page} of ${pages} ${pageLink('Previous', page - 1)} ${pageLink('Next', page + 1)}</p></nav>`
      : '';
  // A shorter table has no rows left on later pages and is then left out, title included.
  const parts = lists
    .map((table) => ({
      ...table,
      rows: table.rows.slice((page - 1) * ROWS_PER_PAGE, page * ROWS_PER_PAGE),
    }))
    .filter(({ rows }) => rows.length > 0);
  const podiums = page === 1 ? tables.filter(isPodiums).map(podiumsMarkup).join('') : '';
  return podiums + pager + parts.map(tableMarkup).join('') + pager;
}

const isPodiums = ({ columns }: PublicTable) => columns[0] === 'Podium';

/** The cards of age groups are closed until a visitor opens them. */
function podiumsMarkup({ columns, rows, note }: PublicTable): string {
  const [place, name] = ['Place', 'Name'].map((title) => columns.indexOf(title));
  const figureOf = (cell: string, title: string | undefined) => {
    if (title === 'Laps') return lapsText(cell);
    // The time already includes the penalty. Without brackets, visitors would add it again.
    return title === 'Penalty' && cell ? `(${cell})` : cell;
  };
  // Expects the columns Place and Name, with all figures after the name. Laps "3", time "1:00:00"
  // and penalty "+60 s" become "3 laps 1:00:00 (+60 s)".
  const lineOf = (row: string[]) => {
    const figures = row.slice(name! + 1).map((cell, index) => figureOf(cell, columns[name! + 1 + index]));
    const texts = [row[place!]!, row[name!]!, figures.join(' ')].map(escapeHtml);
    return `<p><b>${texts[0]}</b><span>${texts[1]}</span><b>${texts[2]}</b></p>`;
  };
  // The set keeps the order in which podiums first appear. Rows of one podium are collected even
  // if they are not next to each other.
  const cards = [...new Set(rows.map(([podium]) => podium!))].map((podium) => {
    const lines = rows.filter(([own]) => own === podium).map(lineOf);
    return `<section><h3>${escapeHtml(podium)}</h3>${lines.join('')}</section>`;
  });
  const others = cards.slice(OPEN_PODIUMS).join('');
  const explanation = note ? `<p>${escapeHtml(note)}</p>` : '';
  // The note follows the open cards, so it stays visible while the other podiums are closed.
  const first = `<div class="podiums">${cards.slice(0, OPEN_PODIUMS).join('')}</div>${explanation}`;
  return others
    ? `${first}<details><summary>All podiums</summary><div class="podiums">${others}</div></details>`
    : first;
}

function tableMarkup({ title, columns, rows }: PublicTable): string {
  // With three columns or fewer, all of them count as main columns.
  const isShort = columns.length <= 3;
  const name = columns.includes('Name') ? 'Name' : 'Team';
  // For Place, Bib, Name and Time, the classes are "main", none, "main name" and "main".
  const classOf = (column: string, index: number) =>
    [(isShort || index === 0 || MAIN_COLUMNS.has(column)) && 'main', column === name && 'name']
      .filter(Boolean)
      .join(' ');
  // The opening tags depend only on the column, so they are built once and reused for all rows.
  const starts = columns.map(
    (column, index) => `<td data-column="${escapeHtml(column)}" class="${classOf(column, index)}">`,
  );
  // Cells are matched to columns by position, so a row must not have more cells than there are
  // columns.
  const line = (row: string[]) =>
    `<tr>${row.map((cell, index) => `${starts[index]}${escapeHtml(cell)}</td>`).join('')}</tr>`;
  const heads = columns.map((column) => `<th>${escapeHtml(column)}</th>`).join('');
  return `<table><caption>${escapeHtml(title)}</caption><thead><tr>${heads}</tr></thead>
    <tbody>${rows.map(line).join('\n')}</tbody></table>`;
}
