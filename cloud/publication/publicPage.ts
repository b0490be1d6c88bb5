import { clamp } from '../../renderer/domain/rules/clamp';
import type { PublicListKind, PublicTable } from '../../renderer/domain/rules/publicLists';
import { escapeHtml } from '../server/htmlPage';
import type { ListHead, PublicEvents, PublishedEvent } from './publicEvents';

const ROWS_OF_A_PAGE = 200;

/** In the order in which visitors look for them. */
const LABELS: Record<PublicListKind, string> = {
  results: 'Results',
  team_cup: 'Standings',
  progress: 'Progress',
  participants: 'Participants',
};
const KINDS = Object.keys(LABELS);

const STYLE = `<style>
  body { place-items: start center; }
  main { width: min(1100px, 86vw); margin: 24px 0; overflow-x: auto; }
  h2 { margin: 24px 0 4px; font-size: 18px; }
  nav p { margin: 4px 0; }
  nav a { margin-left: 12px; }
  nav a[aria-current] { color: inherit; font-weight: 600; text-decoration: none; }
  table { width: 100%; margin-bottom: 24px; border-collapse: collapse; font-variant-numeric: tabular-nums; }
  caption { padding: 8px 0; text-align: left; font-weight: 600; }
  th, td { padding: 6px 12px 6px 0; border-bottom: 1px solid #2b3342; text-align: left; }
  th { font-size: 14px; color: #a8b0c0; }
</style>`;

/** An event's public page: links to all its lists, and the one that the address names, else the first. */
export function publicPage(events: PublicEvents, event: PublishedEvent, query: URLSearchParams): string {
  const facts = [event.edition, event.location, event.start_date].filter(Boolean).join(' · ');
  const head = `${STYLE}<p>${escapeHtml(facts)}</p>`;
  const stored = events
    .listsOf(event.event_token)
    .sort((a, b) => KINDS.indexOf(a.kind) - KINDS.indexOf(b.kind));
  const subjects = event.subjects
    .map(({ token, name }) => ({ name, lists: stored.filter(({ subject }) => subject === token) }))
    .filter(({ lists }) => lists.length > 0);
  const isAsked = ({ subject, kind }: ListHead) => subject === query.get('of') && kind === query.get('list');
  const shown = stored.find(isAsked) ?? subjects[0]?.lists[0];
  if (!shown) return `${head}<p>No list has been published yet.</p>`;

  const link = (list: ListHead) =>
    `<a href="${addressOf(list)}"${list === shown ? ' aria-current="page"' : ''}>${LABELS[list.kind]}</a>`;
  const links = subjects.map(({ name, lists }) => `<p>${escapeHtml(name)} ${lists.map(link).join(' ')}</p>`);
  const name = event.subjects.find(({ token }) => token === shown.subject)?.name ?? '';
  return `${head}<nav>${links.join('')}</nav>
    <h2>${escapeHtml(name)}</h2>
    <p>Published ${new Date(shown.published_at).toLocaleString()}</p>
    ${pageOfList(shown, events.tablesOf(event.event_token, shown), Number(query.get('page')))}`;
}

function addressOf({ subject, kind }: ListHead, page = 1): string {
  return escapeHtml(`?${new URLSearchParams({ of: subject, list: kind, page: String(page) })}`);
}

function pageOfList(list: ListHead, tables: PublicTable[], asked: number): string {
  const pages = Math.ceil(Math.max(1, ...tables.map(({ rows }) => rows.length)) / ROWS_OF_A_PAGE);
  const page = clamp(Math.trunc(asked) || 1, 1, pages);
  const turn = (label: string, to: number) =>
    to >= 1 && to <= pages ? `<a href="${addressOf(list, to)}">${label}</a>` : '';
  const pager =
    pages > 1
      ? `<nav><p>Page ${page} of ${pages} ${turn('Previous', page - 1)} ${turn('Next', page + 1)}</p></nav>`
      : '';
  const parts = tables
    .map((table) => ({
      ...table,
      rows: table.rows.slice((page - 1) * ROWS_OF_A_PAGE, page * ROWS_OF_A_PAGE),
    }))
    .filter(({ rows }) => rows.length > 0);
  return pager + parts.map(tableMarkup).join('') + pager;
}

function tableMarkup({ title, columns, rows }: PublicTable): string {
  const line = (tag: string, cells: string[]) =>
    `<tr>${cells.map((cell) => `<${tag}>${escapeHtml(cell)}</${tag}>`).join('')}</tr>`;
  return `<table><caption>${escapeHtml(title)}</caption><thead>${line('th', columns)}</thead>
    <tbody>${rows.map((row) => line('td', row)).join('\n')}</tbody></table>`;
}
