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

/** Cuts a record or list down to what a query selects. */
type Selector = (value: unknown) => unknown;

interface Operation {
  fragments: Record<string, FragmentDefinitionNode>;
  variableValues: Record<string, unknown>;
  /** Anybody but the owner of this profile: personal fields are answered with null. */
  isGuest?: boolean;
}

/** Documents are kept, so their nodes identify what was selected. */
const selectorsOf = {
  account: new WeakMap<FieldNode, Selector>(),
  guest: new WeakMap<FieldNode, Selector>(),
};

const PERSONAL_RECORDS = ['Participant', 'Passing'];

/**
 * Answers a field with its selection. All records here are plain and complete, so a selection is worked out once and
 * then only copies: with thousands of passings in a message, this decides how many readings a second get through.
 */
export function selectFields(
  type: GraphQLOutputType,
  nodes: readonly FieldNode[],
  operation: Operation,
  value: unknown,
): unknown {
  const [node] = nodes as [FieldNode];
  const selectors = operation.isGuest ? selectorsOf.guest : selectorsOf.account;
  const known = selectors.get(node);
  if (known) return known(value);
  const compiler = new Compiler(operation);
  const selector = compiler.selectorOf(
    type,
    nodes.flatMap((each) => each.selectionSet ?? []),
  );
  if (!compiler.dependsOnVariables) selectors.set(node, selector);
  return selector(value);
}

const CHECKED = ['Int', 'Float', 'Boolean'];

/** Numbers, flags and words of a list are checked; a text is answered as it stands. */
function leafSelector(type: GraphQLLeafType): Selector {
  const isText = isScalarType(type) && !CHECKED.includes(type.name);
  if (!isText) return (value) => type.serialize(value);
  return (value) => (typeof value === 'string' ? value : type.serialize(value));
}

class Compiler {
  readonly #operation: Operation;
  /** Set when a directive decided what is selected. */
  dependsOnVariables = false;

  constructor(operation: Operation) {
    this.#operation = operation;
  }

  selectorOf(type: GraphQLOutputType, selections: readonly SelectionSetNode[]): Selector {
    const nullable = getNullableType(type);
    const select = this.#presentSelector(nullable, selections);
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
      return (value) => Array.from(value as Iterable<unknown>, selectItem);
    }
    if (isObjectType(type)) return this.#recordSelector(type, selections);
    throw new Error(`${type} is neither a record, a list nor a plain value.`);
  }

  #recordSelector(type: GraphQLObjectType, selections: readonly SelectionSetNode[]): Selector {
    const hidesPersonal = this.#operation.isGuest && PERSONAL_RECORDS.includes(type.name);
    const fields = [...this.#selectedFields(type, selections)].map(([key, nodes]) => {
      const name = (nodes[0] as FieldNode).name.value;
      const field = type.getFields()[name];
      if (!field) return { key, name, isOptional: false, select: () => type.name };
      if (hidesPersonal && PERSONAL_FIELDS.has(name))
        return { key, name, isOptional: true, select: () => null };
      const selected = nodes.flatMap((node) => node.selectionSet ?? []);
      return {
        key,
        name,
        isOptional: !isNonNullType(field.type),
        select: this.selectorOf(field.type, selected),
      };
    });
    // Copying a record with all its fields is twice as fast as adding one field after the other.
    const empty: Record<string, unknown> = Object.fromEntries(fields.map(({ key }) => [key, null]));
    return (value) => {
      const record = { ...empty };
      for (const { key, name, isOptional, select } of fields) {
        const present = (value as Record<string, unknown>)[name];
        if (present != null || !isOptional) record[key] = select(present);
      }
      return record;
    };
  }

  /** The nodes of each field by the name under which it is answered; a fragment is taken once. */
  #selectedFields(
    type: GraphQLObjectType,
    selections: readonly SelectionSetNode[],
    fields = new Map<string, FieldNode[]>(),
    taken = new Set<SelectionSetNode>(),
  ): Map<string, FieldNode[]> {
    for (const selection of selections.flatMap((set) => set.selections)) {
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
      if (taken.has(fragment.selectionSet)) continue;
      this.#selectedFields(type, [fragment.selectionSet], fields, taken.add(fragment.selectionSet));
    }
    return fields;
  }

  #isIncluded(node: SelectionSetNode['selections'][number]): boolean {
    if (!node.directives?.length) return true;
    this.dependsOnVariables = true;
    const { variableValues } = this.#operation;
    const isSkipped = getDirectiveValues(GraphQLSkipDirective, node, variableValues)?.if === true;
    return !isSkipped && getDirectiveValues(GraphQLIncludeDirective, node, variableValues)?.if !== false;
  }
}
