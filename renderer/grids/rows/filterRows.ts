import { searchText } from '../../domain/formats/searchText';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridFilterItem, GridFilterModel } from '../gridHandle';
import { columnText, columnValue, isEmptyValue } from './columnValue';

type Test = (row: GridRow) => boolean;

const TEXT_OPERATORS = [
  'contains',
  'doesNotContain',
  'equals',
  'doesNotEqual',
  'startsWith',
  'endsWith',
  'isEmpty',
  'isNotEmpty',
  'isAnyOf',
];
const NUMBER_OPERATORS = ['=', '!=', '>', '>=', '<', '<=', 'isEmpty', 'isNotEmpty', 'isAnyOf'];

export function operatorsOf(column: AnyColumn | undefined): string[] {
  return column?.type === 'number' ? NUMBER_OPERATORS : TEXT_OPERATORS;
}

export function operatorNeedsValue(operator: string): boolean {
  return operator !== 'isEmpty' && operator !== 'isNotEmpty';
}

/** The test that a row must pass, or null when every row does. */
export function rowFilter(model: GridFilterModel, columns: ReadonlyMap<string, AnyColumn>): Test | null {
  const items = model.items.flatMap((item) => itemTest(item, columns) ?? []);
  const search = searchTest(model.quickFilterValues ?? [], columns);
  if (items.length === 0) return search;

  const passes: Test =
    model.logicOperator === 'or'
      ? (row) => items.some((test) => test(row))
      : (row) => items.every((test) => test(row));
  return search ? (row) => passes(row) && search(row) : passes;
}

function itemTest(item: GridFilterItem, columns: ReadonlyMap<string, AnyColumn>): Test | null {
  const column = columns.get(item.field);
  if (!column) return null;
  const { operator } = item;
  if (operator === 'isEmpty') return (row) => columnText(column, row) === '';
  if (operator === 'isNotEmpty') return (row) => columnText(column, row) !== '';

  const wanted = (Array.isArray(item.value) ? item.value : [item.value])
    .map((value) => (isEmptyValue(value) ? '' : searchText(String(value).trim())))
    .filter((value) => value !== '');
  const [first] = wanted;
  if (first === undefined) return null;
  if (operator === 'isAnyOf') return (row) => wanted.includes(searchText(columnText(column, row)));

  const compare = comparisons[operator];
  if (compare) {
    const number = Number(first);
    return (row) => {
      const value = columnValue(column, row);
      return !isEmptyValue(value) && compare(Number(value), number);
    };
  }
  const matches = textTests[operator];
  return matches ? (row) => matches(searchText(columnText(column, row)), first) : null;
}

const comparisons: Record<string, (value: number, wanted: number) => boolean> = {
  '=': (value, wanted) => value === wanted,
  '!=': (value, wanted) => value !== wanted,
  '>': (value, wanted) => value > wanted,
  '>=': (value, wanted) => value >= wanted,
  '<': (value, wanted) => value < wanted,
  '<=': (value, wanted) => value <= wanted,
};

const textTests: Record<string, (text: string, wanted: string) => boolean> = {
  contains: (text, wanted) => text.includes(wanted),
  doesNotContain: (text, wanted) => !text.includes(wanted),
  equals: (text, wanted) => text === wanted,
  doesNotEqual: (text, wanted) => text !== wanted,
  startsWith: (text, wanted) => text.startsWith(wanted),
  endsWith: (text, wanted) => text.endsWith(wanted),
};

function searchTest(words: readonly string[], columns: ReadonlyMap<string, AnyColumn>): Test | null {
  const wanted = words.map((word) => searchText(word.trim())).filter((word) => word !== '');
  if (wanted.length === 0) return null;
  const searched = [...columns.values()].filter((column) => column.type !== 'actions');
  const finders = wanted.map(finderOf);
  return (row) => finders.every((isIn) => searched.some((column) => isIn(columnText(column, row))));
}

/** Most cells have neither the word nor an accent: they are passed over without making their plain text. */
function finderOf(word: string): (text: string) => boolean {
  const mayHold = new RegExp(`${word.replace(/[^\w ]/g, '.')}|[^ -~]`, 'i');
  return (text) => mayHold.test(text) && searchText(text).includes(word);
}
