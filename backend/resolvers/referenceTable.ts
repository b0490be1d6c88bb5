/*
 * Answers queries about the chip references of one event and applies changes to them. The summary,
 * page and by-bib queries filter the store's references here, while the warnings, the listed chips
 * and the change itself are left to participants/referenceTable. The mutation applies its change
 * first and then reprocesses the affected passings if the caller asks for it.
 */
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { clamp } from '../../renderer/domain/rules/clamp';
import type { Resolvers } from '../generated/resolvers';
import { closestBibFirst } from '../readmodels/search';
import {
  applyReferenceChange,
  listedChipsOfOtherBibs,
  referenceWarnings,
} from '../participants/referenceTable';
import { bibKey } from '../storage/bibs';
import type { EventStore } from '../storage/eventStore';
import { wearerNow } from '../timing/readingOwner';
import { eventOf } from './backendContext';

const MAX_PAGE_SIZE = 1000;

const referencesOf = (store: EventStore) => [...store.chipReferences.values()];

export const referenceTableResolvers: Resolvers = {
  Query: {
    getChipBibReferenceSummary: (_root, { event_token }, context) => {
      const store = eventOf(context, event_token);
      return {
        rows: store.chipReferences.size,
        matched_count: referencesOf(store).filter(({ bib }) => store.participantByBib(bib)).length,
        loaded: store.chipReferences.size > 0,
        updated_at: store.event.chip_bib_reference_updated_at,
      };
    },

    getChipBibReferenceTablePage: (_root, { event_token, search, ...page }, context) => {
      const store = eventOf(context, event_token);
      const offset = Math.max(0, page.offset ?? 0);
      // A missing limit gives 100, 0 gives 1 and 5000 gives 1000. The response returns the
      // corrected offset and limit, which can differ from those requested.
      const limit = clamp(page.limit ?? 100, 1, MAX_PAGE_SIZE);
      // Search text, chip codes and bibs all go through chipKey, so they are compared in the same
      // form. If the key is empty, every row matches.
      const text = chipKey(search);
      const found = referencesOf(store).filter(
        ({ chip_code, bib }) => !text || chipKey(chip_code).includes(text) || chipKey(bib).includes(text),
      );
      // Sorting has to come before slicing, or each page would be ordered only within itself. With
      // 250 matches, offset 200 and limit 100, this gives 50 items while total_count stays 250.
      const items = closestBibFirst(found, search)
        .slice(offset, offset + limit)
        .map((row) => ({ ...row, participant_matched: store.participantByBib(row.bib) !== undefined }));
      return { items, total_count: found.length, offset, limit };
    },

    // Chips that the participant has replaced no longer count for them.
    getChipBibReferencesByBib: (_root, { event_token, bib }, context) => {
      const store = eventOf(context, event_token);
      const participant = store.participantByBib(bib.trim());
      // If no participant has this bib, the second filter keeps every row, because there is no
      // wearer to compare with.
      return referencesOf(store)
        .filter((row) => bibKey(row.bib) === bibKey(bib.trim()))
        .filter((row) => !participant || wearerNow(store, row.chip_code) === participant);
    },

    getChipBibReferenceWarnings: (_root, { event_token, references }, context) =>
      referenceWarnings(eventOf(context, event_token), references),

    getListedChipsOfOtherBibs: (_root, { event_token, listed }, context) =>
      listedChipsOfOtherBibs(eventOf(context, event_token), listed),
  },
  Mutation: {
    applyChipBibReferenceMutation: async (_root, { event_token, operation, ...sent }, context) => {
      const store = eventOf(context, event_token);
      // Null entries become an empty row or an empty id instead of being dropped, so the remaining
      // entries keep their positions in the list.
      const { preview, readings, moved } = await applyReferenceChange(context.backend, store, {
        operation,
        references: sent.references?.map((row) => row ?? {}),
        reference_ids: sent.reference_ids?.map((id) => id ?? ''),
      });
      // The count covers all affected readings if they are reprocessed below, and otherwise only
      // those in moved.
      const reprocessed = sent.reprocess_affected_passings ? readings : moved;
      if (sent.reprocess_affected_passings)
        await context.backend.timing.reprocess(store, readings, { keepsDecisions: true });
      return {
        success: preview.valid,
        description: preview.valid ? 'SUCCESS' : 'ERROR',
        reprocessed_passings_count: reprocessed.length,
        preview,
      };
    },
  },
};
