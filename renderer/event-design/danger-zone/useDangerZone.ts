import { useApolloClient, useReactiveVar } from '@apollo/client/react';
import { useState } from 'react';
import { desktopBridge } from '../../data/desktopBridge';
import {
  CloneEventDocument,
  DeleteEventDocument,
  ExportEventToFileDocument,
  GetRaceInfoDocument,
  GetRacesListDocument,
  ResetEventDocument,
} from '../../data/generated/graphql';
import {
  reportLocalRecalculationFinished,
  reportLocalRecalculationStarted,
  reportAfterOpening,
} from '../../data/live/eventDataPreparation';
import { clearPassingStores } from '../../data/live/livePassings';
import { isMutationSuccess, succeeds } from '../../data/mutationResults';
import { credentialsVar } from '../../data/reactiveVars';
import { isDesktopApp } from '../../data/runMode';
import { ddmmyyyyToIsoDate } from '../../domain/formats/dates';
import { errorMessage } from '../../domain/formats/errorMessage';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import type { NewEventDetails } from '../create-event/createEventModel';
import { refetchParticipants } from '../refetchParticipants';
import {
  buildEventArchiveFileName,
  unavailableReason,
  type DangerAction,
  type SettingsEvent,
} from './dangerZoneModel';
import { switchToEvent } from './switchToEvent';

export function useDangerZone({ event_token, stored }: SettingsEvent) {
  const client = useApolloClient();
  const { userType } = useReactiveVar(credentialsVar);
  const [dialog, setDialog] = useState<DangerAction | null>(null);
  const [running, setRunning] = useState<DangerAction | null>(null);
  const variables = { event_token };

  function ask(action: DangerAction): void {
    const reason = unavailableReason(action, {
      isDesktopApp,
      userType,
      isPublished: stored?.status === 'PUBLISHED',
    });
    if (reason) showInfoToast(reason);
    else setDialog(action);
  }

  function run(action: DangerAction, work: Promise<void>, fallbackKey?: string): void {
    setRunning(action);
    void work.catch((error: unknown) => showErrorToast(error, fallbackKey)).finally(() => setRunning(null));
  }

  async function deleteEvent(): Promise<void> {
    if (!(await succeeds(client.mutate({ mutation: DeleteEventDocument, variables }), 'deleteEvent'))) return;
    showSuccessToast('Event deleted!');
    await switchToEvent(null);
  }

  async function resetEvent(): Promise<void> {
    const eventToken = event_token;
    reportLocalRecalculationStarted({ eventToken, stage: 'action_resetting_event' });
    try {
      const answer = (await client.mutate({ mutation: ResetEventDocument, variables })).data?.resetEvent;
      if (!isMutationSuccess(answer)) throw new Error(answer || 'Unable to reset event');
    } catch (error) {
      const failure = { stage: 'action_reset_failed', status: 'failed', error: errorMessage(error) } as const;
      reportLocalRecalculationFinished({ eventToken, ...failure });
      throw error;
    }
    if (isDesktopApp) reportLocalRecalculationFinished({ eventToken });
    else reportLocalRecalculationStarted({ eventToken, stage: 'action_reset_queued' });
    clearPassingStores(event_token, null);
    client.refetchQueries({ include: [GetRaceInfoDocument, GetRacesListDocument] }).catch(() => {});
    refetchParticipants(client, event_token);
    setDialog(null);
  }

  async function cloneEvent(details: NewEventDetails, copy_participants: boolean): Promise<void> {
    const event = {
      name: details.eventName,
      edition: details.eventEdition || null,
      start_date: ddmmyyyyToIsoDate(details.eventDate),
    };
    const request = { mutation: CloneEventDocument, variables: { event_token, event, copy_participants } };
    const eventToken = (await client.mutate(request)).data?.cloneEvent;
    if (!eventToken) throw new Error();
    showSuccessToast('Event cloned!');
    setDialog(null);
    reportAfterOpening(eventToken, 'action_clone_queued');
    await switchToEvent(eventToken);
  }

  async function exportEventArchive(new_event_name: string): Promise<void> {
    setDialog(null);
    if (!desktopBridge) throw new Error('This action is available on the Windows and MacOS desktop apps.');
    const file_path = await desktopBridge.selectExportPath(
      buildEventArchiveFileName(new_event_name, event_token),
    );
    if (!file_path) return;
    const request = {
      mutation: ExportEventToFileDocument,
      variables: { event_token, file_path, new_event_name },
    };
    if (!(await client.mutate(request)).data?.exportEventToFile?.path) throw new Error('Export failed');
    showSuccessToast('Export completed');
  }

  return {
    dialog,
    running,
    ask,
    close: () => setDialog(null),
    deleteEvent: () => run('delete', deleteEvent()),
    resetEvent: () => run('reset', resetEvent()),
    cloneEvent: (details: NewEventDetails, withParticipants: boolean) =>
      run('clone', cloneEvent(details, withParticipants)),
    exportEvent: (name: string) => run('export', exportEventArchive(name), 'Export failed'),
  };
}
