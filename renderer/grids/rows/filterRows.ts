import { searchText } from '../../domain/formats/searchText';
import { textTest } from '../../domain/contracts/columnFilter';
import type { ColumnFilterInput } from '../../domain/generated/records';
import { ALL_PARTICIPANT_STATUSES, PASSING_STATUS, PASSING_TYPE } from '../../domain/rules/domainConstants';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridFilterItem, GridFilterModel } from '../state/gridHandle';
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
  const values = valuesOf(item);
  const compare = comparisons[item.operator];
  if (compare) {
    if (!values[0]) return null;
    const number = Number(values[0]);
    return (row) => {
      const value = columnValue(column, row);
      return !isEmptyValue(value) && compare(Number(value), number);
    };
  }
  const test = textTest(item.operator, values);
  return test && ((row) => test(columnText(column, row)));
}

function valuesOf({ operator, value = '' }: GridFilterItem): string[] {
  const texts = operator === 'isAnyOf' ? value.split(',') : [value];
  return texts.map((text) => text.trim()).filter((text) => text !== '');
}

type GenderWords = readonly string[];

export function columnFilterInput(
  { items, logicOperator }: GridFilterModel,
  genders: readonly GenderWords[],
  translate: (code: string) => string,
): ColumnFilterInput | null {
  const asked = items
    .map((item) => ({
      field: item.field,
      is_custom: item.is_custom,
      operator: item.operator,
      values: valuesOf(item),
      ...(item.field === 'gender' && genderTest(item, genders)),
      ...codeTest(item, translate),
    }))
    .filter(({ operator, values }) => textTest(operator, values));
  return asked.length > 0 ? { match_any: logicOperator === 'or', items: asked } : null;
}

/**
 * The filter "female" also finds "F", but "male" does not find "female". Returns null if the filter value is not a
 * gender.
 */
function genderTest(item: GridFilterItem, genders: readonly GenderWords[]) {
  const asked = valuesOf(item).map(searchText);
  const values = genders.filter((words) => words.some((word) => asked.includes(searchText(word)))).flat();
  if (values.length === 0 || !operatorNeedsValue(item.operator)) return null;
  return { operator: item.operator.startsWith('doesNot') ? 'doesNotEqual' : 'isAnyOf', values };
}

const STORED_CODES = new Map<string, readonly string[]>([
  ['status', [...Object.keys(PASSING_STATUS), 'AFTER_CUTOFF']],
  ['type', Object.keys(PASSING_TYPE)],
  ['participant_status', ALL_PARTICIPANT_STATUSES],
]);

/**
 * The grid shows translated codes, but the backend stores the codes. Returns null if the filter value matches no
 * translation, because the operator may have typed a code.
 */
function codeTest(item: GridFilterItem, translate: (code: string) => string) {
  const codes = item.is_custom ? undefined : STORED_CODES.get(item.field);
  const test = operatorNeedsValue(item.operator) && textTest(item.operator, valuesOf(item));
  if (!codes || !test) return null;
  const isNegated = item.operator.startsWith('doesNot');
  const values = codes.filter((code) => test(translate(code)) !== isNegated);
  return values.length > 0 ? { operator: isNegated ? 'doesNotEqual' : 'isAnyOf', values } : null;
}

const comparisons: Record<string, (value: number, wanted: number) => boolean> = {
  '=': (value, wanted) => value === wanted,
  '!=': (value, wanted) => value !== wanted,
  '>': (value, wanted) => value > wanted,
  '>=': (value, wanted) => value >= wanted,
  '<': (value, wanted) => value < wanted,
  '<=': (value, wanted) => value <= wanted,
};

function searchTest(words: readonly string[], columns: ReadonlyMap<string, AnyColumn>): Test | null {
  const wanted = words.map((word) => searchText(word.trim())).filter((word) => word !== '');
  if (wanted.length === 0) return null;
  const searched = [...columns.values()].filter((column) => column.type !== 'actions');
  const finders = wanted.map(finderOf);
  return (row) => finders.every((isIn) => searched.some((column) => isIn(columnText(column, row))));
}

/**
 * Ignores case, accents and apostrophes. Normalizing text is slow, so a regular expression first excludes strings that
 * cannot match.
 */
function finderOf(word: string): (text: string) => boolean {
  const mayHold = new RegExp(`${word.replace(/[^\w ]/g, '.')}|['\`]|[^ -~]`, 'i');
  return (text) => mayHold.test(text) && searchText(text).includes(word);
}
