/*
 * Checks that building the schema fails if a field has lost its resolver, and that the schema text
 * stays within one-byte characters.
 */
import { expect, test } from 'vitest';
import { backendResolvers } from '../resolvers/backendResolvers';
import { segmentResolvers } from '../resolvers/segments';
import { schemaText } from '../storage/schemaText';
import { buildBackendSchema } from './schema';

test('requires a resolver for every field of the schema', () => {
  expect(() => buildBackendSchema(backendResolvers)).not.toThrow();
  const withoutSegments = backendResolvers.filter((part) => part !== segmentResolvers);
  expect(() => buildBackendSchema(withoutSegments)).toThrow(/"\w*Segment\w*" of the schema has no resolver/);
});

test('uses no characters in the schema that would slow down every request', () => {
  // One character above U+00FF makes V8 store the whole string with two bytes per character.
  expect(schemaText.match(/[^\u0000-\u00ff]/g)).toBeNull();
});
