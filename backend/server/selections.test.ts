/*
 * Compares `selectFields` with the GraphQL library's own `execute` on the same query and data, so
 * the library defines the expected result. The query mixes an alias, a named and an inline
 * fragment, directives with a variable and a field that is selected repeatedly. Another test
 * covers records that do not fit the schema.
 */
import { buildSchema, execute, parse, type FieldNode, type FragmentDefinitionNode } from 'graphql';
import { expect, test } from 'vitest';
import { selectFields } from './selections';

const schema = buildSchema(`
  type Query { races: [Race!] }
  type Race { name: String! laps: Int open: Boolean start: Point pauses: [[Int]] flag: Flag }
  type Point { latitude: Float label: ID }
  enum Flag { GREEN RED }
`);
/**
 * The label 7 must become the text "7", the gaps in `pauses` must stay where they are, and the
 * second record lacks every optional field.
 */
const races = [
  {
    name: 'Ten',
    laps: 3,
    open: true,
    start: { latitude: 41.5, label: 7 },
    pauses: [[1, null], null],
    flag: 'RED',
  },
  { name: 'Five', unknown: 'never asked' },
];

const query = parse(`
  query ($withStart: Boolean!) {
    races {
      __typename
      title: name
      ...Live
      start @include(if: $withStart) { latitude }
      start @include(if: $withStart) { label }
      flag @skip(if: $withStart)
      ... on Race { pauses }
    }
  }
  fragment Live on Race { laps open start @include(if: $withStart) { latitude } }
`);
const [operation, fragment] = query.definitions as [
  { selectionSet: { selections: FieldNode[] } },
  FragmentDefinitionNode,
];

function select(value: unknown, variableValues: Record<string, unknown>) {
  const type = schema.getQueryType()!.getFields().races!.type;
  return selectFields(
    type,
    operation.selectionSet.selections,
    { fragments: { Live: fragment }, variableValues },
    value,
  );
}

// Both runs use the same parsed nodes, so a selection cached for true would wrongly return `start`
// in the run with false.
test.each([true, false])(
  'selects the same fields as the GraphQL library if the variable is %s',
  async (withStart) => {
    const variableValues = { withStart };
    const expected = await execute({ schema, document: query, variableValues, rootValue: { races } });
    expect(expected.errors).toBeUndefined();
    expect(JSON.parse(JSON.stringify(select(races, variableValues)))).toEqual(
      JSON.parse(JSON.stringify(expected.data!.races)),
    );
  },
);

test('refuses a record whose required field is missing', () => {
  expect(() => select([{ laps: 1 }], { withStart: false })).toThrow('missing');
  expect(() => select([{ name: 'Ten', laps: 'many' }], { withStart: false })).toThrow('Int');
});
