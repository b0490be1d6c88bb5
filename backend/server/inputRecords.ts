/*
 * Wraps an input object type in a scalar whose parser first tries one cheap pass over a record and
 * falls back to graphql's full coercion. The field names are sorted into sets once per type, so a
 * record that passes costs one loop and no copy.
 */
import {
  coerceInputValue,
  getNullableType,
  GraphQLScalarType,
  isNonNullType,
  isScalarType,
  type GraphQLInputField,
  type GraphQLInputObjectType,
} from 'graphql';
import { isRecord } from '../../renderer/domain/formats/isRecord';

const NON_TEXT_TYPES = ['Int', 'Float', 'Boolean'];

/**
 * Returns a type that checks records faster, because imports send hundreds of thousands of them. A record that contains
 * only strings is used unchanged.
 */
export function inputRecord(type: GraphQLInputObjectType): GraphQLScalarType {
  const fields = Object.values(type.getFields());
  const texts = new Set(fields.filter(isTextField).map(({ name }) => name));
  const required = fields.filter((field) => isNonNullType(field.type)).map(({ name }) => name);
  // Filling in a default would change the record, so a single default rules out the shortcut for
  // the whole type.
  const hasDefaults = fields.some((field) => field.defaultValue !== undefined);

  function hasOnlyTexts(value: unknown): boolean {
    if (!isRecord(value)) return false;
    for (const name in value) {
      if (!texts.has(name) || (typeof value[name] !== 'string' && value[name] !== null)) return false;
    }
    // The loop sees only names that are present and lets null through, so a missing or null
    // required field is caught here.
    return required.every((name) => typeof value[name] === 'string');
  }

  return new GraphQLScalarType({
    name: type.name,
    parseValue: (value) => (!hasDefaults && hasOnlyTexts(value) ? value : coerceInputValue(value, type)),
  });
}

function isTextField({ type }: GraphQLInputField): boolean {
  const nullable = getNullableType(type);
  return isScalarType(nullable) && !NON_TEXT_TYPES.includes(nullable.name);
}
