/*
 * Runs single filter items against one participant, with a passing's own status supplied
 * separately, and checks how values, operators and field sources combine.
 */
import { expect, it } from 'vitest';
import { columnFilter } from './columnFilter';

/**
 * "status" exists both as a built-in and as a custom field with different values, so a mix-up of
 * the two would fail a case.
 */
const runner = {
  status: 'DNF',
  club: 'Atlético',
  yob: 1990,
  group_id: 'W1',
  group_ids: ['W1', 'Club'],
  custom_fields: [
    { field_name: 'shirt', value: 'XL' },
    { field_name: 'status', value: 'Paid' },
  ],
};

it.each([
  ['custom shirt', 'equals', ['xl'], true],
  ['custom shirt', 'isEmpty', [], false],
  ['custom hotel', 'isEmpty', [], true],
  ['custom status', 'equals', ['paid'], true],
  ['club', 'contains', ['atletico'], true],
  ['club', 'contains', [''], true],
  ['yob', 'equals', ['1990'], true],
  ['group_id', 'equals', ['Club'], true],
  ['group_id', 'doesNotEqual', ['Club'], false],
  ['participant_status', 'isAnyOf', ['DNS', ' dnf'], true],
  ['status', 'equals', ['VALID'], true],
])('applies the column filter "%s %s %j" to a passing: %s', (name, operator, values, expected) => {
  // "custom status" becomes the field "status" with is_custom set, while a plain name stays
  // unchanged.
  const field = name.replace('custom ', '');
  const passes = columnFilter({ items: [{ field, is_custom: field !== name, operator, values }] });
  expect(passes(runner, { status: 'VALID' })).toBe(expected);
});
