/*
 * Joins the cloud's schema with the backend's and decides who answers an operation. The
 * constructor attaches the cloud's resolvers and notes their field names. For each request,
 * contextOf must run first, because read needs the caller's company to decide whether the
 * operation is passed on.
 */
import {
  buildSchema,
  getOperationAST,
  GraphQLError,
  parse,
  type GraphQLFieldResolver,
  type GraphQLObjectType,
  type GraphQLSchema,
} from 'graphql';
import type { Cloud } from '../cloudService';
import type { Operation } from '../proxy/backendProxy';
import { isPassedOn } from '../proxy/proxyRules';
import type { CloudContext, CloudResolvers } from '../accounts/cloudContext';

/**
 * The schema texts are imported when the program is built, so a new .graphql file in these folders
 * joins the schema without being listed here.
 */
const schemaFiles = import.meta.glob<string>(['../*/*.graphql', '../../backend/schema/*.graphql'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

/** The page's longest document has far fewer tokens than this. */
const MAX_TOKENS = 10_000;

function refuse(): never {
  throw new GraphQLError('NotAuthorized');
}

/** Shared by the HTTP requests and the sockets of the cloud's GraphQL service. */
export class CloudApi {
  readonly schema: GraphQLSchema = buildSchema(Object.values(schemaFiles).join('\n'), { noLocation: true });
  /**
   * Holds names only, without their kind, so a query and a mutation of the same name would count
   * as one.
   */
  readonly #ownFields = new Set<string>();

  constructor(
    resolvers: CloudResolvers[],
    private readonly cloud: Cloud,
  ) {
    for (const kind of ['Query', 'Mutation', 'Subscription'] as const) {
      const fields = (this.schema.getType(kind) as GraphQLObjectType<unknown, CloudContext>).getFields();
      // If two services define the same field, the later one in the list wins.
      const own = new Map(resolvers.flatMap((part) => Object.entries(part[kind] ?? {})));
      for (const [name, field] of Object.entries(fields)) {
        if (own.has(name)) this.#ownFields.add(name);
        // A field without a resolver here refuses with an error. Without this, GraphQL's default
        // resolver would quietly answer null.
        const resolve = (own.get(name) ?? refuse) as GraphQLFieldResolver<unknown, CloudContext>;
        // Topics deliver each message as the argument array of an emitter event, so the
        // subscription's resolver takes out its first element.
        if (kind !== 'Subscription') field.resolve = resolve;
        else Object.assign(field, { subscribe: resolve, resolve: ([message]: unknown[]) => message });
      }
    }
  }

  /**
   * Does not reject unknown callers: without a valid token, caller and company are null, and the
   * resolvers must decide what that permits.
   */
  async contextOf(idToken: unknown, publicKey: unknown): Promise<CloudContext> {
    const { tokens, accounts, settings } = this.cloud;
    const token = typeof idToken === 'string' ? idToken : '';
    const caller = await tokens.verifyIdToken(token);
    const keys = [settings.cloudApi.apiKey, settings.publicScreens.apiKey];
    return {
      caller,
      idToken: token,
      company: (caller && accounts.find(caller.userId)?.company_api_token) ?? null,
      hasPublicKey: keys.some((key) => key !== '' && key === publicKey),
    };
  }

  /** Also decides whether the backend has to answer the operation. Returns null if parsing fails. */
  read(text: string, context: CloudContext) {
    try {
      const { query, operationName, variables } = JSON.parse(text) as Operation;
      const document = parse(query, { maxTokens: MAX_TOKENS, noLocation: true });
      // Finds nothing if the document has several operations and no name selects one, and then the
      // result is null as for unreadable text.
      const definition = getOperationAST(document, operationName);
      if (!definition) return null;
      const isForBackend = isPassedOn(definition, context, (field) => this.#ownFields.has(field));
      return { operation: { query, operationName, variables }, document, isForBackend };
    } catch {
      return null;
    }
  }
}
