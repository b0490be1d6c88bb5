import { describe, expect, it } from 'vitest';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridFilterModel } from '../state/gridHandle';
import { columnFilterInput, rowFilter } from './filterRows';
import { GroupHeader, groupRows } from './groupRows';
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
    ['puts numbers before text, and missing values last', [['bib', 'asc']], ['2', '9', '10', 'A7', null]],
    ['puts missing values last even in descending order', [['bib', 'desc']], ['A7', '10', '9', '2', null]],
    [
      'sorts rows with equal values by the second column',
      [
        ['laps', 'desc'],
        ['bib', 'asc'],
      ],
      [null, '2', '10', '9', 'A7'],
    ],
    ['sorts speeds by number, not as text', [['pace', 'desc']], ['9', '10', '2', 'A7', null]],
    ['ignores a column that no longer exists', [['gone', 'asc']], ['10', '9', 'A7', null, '2']],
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
    ['ignores letter case and accents', { quickFilterValues: ['LUKASZ'] }, ["Łukasz O'Brien"]],
    ['ignores apostrophes', { quickFilterValues: ['obrien', 'O’B'] }, ["Łukasz O'Brien"]],
    [
      'finds rows that contain every search word, in any column',
      { quickFilterValues: ['norte', 'jose'] },
      ['María José'],
    ],
    ['ignores blank search words', { quickFilterValues: ['', ' '] }, 'all'],
    [
      'supports "contains"',
      { items: [{ field: 'name', operator: 'contains', value: 'ana' }] },
      ['Ana', 'ana'],
    ],
    [
      'ignores a filter without a value',
      { items: [{ field: 'name', operator: 'equals', value: '' }] },
      'all',
    ],
    [
      'treats a missing number as missing, not as zero',
      { items: [{ field: 'laps', operator: '<', value: '3' }] },
      ['Zoë'],
    ],
    ['supports "is empty"', { items: [{ field: 'club', operator: 'isEmpty' }] }, ['Ana']],
    [
      'supports "is any of"',
      { items: [{ field: 'name', operator: 'isAnyOf', value: 'zoe, ana ,' }] },
      ['Zoë', 'Ana', 'ana'],
    ],
    [
      'requires the search words even if the filters are combined with "or"',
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
  ])(
    'filters by gender in the backend with all words for that gender: %s "%s"',
    (operator, value, asked, values) => {
      const genders = [
        ['F', 'W', 'Female'],
        ['M', 'Male'],
      ];
      const model = { items: [{ field: 'gender', operator, value }] };
      expect(columnFilterInput(model, genders, String)?.items).toMatchObject([{ operator: asked, values }]);
    },
  );

  it.each([
    ['status', 'contains', 'huérf', 'isAnyOf', ['ORPHAN']],
    ['type', 'equals', 'Flotante', 'isAnyOf', ['FLOATING']],
    ['type', 'contains', 'float', 'contains', ['float']],
    ['status', 'doesNotContain', 'huérf', 'doesNotEqual', ['ORPHAN']],
    ['status', 'doesNotEqual', 'orphan', 'doesNotEqual', ['orphan']],
  ])(
    'filters translated codes in the backend by what the grid shows: %s %s "%s"',
    (field, operator, value, asked, values) => {
      const spanish: Record<string, string> = { ORPHAN: 'HUÉRFANA', FLOATING: 'FLOTANTE' };
      const model = { items: [{ field, operator, value }] };
      const filter = columnFilterInput(model, [], (code) => spanish[code] ?? code);
      expect(filter?.items).toMatchObject([{ operator: asked, values }]);
    },
  );

  it('does not translate the filter text of a custom field that has the same name as a translated column', () => {
    const item = { field: 'type', is_custom: true, operator: 'contains', value: 'a' };
    expect(columnFilterInput({ items: [item] }, [], String)?.items).toEqual([
      { field: 'type', is_custom: true, operator: 'contains', values: ['a'] },
    ]);
  });
});

describe('grouping', () => {
  const view = (fields: string[], collapsed: string[] = []) => {
    const grouped = groupRows(rows, {
      columns: fields.map((field) => columns.get(field)!),
      sortModel: [],
      collapsed: new Set(collapsed),
    });
    const shown = grouped.shown.map((row) =>
      row instanceof GroupHeader ? `${'>'.repeat(row.level + 1)} ${String(row.key)} ${row.count}` : row.bib,
    );
    return { shown, rows: bibs(grouped.rows) };
  };

  it('shows a header with the number of rows above each group', () => {
    expect(view(['club']).shown).toEqual(['> Norte 2', '10', null, '> Sur 2', '9', '2', '>  1', 'A7']);
  });

  it('supports nested groups', () => {
    expect(view(['club', 'laps']).shown.slice(0, 5)).toEqual(['> Norte 2', '>> 3 1', '10', '>> 12 1', null]);
  });

  it('still exports the rows of collapsed groups', () => {
    const { shown, rows } = view(['club'], ['/club=Norte']);
    expect(shown.slice(0, 2)).toEqual(['> Norte 2', '> Sur 2']);
    expect(rows).toEqual(['10', null, '9', '2', 'A7']);
  });
});

describe('selection', () => {
  const shown = ['a', 'b', 'c', 'd'];
  const plain = { toggle: false, range: false };

  it.each([
    ['selects only the clicked row', ['a', 'other page'], 'b', plain, null, ['b']],
    ['deselects a selected row', ['a', 'b'], 'b', plain, null, ['a']],
    [
      'keeps rows of other pages selected when Ctrl is held',
      ['other page'],
      'b',
      { toggle: true, range: false },
      null,
      ['other page', 'b'],
    ],
    [
      'selects all rows from the last selected row to the clicked row when Shift is held',
      ['d'],
      'b',
      { toggle: false, range: true },
      'd',
      ['d', 'b', 'c'],
    ],
    [
      'selects only one more row if Shift is held and the last selected row is on another page',
      ['x'],
      'b',
      { toggle: false, range: true },
      'x',
      ['x', 'b'],
    ],
  ])('%s', (_, selected, clicked, keys, anchor, expected) => {
    expect(selectRow(selected, clicked, keys, shown, anchor)).toEqual(expected);
  });

  it('opens the context menu for all selected rows if the clicked row is selected', () => {
    expect(menuSelection(['a', 'b', 'hidden'], 'b', ['a', 'b', 'c'])).toEqual(['a', 'b']);
    expect(menuSelection(['a', 'b'], 'c', ['a', 'b', 'c'])).toEqual(['c']);
  });
});
