import { makeExecutableSchema } from '@graphql-tools/schema';
import {
  defaultFieldResolver,
  execute,
  GraphQLError,
  GraphQLScalarType,
  isInputObjectType,
  subscribe,
  type ExecutionArgs,
  type GraphQLFieldResolver,
  type GraphQLObjectType,
  type GraphQLOutputType,
  type GraphQLSchema,
} from 'graphql';
import type { Resolvers } from '../generated/resolvers';
import type { BackendContext } from './backendContext';
import { mayCall } from './callers';
import { inputRecord } from './inputRecords';
import { isLongList, LongList } from './longLists';
import { selectFields } from './selections';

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

/** What a root field answers: already cut down to the selection, so that nothing is left to work out. */
const ANSWER = new GraphQLScalarType({ name: 'Answer', serialize: (value) => value });

/** Everyone may do what `mayCall` says; the answer is cut down to what was selected. */
function answering(kind: string, name: string, type: GraphQLOutputType, resolve: RootResolver): RootResolver {
  return async (source, args, context, info) => {
    if (!mayCall(context.caller, kind, name)) throw new GraphQLError('NotAuthorized');
    const value: unknown = await resolve(source, args, context, info);
    const select = (part: unknown) => selectFields(type, info.fieldNodes, info, part);
    return kind === 'Query' && isLongList(value) ? new LongList(value, select) : select(value);
  };
}

const ROOTS: readonly string[] = ['Query', 'Mutation', 'Subscription'];

export interface BackendSchema {
  /** For checking documents. */
  schema: GraphQLSchema;
  execute(args: ExecutionArgs): ReturnType<typeof execute>;
  subscribe(args: ExecutionArgs): ReturnType<typeof subscribe>;
}

/** Every operation guarded; one without a resolver answers that it isn't there. */
export function buildBackendSchema(resolvers: Resolvers[]): BackendSchema {
  const typeDefs = Object.values(schemaFiles);
  const unused = resolvers.flatMap(Object.keys).find((type) => !ROOTS.includes(type));
  if (unused) throw new Error(`Records are answered as they are: "${unused}" takes no resolvers.`);
  const executed = makeExecutableSchema({ typeDefs, resolvers });
  for (const kind of ROOTS) {
    const fields = (executed.getType(kind) as GraphQLObjectType<unknown, BackendContext>).getFields();
    for (const [name, field] of Object.entries(fields)) {
      if (kind === 'Subscription') {
        const open = field.subscribe ?? refusal(name);
        field.subscribe = (source, args, context, info) => {
          if (!mayCall(context.caller, kind, name)) throw new GraphQLError('NotAuthorized');
          return open(source, args, context, info);
        };
      }
      const resolve = kind === 'Subscription' ? defaultFieldResolver : (field.resolve ?? refusal(name));
      field.resolve = answering(kind, name, field.type, resolve as RootResolver);
      field.type = ANSWER;
    }
  }
  const types = executed.getTypeMap();
  for (const [name, type] of Object.entries(types)) {
    if (isInputObjectType(type)) types[name] = inputRecord(type);
  }
  return {
    schema: makeExecutableSchema({ typeDefs }),
    execute: (args) => execute({ ...args, schema: executed }),
    subscribe: (args) => subscribe({ ...args, schema: executed }),
  };
}
