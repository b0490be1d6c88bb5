import { expect, test } from 'vitest';
import { backendResolvers } from '../resolvers/backendResolvers';
import { segmentResolvers } from '../resolvers/segments';
import { buildBackendSchema } from './schema';

test('every field of the schema has a resolver, and the error for a missing one names the field', () => {
  expect(() => buildBackendSchema(backendResolvers)).not.toThrow();
  const withoutSegments = backendResolvers.filter((part) => part !== segmentResolvers);
  expect(() => buildBackendSchema(withoutSegments)).toThrow(/"\w*Segment\w*" of the schema has no resolver/);
});
