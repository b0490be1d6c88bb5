import { describe, expect, it } from 'vitest';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridFilterModel } from '../state/gridHandle';
import { columnFilterInput, rowFilter } from './filterRows';
import { GroupHead, groupRows } from './groupRows';
import { menuSelection, selectRow } from './selectionModel';
import { sortRows } from './sortRows';

const columnList: AnyColumn[] = [
  { field: 'bib', valueGetter: (bib) => (/^\d+$/.test(String(bib)) ? Number(bib) : (bib ?? null)) },
  { field: 'name' },
  { field: 'club' },
  { field: 'laps', type: 'number' },
  { field: 'pace' },
];
const columns = new Map(columnList.map((column) => [column.field, column]));
const rows: GridRow[] = [
  { bib: '10', name: "Łukasz O'Brien", club: 'Norte', laps: 3, pace: '38.13 Km/h' },
  { bib: '9', name: 'Zoë', club: 'Sur', laps: 0, pace: '38.5 Km/h' },
  { bib: 'A7', name: 'Ana', club: '', laps: null, pace: '9.2 Km/h' },
  { bib: null, name: 'María José', club: 'Norte', laps: 12 },
  { bib: '2', name: 'ana', club: 'Sur', laps: 3, pace: '38 Km/h' },
];
const bibs = (list: readonly GridRow[]) => list.map((row) => row.bib);

describe('sorting', () => {
  it.each([
    ['numbers by size, before texts, missing last', [['bib', 'asc']], ['2', '9', '10', 'A7', null]],
    ['missing last when descending too', [['bib', 'desc']], ['A7', '10', '9', '2', null]],
    [
      'the second column where the first is equal',
      [
        ['laps', 'desc'],
        ['bib', 'asc'],
      ],
      [null, '2', '10', '9', 'A7'],
    ],
    ['speeds by size', [['pace', 'desc']], ['9', '10', '2', 'A7', null]],
    ['a column that is gone is ignored', [['gone', 'asc']], ['10', '9', 'A7', null, '2']],
  ] as const)('%s', (_, model, expected) => {
    const sortModel = model.map(([field, sort]) => ({ field, sort }));
    expect(bibs(sortRows(rows, columns, sortModel))).toEqual(expected);
  });
});

describe('filtering', () => {
  const found = (model: Partial<GridFilterModel>) => {
    const passes = rowFilter({ items: [], ...model }, columns);
    return passes ? rows.filter(passes).map((row) => row.name) : 'all';
  };

  it.each([
    ['letter case and accents do not matter', { quickFilterValues: ['LUKASZ'] }, ["Łukasz O'Brien"]],
    ['apostrophes do not matter', { quickFilterValues: ['obrien', 'O’B'] }, ["Łukasz O'Brien"]],
    ['every word must be found, in any column', { quickFilterValues: ['norte', 'jose'] }, ['María José']],
    ['blank words search nothing', { quickFilterValues: ['', ' '] }, 'all'],
    ['contains', { items: [{ field: 'name', operator: 'contains', value: 'ana' }] }, ['Ana', 'ana']],
    [
      'a filter without value lets all through',
      { items: [{ field: 'name', operator: 'equals', value: '' }] },
      'all',
    ],
    ['zero is a number, missing is none', { items: [{ field: 'laps', operator: '<', value: '3' }] }, ['Zoë']],
    ['is empty', { items: [{ field: 'club', operator: 'isEmpty' }] }, ['Ana']],
    [
      'is any of',
      { items: [{ field: 'name', operator: 'isAnyOf', value: 'zoe, ana ,' }] },
      ['Zoë', 'Ana', 'ana'],
    ],
    [
      'or joins the columns, the search still holds',
      {
        items: [
          { field: 'laps', operator: '=', value: '12' },
          { field: 'club', operator: 'equals', value: 'sur' },
        ],
        logicOperator: 'or' as const,
        quickFilterValues: ['a'],
      },
      ['María José', 'ana'],
    ],
  ])('%s', (_, model, expected) => expect(found(model)).toEqual(expected));

  it.each([
    ['contains', 'female', 'isAnyOf', ['F', 'W', 'Female']],
    ['doesNotContain', 'm', 'doesNotEqual', ['M', 'Male']],
    ['contains', 'x', 'contains', ['x']],
  ])('asks the backend for a gender by all its words: %s "%s"', (operator, value, asked, values) => {
    const genders = [
      ['F', 'W', 'Female'],
      ['M', 'Male'],
    ];
    const model = { items: [{ field: 'gender', operator, value }] };
    expect(columnFilterInput(model, genders)?.items).toMatchObject([{ operator: asked, values }]);
  });
});

describe('grouping', () => {
  const view = (fields: string[], folded: string[] = []) => {
    const grouped = groupRows(rows, {
      columns: fields.map((field) => columns.get(field)!),
      sortModel: [],
      folded: new Set(folded),
    });
    const shown = grouped.shown.map((row) =>
      row instanceof GroupHead ? `${'>'.repeat(row.level + 1)} ${String(row.key)} ${row.count}` : row.bib,
    );
    return { shown, rows: bibs(grouped.rows) };
  };

  it('puts rows under heads with counts, those without a key last', () => {
    expect(view(['club']).shown).toEqual(['> Norte 2', '10', null, '> Sur 2', '9', '2', '>  1', 'A7']);
  });

  it('groups within groups', () => {
    expect(view(['club', 'laps']).shown.slice(0, 5)).toEqual(['> Norte 2', '>> 3 1', '10', '>> 12 1', null]);
  });

  it('hides the rows of folded groups, and keeps them for exports', () => {
    const { shown, rows } = view(['club'], ['/club=Norte']);
    expect(shown.slice(0, 2)).toEqual(['> Norte 2', '> Sur 2']);
    expect(rows).toEqual(['10', null, '9', '2', 'A7']);
  });
});

describe('selection', () => {
  const shown = ['a', 'b', 'c', 'd'];
  const plain = { toggle: false, range: false };

  it.each([
    ['a plain click chooses the row alone', ['a', 'other page'], 'b', plain, null, ['b']],
    ['a plain click on a chosen row gives it up', ['a', 'b'], 'b', plain, null, ['a']],
    [
      'with Ctrl rows of other pages stay',
      ['other page'],
      'b',
      { toggle: true, range: false },
      null,
      ['other page', 'b'],
    ],
    [
      'with Shift all rows between are taken',
      ['d'],
      'b',
      { toggle: false, range: true },
      'd',
      ['d', 'b', 'c'],
    ],
    ['with Shift after another page was opened', ['x'], 'b', { toggle: false, range: true }, 'x', ['x', 'b']],
  ])('%s', (_, selected, clicked, keys, anchor, expected) => {
    expect(selectRow(selected, clicked, keys, shown, anchor)).toEqual(expected);
  });

  it('a menu acts on the selection only when the row belongs to it', () => {
    expect(menuSelection(['a', 'b', 'hidden'], 'b', ['a', 'b', 'c'])).toEqual(['a', 'b']);
    expect(menuSelection(['a', 'b'], 'c', ['a', 'b', 'c'])).toEqual(['c']);
  });
});
