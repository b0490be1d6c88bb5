import { expect, it } from 'vitest';
import { columnFilter } from './columnFilter';

const runner = {
  status: 'DNF',
  club: 'Atlético',
  group_id: 'W1',
  group_ids: ['W1', 'Club'],
  custom_fields: [{ field_name: 'shirt', value: 'XL' }],
};

it.each([
  ['shirt', 'equals', ['xl'], true],
  ['shirt', 'isEmpty', [], false],
  ['hotel', 'isEmpty', [], true],
  ['club', 'contains', ['atletico'], true],
  ['club', 'contains', [''], true],
  ['group_id', 'equals', ['Club'], true],
  ['group_id', 'doesNotEqual', ['Club'], false],
  ['participant_status', 'isAnyOf', ['DNS', ' dnf'], true],
  ['status', 'equals', ['VALID'], true],
])('%s %s %j lets the runner’s reading through: %s', (field, operator, values, expected) => {
  const passes = columnFilter({ items: [{ field, operator, values }] });
  expect(passes(runner, { status: 'VALID' })).toBe(expected);
});
