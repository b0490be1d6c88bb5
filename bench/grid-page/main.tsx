/*
 * Puts one of two grids on the page and times the same user actions on it. The driving script
 * calls `prepare` to generate the rows and get the step names, then `run` for one step after the
 * other. The steps share the page and build on each other: the first paint mounts the grid, and
 * the later steps expect the sort order that the sorting step leaves behind. Results are read from
 * the DOM, so both grids are judged by what they show.
 */
import '@fontsource/inter';
import { CssBaseline, ThemeProvider } from '@mui/material';
import type { GridApi } from 'ag-grid-community';
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import type { GridHandle } from '../../renderer/grids/state/gridHandle';
import { loadScreenTexts, startTranslations } from '../../renderer/shell/i18n/startTranslations';
import { darkTheme } from '../../renderer/ui/theme/darkTheme';
import { BareGrid } from './BareGrid';
import { ParticipantsSample } from './ParticipantsSample';
import { people, type Person } from './people';

const ROWS = 20_000;
const CHANGED_ROWS = 250;
const SCROLL_STEPS = 50;

/**
 * The actions that differ between the two grids. The steps are written once against this
 * interface.
 */
interface MeasuredGrid {
  search: (words: string) => void;
  /** The library alone cannot group rows. It sorts them instead, which also brings the rows of a group together. */
  group: () => void;
  ungroup: () => void;
  replace: (rows: Person[], changed: Person[]) => void;
}

const handle: { current: GridHandle | null } = { current: null };
let library: GridApi | null = null;
/**
 * Replaced by the state setter of `Sample` when it renders, so that code outside React can change
 * the rows.
 */
let setShownRows: (rows: Person[]) => void = () => {};

const participantsGrid: MeasuredGrid = {
  search: (words) => handle.current!.setFilterModel({ items: [], quickFilterValues: [words] }),
  group: () => handle.current!.groupBy(['club']),
  ungroup: () => handle.current!.groupBy([]),
  replace: (rows) => setShownRows(rows),
};

const bareGrid: MeasuredGrid = {
  search: (words) => library!.setGridOption('quickFilterText', words),
  group: () => library!.applyColumnState({ state: [{ colId: 'club', sort: 'asc' }] }),
  ungroup: () => library!.applyColumnState({ state: [{ colId: 'club', sort: null }] }),
  // The library gets only the changed rows as a transaction, whereas the participants grid gets
  // the complete new list and has to find the changes itself.
  replace: (_, changed) => library!.applyTransaction({ update: changed }),
};

function Sample({ bare, first }: { bare: boolean; first: Person[] }) {
  const [rows, setRows] = useState(first);
  setShownRows = setRows;
  if (bare) return <BareGrid rows={first} onApi={(api) => (library = api)} />;
  return <ParticipantsSample rows={rows} apiRef={handle} />;
}

const frame = () => new Promise((done) => requestAnimationFrame(done));
const task = () => new Promise((done) => setTimeout(done));

/** In milliseconds, until the result is painted. */
async function timed(action: () => void, isShown: () => boolean): Promise<number> {
  // Lets pending work and its paint finish first, so that they do not count towards this action.
  await frame();
  await task();
  const start = performance.now();
  action();
  while (!isShown()) {
    if (performance.now() - start > 10_000)
      throw new Error(`The result never appeared: ${action} ${isShown}`);
    await frame();
  }
  // A frame callback runs before the browser paints. The timer task after it ends the measurement
  // once that frame has been handled.
  await frame();
  await task();
  return performance.now() - start;
}

/**
 * Gives an empty text also when the row or the column is not rendered, so a non-empty text proves
 * that the cell is there.
 */
const cell = (row: number, column: string) =>
  document.querySelector(`.ag-row[row-index="${row}"] [col-id="${column}"]`)?.textContent ?? '';
const hasGroupHead = () => document.querySelector('.ag-row[row-index="0"] .tvk-group-head') !== null;

async function scrollDown(): Promise<number> {
  const viewport = document.querySelector<HTMLElement>('.ag-grid-viewport')!;
  const end = viewport.scrollHeight - viewport.clientHeight;
  let total = 0;
  for (let step = 1; step <= SCROLL_STEPS; step++) {
    const top = Math.round((end * step) / SCROLL_STEPS);
    // Rows are 34 pixels high. With `top` at 3400 and a viewport of 680 pixels, 4080 / 34 - 1
    // gives row 119, the last one that is completely in sight.
    const lastInSight = Math.min(ROWS - 1, Math.floor((top + viewport.clientHeight) / 34) - 1);
    total += await timed(
      () => (viewport.scrollTop = top),
      () => cell(lastInSight, 'full_name') !== '',
    );
  }
  viewport.scrollTop = 0;
  return total;
}

/** Each step returns the milliseconds that it took. */
function stepsOf(bare: boolean): Record<string, () => Promise<number>> {
  const rows = people(ROWS);
  const grid = bare ? bareGrid : participantsGrid;
  const firstName = rows.map((row) => row.full_name).sort()[0]!;
  // Compares only the start, because a cell may show more than the name.
  const isSorted = () => cell(0, 'full_name').startsWith(firstName);

  return {
    'first paint': () => {
      const page = (
        <ThemeProvider theme={darkTheme}>
          <CssBaseline />
          <Sample bare={bare} first={rows} />
        </ThemeProvider>
      );
      const root = createRoot(document.getElementById('root')!);
      return timed(
        () => root.render(page),
        () => cell(10, 'full_name') !== '',
      );
    },
    sorting: () => {
      const header = document.querySelector('.ag-header-cell[col-id="full_name"]')!;
      return timed(
        () => header.querySelector<HTMLElement>('.tvk-header, .ag-header-cell-label')!.click(),
        isSorted,
      );
    },
    'quick search': async () => {
      const time = await timed(
        () => grid.search('kraków'),
        () => [0, 1, 2].every((row) => /Kraków/.test(cell(row, 'city') + cell(row, 'club'))),
      );
      // Clears the search outside the measured time and waits until the first name is back on top
      // for the next step.
      await timed(() => grid.search(''), isSorted);
      return time;
    },
    grouping: async () => {
      // A group head proves grouping. The library alone is done when a row without a club is on
      // top, since empty texts sort first.
      const time = await timed(
        () => grid.group(),
        () => hasGroupHead() || (bare && cell(0, 'club') === ''),
      );
      await timed(
        () => grid.ungroup(),
        () => !hasGroupHead(),
      );
      return time;
    },
    scrolling: scrollDown,
    'live update': () => {
      // Every 80th row changes (20,000 / 250). The offset is chosen so that the row on top is one
      // of them; if that row has index 165, the rows 5, 85, 165 and so on change.
      const every = ROWS / CHANGED_ROWS;
      const inSight = rows.findIndex((row) => row.full_name === firstName) % every;
      const replaced = rows.map((row, index) =>
        index % every === inSight ? { ...row, city: 'Changed' } : row,
      );
      // Unchanged rows keep their object, so comparing references finds exactly the replaced ones.
      const changed = replaced.filter((row, index) => row !== rows[index]);
      return timed(
        () => grid.replace(replaced, changed),
        () => cell(0, 'city') === 'Changed',
      );
    },
  };
}

startTranslations();
await loadScreenTexts();
let steps: Record<string, () => Promise<number>> = {};
// Assigned last, because the driving script takes the presence of `prepare` as the sign that the
// texts are loaded.
Object.assign(window, {
  prepare: (bare: boolean) => Object.keys((steps = stepsOf(bare))),
  run: (step: string) => steps[step]!(),
});
