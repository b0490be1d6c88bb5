import { readBody, sendJson, type Route } from '../server/http';
import { PoolError } from './PoolError';
import type { UserPool } from './userPool';

/** All operations have one URL. A header names the operation. */
export function createUserPoolRoute(pool: UserPool): Route {
  return async ({ request, response }) => {
    const name = String(request.headers['x-amz-target']).split('.').pop()!;
    const operation = Object.hasOwn(pool, name) ? pool[name] : undefined;
    if (!operation) return sendJson(response, 400, { __type: 'UnknownOperationException', message: name });

    try {
      const parameters = JSON.parse(await readBody(request)) as Record<string, unknown>;
      sendJson(response, 200, await operation(parameters));
    } catch (error) {
      if (error instanceof PoolError) {
        return sendJson(response, 400, { __type: error.code, message: error.message });
      }
      if (error instanceof SyntaxError) {
        return sendJson(response, 400, {
          __type: 'SerializationException',
          message: 'The body is not JSON.',
        });
      }
      throw error;
    }
  };
}
