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
import { REMOTE_LIMITS } from './remoteLimits';

/** All rules except one, which is slow and cannot find errors in documents without aliases. */
const RULES = specifiedRules.filter((rule) => rule !== OverlappingFieldsCanBeMergedRule);

/** The cost is checked first, because validation takes time. */
export function validateForRemoteClient(
  schema: GraphQLSchema,
  document: DocumentNode,
): readonly GraphQLError[] {
  if (!isAffordable(document)) return [new Refusal('NotAuthorized')];
  return validate(schema, document, RULES, { maxErrors: 1 });
}

/** Allows one small operation without introspection and aliases. Aliases could request the same field many times. */
function isAffordable({ definitions }: DocumentNode): boolean {
  const operations = definitions.filter((each) => each.kind === Kind.OPERATION_DEFINITION);
  const fragments = definitions.filter((each) => each.kind === Kind.FRAGMENT_DEFINITION);
  let selections = 0;
  let rootFields = 0;

  // Counting stops at the limit, so it also ends for fragments that multiply or contain themselves.
  const isWithinLimits = (set: SelectionSetNode | undefined, isRoot: boolean): boolean =>
    (set?.selections ?? []).every((selection) => {
      if (++selections > REMOTE_LIMITS.fields) return false;
      if (selection.kind === Kind.INLINE_FRAGMENT) return isWithinLimits(selection.selectionSet, isRoot);
      const name = selection.name.value;
      if (selection.kind === Kind.FRAGMENT_SPREAD) {
        return isWithinLimits(
          fragments.find((fragment) => fragment.name.value === name)?.selectionSet,
          isRoot,
        );
      }
      if (selection.alias || name === '__schema' || name === '__type') return false;
      if (isRoot && ++rootFields > REMOTE_LIMITS.rootFields) return false;
      return isWithinLimits(selection.selectionSet, false);
    });

  return operations.length === 1 && isWithinLimits(operations[0]?.selectionSet, true);
}
