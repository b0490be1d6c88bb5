/*
 * Reduces the finished result of a resolver to the fields that a request selected, in place of the
 * library's execution field by field. `selectFields` looks for a compiled selector by the first
 * field node. If there is none, a `Compiler` walks through the output type and the selections
 * together and nests one function per level. It also notes whether it met a directive, because
 * such a selection has to be compiled again for each call. Callers who may not see personal fields
 * have a cache of their own, since their selectors return null for them.
 */
import type { GraphQLObjectType } from 'graphql';
import {
  getDirectiveValues,
  getNullableType,
  GraphQLIncludeDirective,
  GraphQLSkipDirective,
  isLeafType,
  isListType,
  isNonNullType,
  isObjectType,
  isScalarType,
  Kind,
  type FieldNode,
  type FragmentDefinitionNode,
  type GraphQLLeafType,
  type GraphQLOutputType,
  type SelectionSetNode,
} from 'graphql';
import { PERSONAL_FIELDS } from '../accounts/callers';
import { Refusal } from '../refusals';

type Selector = (value: unknown) => unknown;

interface Operation {
  fragments: Record<string, FragmentDefinitionNode>;
  variableValues: Record<string, unknown>;
  /** True for every caller except the owner of this profile. */
  hidesPersonalFields?: boolean;
}

/** Documents are cached, so their nodes identify a selection. */
const selectorsOf = {
  owner: new WeakMap<FieldNode, Selector>(),
  others: new WeakMap<FieldNode, Selector>(),
};

const PERSONAL_RECORDS = ['Participant', 'Passing'];

/**
 * A selection is compiled once and then only copies fields. The speed of this function limits how many readings can be
 * processed per second.
 */
export function selectFields(
  type: GraphQLOutputType,
  nodes: readonly FieldNode[],
  operation: Operation,
  value: unknown,
): unknown {
  const [node] = nodes as [FieldNode];
  const selectors = operation.hidesPersonalFields ? selectorsOf.others : selectorsOf.owner;
  const cached = selectors.get(node);
  if (cached) return cached(value);
  const compiler = new Compiler(operation);
  const selector = compiler.selectorOf(
    type,
    nodes.flatMap((each) => each.selectionSet ?? []),
  );
  if (!compiler.dependsOnVariables) selectors.set(node, selector);
  return selector(value);
}

const NON_TEXT_TYPES = ['Int', 'Float', 'Boolean'];

/** Strings are returned unchecked. */
function leafSelector(type: GraphQLLeafType): Selector {
  const isText = isScalarType(type) && !NON_TEXT_TYPES.includes(type.name);
  // Numbers, booleans and enums go through `serialize`, which throws on a wrong value, such as
  // "many" for an Int.
  if (!isText) return (value) => type.serialize(value);
  return (value) => (typeof value === 'string' ? value : type.serialize(value));
}

class Compiler {
  readonly #operation: Operation;
  /** True if the selection contains a directive. */
  dependsOnVariables = false;

  constructor(operation: Operation) {
    this.#operation = operation;
  }

  selectorOf(type: GraphQLOutputType, selections: readonly SelectionSetNode[]): Selector {
    const nullable = getNullableType(type);
    const select = this.#presentSelector(nullable, selections);
    // `== null` also covers undefined, the value of a property that the record does not have. A
    // missing required value throws out of the whole selection; no optional parent is set to null
    // instead.
    if (!isNonNullType(type)) return (value) => (value == null ? null : select(value));
    return (value) => {
      if (value == null) throw new Refusal('A value of the type "{{name}}" is missing.', nullable);
      return select(value);
    };
  }

  #presentSelector(type: GraphQLOutputType, selections: readonly SelectionSetNode[]): Selector {
    if (isLeafType(type)) return leafSelector(type);
    if (isListType(type)) {
      const selectItem = this.selectorOf(type.ofType, selections);
      // Any iterable is accepted, and each item has its own null check, so `[[1, null], null]`
      // keeps its gaps if both levels are nullable.
      return (value) => Array.from(value as Iterable<unknown>, selectItem);
    }
    if (isObjectType(type)) return this.#recordSelector(type, selections);
    // Interfaces and unions end here, while the selection is being compiled and before a value is
    // read.
    throw new Error(`${type} is neither a record, a list nor a plain value.`);
  }

  #recordSelector(type: GraphQLObjectType, selections: readonly SelectionSetNode[]): Selector {
    const isPersonal = this.#operation.hidesPersonalFields && PERSONAL_RECORDS.includes(type.name);
    const fields = [...this.#selectedFields(type, selections)].map(([key, nodes]) => {
      // In a valid document, all nodes with the same response name select the same field, so the
      // first one is enough.
      const name = (nodes[0] as FieldNode).name.value;
      const field = type.getFields()[name];
      // In a valid document, only `__typename` is not among the fields of the type.
      if (!field) return { key, name, isOptional: false, select: () => type.name };
      // The answer is null even if the schema declares the field as required.
      if (isPersonal && PERSONAL_FIELDS.has(name)) return { key, name, isOptional: true, select: () => null };
      // `start { latitude }` and `start { label }` become one selector that copies both fields.
      const selected = nodes.flatMap((node) => node.selectionSet ?? []);
      return {
        key,
        name,
        isOptional: !isNonNullType(field.type),
        select: this.selectorOf(field.type, selected),
      };
    });
    // Copying a complete record is twice as fast as adding one field after the other.
    const empty: Record<string, unknown> = Object.fromEntries(fields.map(({ key }) => [key, null]));
    return (value) => {
      const record = { ...empty };
      for (const { key, name, isOptional, select } of fields) {
        const fieldValue = (value as Record<string, unknown>)[name];
        // An optional field without a value keeps the null of the template. A required one must
        // still reach its selector, which throws. `__typename` counts as required because the
        // record itself usually has no such property.
        if (fieldValue != null || !isOptional) record[key] = select(fieldValue);
      }
      return record;
    };
  }

  /** Returns the nodes of each field by its name in the response. Each fragment is expanded only once. */
  #selectedFields(
    type: GraphQLObjectType,
    selections: readonly SelectionSetNode[],
    fields = new Map<string, FieldNode[]>(),
    expanded = new Set<SelectionSetNode>(),
  ): Map<string, FieldNode[]> {
    for (const selection of selections.flatMap((set) => set.selections)) {
      // This comes before the fragment is marked as expanded, so a skipped spread does not
      // suppress a later one that is included.
      if (!this.#isIncluded(selection)) continue;
      if (selection.kind === Kind.FIELD) {
        const key = (selection.alias ?? selection.name).value;
        fields.set(key, [...(fields.get(key) ?? []), selection]);
        continue;
      }
      const fragment =
        selection.kind === Kind.FRAGMENT_SPREAD
          ? (this.#operation.fragments[selection.name.value] as FragmentDefinitionNode)
          : selection;
      if (expanded.has(fragment.selectionSet)) continue;
      // The recursion shares both collections, so fields inside a fragment join those outside it
      // under the same response name.
      this.#selectedFields(type, [fragment.selectionSet], fields, expanded.add(fragment.selectionSet));
    }
    return fields;
  }

  #isIncluded(node: SelectionSetNode['selections'][number]): boolean {
    if (!node.directives?.length) return true;
    // Set for any directive, even one with a constant argument. That costs only the caching.
    this.dependsOnVariables = true;
    const { variableValues } = this.#operation;
    const isSkipped = getDirectiveValues(GraphQLSkipDirective, node, variableValues)?.if === true;
    return !isSkipped && getDirectiveValues(GraphQLIncludeDirective, node, variableValues)?.if !== false;
  }
}
