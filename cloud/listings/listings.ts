import { GraphQLError } from 'graphql';
import { readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import type { Cloud, CloudService } from '../cloudService';
import { sendJson } from '../server/http';

const MAX_FILE_BYTES = 2 * 1024 * 1024;

/** News, releases and predefined age groups. Each list comes from a file, and is empty if the file is missing. */
export function createListings({ folder, settings }: Cloud): CloudService {
  async function listIn(name: string): Promise<unknown[]> {
    const file = join(folder, name);
    const found = await stat(file).catch(() => null);
    if (!found) return [];
    const list: unknown = found.size <= MAX_FILE_BYTES && JSON.parse(await readFile(file, 'utf8'));
    if (!Array.isArray(list)) throw new GraphQLError(`The file "${name}" is too large, or holds no list.`);
    return list as unknown[];
  }

  return {
    routes: {
      [`GET ${new URL(settings.updates.apiUrl).pathname}`]: async ({ response }) =>
        sendJson(response, 200, await listIn('releases.json')),
    },
    resolvers: {
      Query: {
        getPublishedTvkNews: async (_root, { limit }: { limit?: number | null }) =>
          (await listIn('news.json')).slice(0, limit ?? undefined),
        getCloudAgeGroupsGroupsList(
          _root,
          { company_api_token }: { company_api_token: string },
          { company },
        ) {
          if (company !== company_api_token) throw new GraphQLError('NotAuthorized');
          return listIn('age-groups.json');
        },
      },
    },
  };
}
