import { useEffect, useState } from 'react';
import { uiStateVar, type UiState } from '../../data/reactiveVars';
import { useLatest } from '../../grids/state/useLatest';
import { uiOperations, useUiState } from '../../tabs/uiState';
import { participantGuardId, useUnsavedParticipantChanges } from '../../tabs/unsavedParticipantChanges';
import { participantTabLabel } from '../openParticipant';
import type { ParticipantEdits } from '../participant-record/participantForm';
import type { ParticipantDialog } from '../participant-record/ParticipantRecordDialogs';
import { useParticipantChanges } from '../participant-record/useParticipantChanges';
import { useParticipantForm } from '../participant-record/useParticipantForm';
import { useParticipantReads } from '../participant-record/useParticipantReads';

export interface ParticipantEditorProps {
  event_token: string;
  tabId: string;
  participant_token: string;
}

const noEdits: ParticipantEdits = {};

function keptEdits({ activeTabsData }: UiState, tabId: string): ParticipantEdits {
  const kept = activeTabsData.find((data) => data.tabId === tabId)?.values.participantEdits;
  return (kept as ParticipantEdits | undefined) ?? noEdits;
}

/** Unsaved edits are kept until the tab is closed. */
export function useParticipantEditor({ event_token, tabId, participant_token }: ParticipantEditorProps) {
  const guard = useUnsavedParticipantChanges();
  const reads = useParticipantReads({ event_token, participant_token, isRaceInSight: true });
  const [dialog, openDialog] = useState<ParticipantDialog>(null);
  const edits = useUiState((ui) => keptEdits(ui, tabId));

  function setEdits(update: (edits: ParticipantEdits) => ParticipantEdits): void {
    const participantEdits = update(keptEdits(uiStateVar(), tabId));
    const hasUnsavedParticipantChanges = Object.keys(participantEdits).length > 0;
    uiOperations.setActiveTabsData({ tabId, values: { participantEdits, hasUnsavedParticipantChanges } });
  }

  function closeOwnTab(): void {
    const own = uiStateVar().activeTabs.find((tab) => tab.tabId === tabId);
    if (own) uiOperations.closeTab(own.tabIndex);
  }

  const form = useParticipantForm({
    event_token,
    participant: reads.record,
    edits,
    setEdits,
    refreshRace: reads.refreshRace,
  });
  const changes = useParticipantChanges({
    event_token,
    participant: reads.record,
    refreshRace: reads.refreshRace,
    followChange: reads.followChange,
    onDeleted: closeOwnTab,
  });

  const tabLabel = reads.record && participantTabLabel(reads.record);
  useEffect(() => {
    if (tabLabel) uiOperations.renameTab(tabId, tabLabel);
  }, [tabId, tabLabel]);

  const { isReady: ready, isDirty: hasEdits } = form;
  const latestForm = useLatest(form);
  useEffect(
    () =>
      guard?.register(participantGuardId(event_token, tabId), {
        ready,
        hasEdits,
        save: () => latestForm.current.save(),
      }),
    [guard, event_token, tabId, ready, hasEdits, latestForm],
  );

  return { ...reads, event_token, form, changes, dialog, openDialog };
}

export type ParticipantEditorData = ReturnType<typeof useParticipantEditor>;
