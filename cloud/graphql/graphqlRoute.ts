import { buildSchema, GraphQLError, type GraphQLFieldResolver, type GraphQLObjectType } from 'graphql';
import { createHandler } from 'graphql-http';
import { readBody, type Route } from '../server/http';
import type { PoolTokens } from '../user-pool/tokens';
import type { CloudContext, createAccountResolvers } from './accountResolvers';

const schemaFiles = import.meta.glob<string>(['./*.graphql', '../../backend/schema/*.graphql'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

function refusal(field: string) {
  return () => {
    throw new GraphQLError(`The stand-in for the cloud does not answer "${field}".`);
  };
}

function buildCloudSchema(resolvers: ReturnType<typeof createAccountResolvers>) {
  const schema = buildSchema(Object.values(schemaFiles).join('\n'), { noLocation: true });
  for (const kind of ['Query', 'Mutation'] as const) {
    const fields = (schema.getType(kind) as GraphQLObjectType).getFields();
    const own: Record<string, GraphQLFieldResolver<unknown, CloudContext> | undefined> = resolvers[kind];
    for (const [name, field] of Object.entries(fields)) {
      field.resolve = own[name] ?? refusal(name);
    }
  }
  return schema;
}

/** The cloud's GraphQL service, as far as the stand-in goes. */
export function createGraphqlRoute(
  resolvers: ReturnType<typeof createAccountResolvers>,
  tokens: PoolTokens,
): Route {
  const answer = createHandler<null, CloudContext, CloudContext>({
    schema: buildCloudSchema(resolvers),
    context: (request) => request.context,
  });
  return async ({ request, response }) => {
    const [body, init] = await answer({
      method: 'POST',
      url: '/graphql',
      headers: { 'content-type': request.headers['content-type'], accept: 'application/json' },
      body: await readBody(request),
      raw: null,
      context: { caller: await tokens.verifyIdToken(request.headers.authorization ?? '') },
    });
    response.writeHead(init.status, init.headers);
    response.end(body);
  };
}
