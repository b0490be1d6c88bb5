/*
 * Exports an event to a file and imports such a file as a new draft event. Both mutations look up
 * the event or company from the request context before they check the path, then leave the file
 * work to the archives object. Its errors pass through fileError and reach the caller as refusals.
 */
import { isAbsolute } from 'node:path';
import { EVENT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { Resolvers } from '../generated/resolvers';
import { Refusal, type RefusalReason } from '../refusals';
import { TOO_LARGE } from '../storage/eventArchive';
import { companyOf, eventOf } from './backendContext';

/** The page gets the path from a native dialog, but a request could contain any path. */
function checkPath(path: string) {
  if (!isAbsolute(path) || !path.toLowerCase().endsWith('.tar.gz')) {
    throw new Refusal('An exported event is a file whose name ends in ".tar.gz".');
  }
}

function fileError(error: unknown): Refusal {
  const code = (error as NodeJS.ErrnoException).code ?? 'unknown error';
  const reasons: Record<string, RefusalReason> = {
    ENOENT: 'The file or folder was not found.',
    EACCES: 'TVK has no permission to open the file.',
    EPERM: 'TVK has no permission to open the file.',
    ENOSPC: 'The disk is full.',
    [TOO_LARGE]: 'The event is too large to export.',
  };
  // A code outside the table gives the general message and is passed along with it.
  return new Refusal(reasons[code] ?? 'The file could not be used ("{{name}}").', code);
}

export const eventFileResolvers: Resolvers = {
  Mutation: {
    exportEventToFile: async (_root, { event_token, file_path, new_event_name }, context) => {
      const store = eventOf(context, event_token);
      checkPath(file_path);
      // A new name of only spaces trims to an empty string and falls back to the event's name,
      // then to its token.
      const name = new_event_name?.trim() || store.event.name || event_token;
      // The archive call receives a token and not this store, so pending classification has to be
      // finished before it starts.
      await context.backend.timing.whenClassified(store);
      const { manifest, size } = await context.backend.archives
        .do('writeFile', { event_token, name, path: file_path })
        .catch((error: unknown) => {
          throw fileError(error);
        });
      return { path: file_path, size_bytes: size, manifest: JSON.stringify(manifest) };
    },

    importEventFromFile: async (_root, { file_path }, context) => {
      const company_api_token = companyOf(context, null);
      checkPath(file_path);
      const own = { company_api_token, status: EVENT_STATUS.DRAFT };
      const added = await context.backend.archives
        .add('readFile', { path: file_path }, own)
        .catch((error: unknown) => {
          throw fileError(error);
        });
      // Unrecognised content arrives here as an empty result, while file errors were already
      // thrown above.
      if (!added) throw new Refusal('This file is not an exported event.');
      const { event, counts } = added;
      return { description: 'SUCCESS', event_token: event.event_token, warnings: [], counts };
    },
  },
};
