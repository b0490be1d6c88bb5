import { makeExecutableSchema } from '@graphql-tools/schema';
import { GraphQLError, type GraphQLFieldResolver, type GraphQLObjectType, type GraphQLSchema } from 'graphql';
import type { Resolvers } from '../generated/resolvers';
import type { BackendContext } from './backendContext';
import { mayCall } from './callers';

const schemaFiles = import.meta.glob<string>('../schema/*.graphql', {
  query: '?raw',
  import: 'default',
  eager: true,
});

/** Operations that only the cloud service answers. */
const CLOUD_ONLY = new Set([
  'cloneEvent',
  'deleteEvent',
  'previewShareEventAsAdmin',
  'shareEventAsAdmin',
  'requestChipBibReferenceImportUpload',
  'commitChipBibReferenceImport',
  'getChipBibReferenceImportStatus',
  'getEventMaintenanceStatus',
  'getSyncActivity',
  'syncActivityUpdated',
  'getScreensSnapshot',
  'screensSnapshotUpdated',
]);

type RootResolver = GraphQLFieldResolver<unknown, BackendContext>;

function refusal(field: string): RootResolver {
  const message = CLOUD_ONLY.has(field) ? 'CloudOnly' : `"${field}" is not available yet.`;
  return () => {
    throw new GraphQLError(message);
  };
}

/** The schema with every operation guarded; one without a resolver answers that it isn't there. */
export function buildBackendSchema(resolvers: Resolvers[]): GraphQLSchema {
  const schema = makeExecutableSchema({ typeDefs: Object.values(schemaFiles), resolvers });
  for (const kind of ['Query', 'Mutation', 'Subscription'] as const) {
    const fields = (schema.getType(kind) as GraphQLObjectType<unknown, BackendContext>).getFields();
    for (const [name, field] of Object.entries(fields)) {
      const guarded =
        (resolve: RootResolver): RootResolver =>
        (source, args, context, info) => {
          if (!mayCall(context.caller, kind, name)) throw new GraphQLError('NotAuthorized');
          return resolve(source, args, context, info);
        };
      if (kind === 'Subscription') field.subscribe = guarded(field.subscribe ?? refusal(name));
      else field.resolve = guarded(field.resolve ?? refusal(name));
    }
  }
  return schema;
}
