import { useApolloClient } from '@apollo/client/react';
import { useState } from 'react';
import {
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
  NewParticipantsFromListDocument,
} from '../../data/generated/graphql';
import { useNotification } from '../../data/live/notifications/NotificationProvider';
import {
  parseParticipantImportResult,
  type ImportedRow,
  type ParticipantImportSummary,
} from '../../data/live/notifications/participantImportResult';
import { showErrorToast, showInfoToast } from '../../ui/toasts/toasts';
import type { ImportList } from './importParticipants';

/** Each batch is one transaction, and the readings of a running race have to wait for it. */
const PARTICIPANT_IMPORT_BATCH_SIZE = 1000;

const hasTakenChip = (row: ImportedRow) => typeof row === 'object' && row.reason === 'TAKEN_CHIP';

/**
 * Removes the rows that were refused because of their chip, and returns their bibs. Sending them again together can
 * succeed, because a later batch may have freed the chip, or two participants may exchange their chips.
 */
function removeRowsWithTakenChips(summaries: ParticipantImportSummary[]): Set<unknown> {
  const rows = summaries.flatMap(({ not_imported }) => not_imported.filter(hasTakenChip));
  for (const summary of summaries)
    summary.not_imported = summary.not_imported.filter((row) => !hasTakenChip(row));
  return new Set(rows.map((row) => (typeof row === 'object' ? row.bib : row)));
}

/** The import continues and reports its result even if the wizard is closed. */
export function useSendParticipants(event_token: string) {
  const client = useApolloClient();
  const { setImportParticipantsNotificationPayload } = useNotification();
  const [progress, setProgress] = useState<{ processed: number; total: number } | null>(null);

  /** Returns false if the import failed. The operator has then been notified. */
  async function sendParticipantImport(
    { unique, duplicated }: ImportList,
    race_token: string | null,
  ): Promise<boolean> {
    const total = unique.length;
    const summaries: ParticipantImportSummary[] = [];
    let isAccepted = false;
    let processed = 0;

    async function sendBatch(participants: ImportList['unique'], isLast: boolean) {
      const { data } = await client.mutate({
        mutation: NewParticipantsFromListDocument,
        variables: { event_token, participants, race_token, clean: false },
        fetchPolicy: 'no-cache',
        refetchQueries: isLast
          ? [GetParticipantsRegistrationSummaryDocument, GetParticipantsPageDocument]
          : [],
      });
      const result = parseParticipantImportResult(data?.newParticipantsFromList);
      if (result.status === 'completed') summaries.push(result.summary);
      else isAccepted = true;
    }

    try {
      while (processed < total) {
        setProgress({ processed, total });
        const participants = unique.slice(processed, processed + PARTICIPANT_IMPORT_BATCH_SIZE);
        await sendBatch(participants, processed + participants.length === total);
        processed += participants.length;
      }
      const refusedBibs = summaries.length > 1 ? removeRowsWithTakenChips(summaries) : new Set();
      const resent = unique.filter(({ bib }) => refusedBibs.has(bib?.trim()));
      processed -= resent.length;
      if (resent.length > 0) await sendBatch(resent, true);
    } catch (error) {
      showErrorToast(error);
      showInfoToast(
        'The import stopped after {{processed}} of {{total}} rows, which are saved. Import again to complete it.',
        { processed, total },
      );
      return false;
    } finally {
      setProgress(null);
    }

    const all = (list: keyof ParticipantImportSummary) => summaries.flatMap((summary) => summary[list]);
    if (isAccepted) {
      showInfoToast(
        'Participant import accepted. Results will arrive when processing finishes. Duplicate BIB rows skipped: {{count}}',
        { count: duplicated.length },
      );
    } else {
      setImportParticipantsNotificationPayload({
        imported_new: all('imported_new'),
        updated: all('updated'),
        not_imported: all('not_imported'),
        duplicated: [...duplicated.map((bib) => ({ bib })), ...all('duplicated')],
      });
    }
    return true;
  }

  return { send: sendParticipantImport, progress };
}
