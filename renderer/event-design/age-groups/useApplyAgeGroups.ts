/*
 * Starts the assignment of age groups to participants and tells whether it is still running. A
 * report in the answer is stored and the participants are fetched again. A plain success means the
 * work continues in the background, so the hook waits until the notification context holds a
 * different report or the time limit passes.
 */
import { useApolloClient, useMutation } from '@apollo/client/react';
import { useEffect, useState } from 'react';
import { ApplyAgeGroupsToParticipantsDocument } from '../../data/generated/graphql';
import { useNotification } from '../../data/live/notifications/NotificationProvider';
import { mutationResult, isMutationSuccess, parseJsonObject } from '../../data/mutationResults';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { refetchParticipants } from '../refetchParticipants';

/** Maximum time to wait for the report if the assignment runs in the background. */
const AGE_GROUP_APPLY_WAIT_MS = 300_000;

/** The report is either in the response, or the cloud sends it later. */
export function useApplyAgeGroups(event_token: string) {
  const client = useApolloClient();
  const {
    ageGroupNotificationPayload: report,
    setAgeGroupNotificationPayload,
    openAgeGroupReport,
  } = useNotification();
  const [send, { loading }] = useMutation(ApplyAgeGroupsToParticipantsDocument);
  // Remembers the report that was present at the start, so that a later one can be told apart from
  // it.
  const [waiting, setWaiting] = useState<{ lastReport: unknown } | null>(null);

  useEffect(() => {
    if (!waiting) return;
    // Without this limit the button state would stay busy if no report arrived. A new waiting
    // object clears the old timer and starts another.
    const timer = setTimeout(() => setWaiting(null), AGE_GROUP_APPLY_WAIT_MS);
    return () => clearTimeout(timer);
  }, [waiting]);

  // Looks for a report first, then for a plain success, and shows any other defined answer as an
  // error. An undefined answer adds no message here.
  async function apply(): Promise<void> {
    const answer = await mutationResult(send({ variables: { event_token } }), 'applyAgeGroupsToParticipants');
    const newReport = parseJsonObject<Record<string, unknown>>(answer);
    if (newReport) {
      setAgeGroupNotificationPayload(newReport);
      refetchParticipants(client, event_token);
    } else if (isMutationSuccess(answer)) {
      showSuccessToast('Age groups assignation process started');
      setWaiting({ lastReport: report });
    } else if (answer !== undefined) showErrorToast(answer);
  }

  // Compares by identity, so the arrival of a new report object ends the busy state at once, even
  // though waiting is still set until the timer fires.
  const isApplying = loading || (waiting !== null && waiting.lastReport === report);
  return { apply, isApplying, hasReport: report !== null, openAgeGroupReport };
}
