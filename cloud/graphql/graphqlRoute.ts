/*
 * Serves GraphQL over HTTP. The route identifies the caller, reads the body and then either hands
 * the operation to the backend or runs it on the cloud's own schema.
 */
import { createHandler } from 'graphql-http';
import type { BackendProxy } from '../proxy/backendProxy';
import { LARGE_BODY, readBody, type Route } from '../server/http';
import type { CloudApi } from './cloudApi';
import type { CloudContext } from '../accounts/cloudContext';

/** Answers the operations that need the cloud's data, and forwards all others to the timing backend. */
export function createGraphqlRoute(api: CloudApi, backend: BackendProxy): Route {
  const execute = createHandler<null, CloudContext, CloudContext>({
    schema: api.schema,
    context: (request) => request.context,
  });
  return async ({ request, response }) => {
    const { headers } = request;
    // The caller must be known before the body is read, because only members of a company may send
    // a large one.
    const context = await api.contextOf(headers.authorization, headers['x-api-key']);
    const text = await readBody(request, context.company ? LARGE_BODY : undefined);
    const parsed = api.read(text, context);
    // Text that could not be parsed gives null and goes on to the handler below, which words the
    // error answer.
    if (parsed?.isForBackend) return backend.passOn(parsed.operation, context, response);

    const [body, init] = await execute({
      method: 'POST',
      url: '/graphql',
      headers: { 'content-type': headers['content-type'], accept: 'application/json' },
      body: text,
      raw: null,
      context,
    });
    response.writeHead(init.status, init.headers);
    response.end(body);
  };
}
