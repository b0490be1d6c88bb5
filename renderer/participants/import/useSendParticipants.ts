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

/** Each slice is stored in one go, and the readings of a running race wait for it. */
const PARTICIPANT_IMPORT_BATCH_SIZE = 1000;

const hasTakenChip = (row: ImportedRow) => typeof row === 'object' && row.reason === 'TAKEN_CHIP';

/**
 * Takes those out of the summaries whose chip was still another's, and answers their bibs. He may get a new one in a
 * later slice: sent once more together, they can exchange their chips as in a single list.
 */
function takeRowsWithTakenChips(summaries: ParticipantImportSummary[]): Set<unknown> {
  const rows = summaries.flatMap(({ not_imported }) => not_imported.filter(hasTakenChip));
  for (const summary of summaries)
    summary.not_imported = summary.not_imported.filter((row) => !hasTakenChip(row));
  return new Set(rows.map((row) => (typeof row === 'object' ? row.bib : row)));
}

/** Sends a list, slice after slice. It goes on and tells its outcome also when the wizard was closed meanwhile. */
export function useSendParticipants(event_token: string) {
  const client = useApolloClient();
  const { setImportParticipantsNotificationPayload } = useNotification();
  const [progress, setProgress] = useState<{ processed: number; total: number } | null>(null);

  /** False: it broke off, and the operator has been told why and how far it came. */
  async function send({ unique, duplicated }: ImportList, race_token: string | null): Promise<boolean> {
    const total = unique.length;
    const summaries: ParticipantImportSummary[] = [];
    let isAccepted = false;
    let processed = 0;

    async function sendSlice(participants: ImportList['unique'], isLast: boolean) {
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
        await sendSlice(participants, processed + participants.length === total);
        processed += participants.length;
      }
      const waiting = summaries.length > 1 ? takeRowsWithTakenChips(summaries) : new Set();
      const again = unique.filter(({ bib }) => waiting.has(bib?.trim()));
      processed -= again.length;
      if (again.length > 0) await sendSlice(again, true);
    } catch (error) {
      showErrorToast(error);
      showInfoToast(
        'The import broke off after {{processed}} of {{total}} rows. Those are stored; Import again completes it.',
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

  return { send, progress };
}
