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

/** Types that want more than a text. */
const CHECKED = ['Int', 'Float', 'Boolean'];

/**
 * Takes over the place of an input type. Imports send hundreds of thousands of small records: one that holds nothing
 * but texts is taken as it stands, all others are checked field by field.
 */
export function inputRecord(type: GraphQLInputObjectType): GraphQLScalarType {
  const fields = Object.values(type.getFields());
  const texts = new Set(fields.filter(isTextField).map(({ name }) => name));
  const required = fields.filter((field) => isNonNullType(field.type)).map(({ name }) => name);
  const hasDefaults = fields.some((field) => field.defaultValue !== undefined);

  /** With every required field, and no other than texts. */
  function holdsOnlyTexts(value: unknown): boolean {
    if (!isRecord(value)) return false;
    for (const name in value) {
      if (!texts.has(name) || (typeof value[name] !== 'string' && value[name] !== null)) return false;
    }
    return required.every((name) => typeof value[name] === 'string');
  }

  return new GraphQLScalarType({
    name: type.name,
    parseValue: (value) => (!hasDefaults && holdsOnlyTexts(value) ? value : coerceInputValue(value, type)),
  });
}

function isTextField({ type }: GraphQLInputField): boolean {
  const nullable = getNullableType(type);
  return isScalarType(nullable) && !CHECKED.includes(nullable.name);
}
