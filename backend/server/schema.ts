/*
 * Combines the schema text and the resolver parts into a schema that can be executed, and keeps an
 * unchanged copy beside it. Each root field is wrapped so that a call passes the permission
 * checks, runs its resolver and has its result reduced to the selected fields in one go. The root
 * fields then count as scalars, so the GraphQL library hands the finished value on instead of
 * resolving nested fields. Documents must therefore be validated against the unchanged copy, while
 * `execute` and `subscribe` put the executable one in its place.
 */
import {
  buildASTSchema,
  defaultFieldResolver,
  execute,
  GraphQLScalarType,
  isInputObjectType,
  isScalarType,
  isSpecifiedScalarType,
  parse,
  subscribe,
  valueFromASTUntyped,
  type ExecutionArgs,
  type GraphQLFieldResolver,
  type GraphQLObjectType,
  type GraphQLOutputType,
  type GraphQLSchema,
} from 'graphql';
import { mayCall } from '../accounts/callers';
import type { Resolvers } from '../generated/resolvers';
import { Refusal } from '../refusals';
import type { BackendContext } from '../resolvers/backendContext';
import { isLongList, LongList } from '../resolvers/longLists';
import { checkRanges } from '../storage/ranges';
import { schemaText } from '../storage/schemaText';
import { inputRecord } from './inputRecords';
import { selectFields } from './selections';

/** Operations that only the cloud service offers. Its stand-in forwards some of them to this backend. */
const CLOUD_ONLY = new Set([
  'cloneEvent',
  'deleteEvent',
  'previewShareEventAsAdmin',
  'shareEventAsAdmin',
  'getEventShareCounts',
  'packSharedEvent',
  'fetchSharedEvents',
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
type RootResolvers = Record<string, RootResolver | undefined>;
type Subscribing = { subscribe?: RootResolver };

/**
 * A field that is not listed above fails at once, while the schema is being built. A listed one
 * gets a resolver that refuses when it is called.
 */
function cloudOnly(field: string): RootResolver {
  if (!CLOUD_ONLY.has(field)) throw new Error(`The field "${field}" of the schema has no resolver.`);
  return () => {
    throw new Refusal('CloudOnly');
  };
}

/** The type of every root field. Its value already contains only the selected fields. */
const ANSWER = new GraphQLScalarType({ name: 'Answer', serialize: (value) => value });

/** Checks the caller's permission, and reduces the result to the selected fields. */
function createResolver(
  kind: string,
  name: string,
  type: GraphQLOutputType,
  resolve: RootResolver,
): RootResolver {
  return async (source, args, context, info) => {
    // The refusals come before the event is prepared and the resolver runs, so a refused call
    // causes no reading or writing here.
    if (!mayCall(context.caller, kind, name)) throw new Refusal('NotAuthorized');
    if (CLOUD_ONLY.has(name) && !context.caller.isWeb) throw new Refusal('CloudOnly');
    if (kind === 'Mutation') checkRanges(args);
    const { event_token } = args as { event_token?: unknown };
    // Reading a large event in one step would delay new readings.
    if (kind !== 'Subscription' && typeof event_token === 'string')
      await context.backend.database.prepareEvent(event_token, context.remoteClient !== null);
    const value: unknown = await resolve(source, args, context, info);
    const { fragments, variableValues } = info;
    const operation = {
      fragments,
      variableValues,
      hidesPersonalFields: !context.caller.account?.company_api_token,
    };
    const select = (part: unknown) => selectFields(type, info.fieldNodes, operation, part);
    // A long list is passed on together with its selector, while other values are reduced right
    // here.
    return kind === 'Query' && isLongList(value) ? new LongList(value, select) : select(value);
  };
}

const ROOTS = ['Query', 'Mutation', 'Subscription'] as const satisfies (keyof Resolvers)[];

/** The schema files are validated when the types are generated from them. */
const CHECKED_BY_GENERATOR = { assumeValid: true, assumeValidSDL: true };

export interface BackendSchema {
  schema: GraphQLSchema;
  execute(args: ExecutionArgs): ReturnType<typeof execute>;
  subscribe(args: ExecutionArgs): ReturnType<typeof subscribe>;
}

/** Any other value would be stored, and exported data would not match the schema. */
function acceptOnlyTexts(type: GraphQLScalarType): void {
  type.parseValue = (value) => {
    if (typeof value !== 'string') throw new Refusal('A value of the type "{{name}}" is missing.', type);
    return value;
  };
  // Values written into the document take the same check as variables: a literal 5 arrives as the
  // number 5 and is refused.
  type.parseLiteral = (node, variables) => type.parseValue(valueFromASTUntyped(node, variables));
}

/** Throws an error if an operation has no resolver. */
export function buildBackendSchema(resolvers: Resolvers[]): BackendSchema {
  // Below the root, the library sees only a scalar and would never call a resolver of a record
  // type. Such a resolver is rejected instead of being silently ignored.
  const unused = resolvers.flatMap(Object.keys).find((type) => !ROOTS.some((root) => root === type));
  if (unused) throw new Error(`Records are answered as they are: "${unused}" takes no resolvers.`);
  const definitions = parse(schemaText, { noLocation: true });
  // Each call creates new type objects, so the changes made to the executable schema below do not
  // reach the copy used for validation.
  const build = () => buildASTSchema(definitions, CHECKED_BY_GENERATOR);
  const executableSchema = build();
  for (const kind of ROOTS) {
    const fields = (executableSchema.getType(kind) as GraphQLObjectType<unknown, BackendContext>).getFields();
    // If two parts define the same field, the later part wins.
    const ownResolvers = Object.assign({}, ...resolvers.map((part) => part[kind])) as RootResolvers;
    for (const [name, field] of Object.entries(fields)) {
      if (kind === 'Subscription') {
        const open = (ownResolvers[name] as Subscribing | undefined)?.subscribe ?? cloudOnly(name);
        // This check runs before the stream is opened. The resolver from `createResolver` checks
        // again for each event that is delivered.
        field.subscribe = (source, args, context, info) => {
          if (!mayCall(context.caller, kind, name)) throw new Refusal('NotAuthorized');
          return open(source, args, context, info);
        };
      }
      // Each published event becomes the source of a subscription field, and the default resolver
      // takes the property with the field's name from it.
      const resolve =
        kind === 'Subscription' ? defaultFieldResolver : (ownResolvers[name] ?? cloudOnly(name));
      // The real type must be handed over before the next line replaces it, because the selection
      // is compiled from it.
      field.resolve = createResolver(kind, name, field.type, resolve);
      field.type = ANSWER;
    }
  }
  const types = executableSchema.getTypeMap();
  for (const [name, type] of Object.entries(types)) {
    // `Json` and the built-in scalars keep their own parsing.
    if (isScalarType(type) && !isSpecifiedScalarType(type) && name !== 'Json') acceptOnlyTexts(type);
    if (isInputObjectType(type)) types[name] = inputRecord(type);
  }
  return {
    schema: build(),
    execute: (args) => execute({ ...args, schema: executableSchema }),
    subscribe: (args) => subscribe({ ...args, schema: executableSchema }),
  };
}
