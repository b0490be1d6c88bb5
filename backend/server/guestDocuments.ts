import {
  Kind,
  OverlappingFieldsCanBeMergedRule,
  specifiedRules,
  validate,
  type DocumentNode,
  type GraphQLError,
  type GraphQLSchema,
  type SelectionSetNode,
} from 'graphql';
import { Refusal } from '../refusals';
import { BUDGET } from './budget';

/** The rule left out compares every field with every other, and without aliases it has nothing to find. */
const RULES = specifiedRules.filter((rule) => rule !== OverlappingFieldsCanBeMergedRule);

/** Checks a document of a caller without a token: first what it would cost, then whether it is valid. */
export function validateForGuest(schema: GraphQLSchema, document: DocumentNode): readonly GraphQLError[] {
  if (!isAffordable(document)) return [new Refusal('NotAuthorized')];
  return validate(schema, document, RULES, { maxErrors: 1 });
}

/** One small operation, without introspection, and without aliases, which would ask for one thing many times. */
function isAffordable({ definitions }: DocumentNode): boolean {
  const operations = definitions.filter((each) => each.kind === Kind.OPERATION_DEFINITION);
  const fragments = definitions.filter((each) => each.kind === Kind.FRAGMENT_DEFINITION);
  let selections = 0;
  let rootFields = 0;

  // It stops at the budget, so fragments that multiply or form a circle end it too.
  const fits = (set: SelectionSetNode | undefined, isRoot: boolean): boolean =>
    (set?.selections ?? []).every((selection) => {
      if (++selections > BUDGET.fields) return false;
      if (selection.kind === Kind.INLINE_FRAGMENT) return fits(selection.selectionSet, isRoot);
      const name = selection.name.value;
      if (selection.kind === Kind.FRAGMENT_SPREAD) {
        return fits(fragments.find((fragment) => fragment.name.value === name)?.selectionSet, isRoot);
      }
      if (selection.alias || name === '__schema' || name === '__type') return false;
      if (isRoot && ++rootFields > BUDGET.rootFields) return false;
      return fits(selection.selectionSet, false);
    });

  return operations.length === 1 && fits(operations[0]?.selectionSet, true);
}
