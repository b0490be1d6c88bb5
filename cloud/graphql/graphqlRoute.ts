import { buildSchema, GraphQLError, type GraphQLObjectType } from 'graphql';
import { createHandler } from 'graphql-http';
import type { IncomingMessage } from 'node:http';
import type { Cloud } from '../cloudService';
import { LARGE_BODY, readBody, type Route } from '../server/http';
import type { CloudContext, CloudResolvers } from './cloudContext';

const schemaFiles = import.meta.glob<string>(['../*/*.graphql', '../../backend/schema/*.graphql'], {
  query: '?raw',
  import: 'default',
  eager: true,
});

function refusal(field: string) {
  return () => {
    throw new GraphQLError(`The stand-in for the cloud does not answer "${field}".`);
  };
}

function buildCloudSchema(resolvers: CloudResolvers[]) {
  const schema = buildSchema(Object.values(schemaFiles).join('\n'), { noLocation: true });
  for (const kind of ['Query', 'Mutation'] as const) {
    const fields = (schema.getType(kind) as GraphQLObjectType<unknown, CloudContext>).getFields();
    const own = new Map(resolvers.flatMap((part) => Object.entries(part[kind] ?? {})));
    for (const [name, field] of Object.entries(fields)) {
      const resolve = own.get(name) ?? refusal(name);
      field.resolve = (root, args, context, info) => resolve(root, args as never, context, info);
    }
  }
  return schema;
}

async function contextOf({ headers }: IncomingMessage, cloud: Cloud): Promise<CloudContext> {
  const caller = await cloud.tokens.verifyIdToken(headers.authorization ?? '');
  const { apiKey } = cloud.settings.cloudApi;
  return {
    caller,
    company: (caller && cloud.accounts.find(caller.userId)?.company_api_token) ?? null,
    hasPublicKey: apiKey !== '' && headers['x-api-key'] === apiKey,
  };
}

/** The cloud's GraphQL service, as far as the stand-in goes. */
export function createGraphqlRoute(resolvers: CloudResolvers[], cloud: Cloud): Route {
  const answer = createHandler<null, CloudContext, CloudContext>({
    schema: buildCloudSchema(resolvers),
    context: (request) => request.context,
  });
  return async ({ request, response }) => {
    const context = await contextOf(request, cloud);
    const [body, init] = await answer({
      method: 'POST',
      url: '/graphql',
      headers: { 'content-type': request.headers['content-type'], accept: 'application/json' },
      body: await readBody(request, context.company ? LARGE_BODY : undefined),
      raw: null,
      context,
    });
    response.writeHead(init.status, init.headers);
    response.end(body);
  };
}
