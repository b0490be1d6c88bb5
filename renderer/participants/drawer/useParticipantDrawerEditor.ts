/*
 * Joins what the drawer's sections need into one editor: the participant's data, the form with its
 * unsaved edits, the direct changes such as status or deletion, and the open section and dialog.
 * It also reports to the outside: the dirty flag goes to the drawer's provider, and the save
 * function goes to the guard, which calls it when the operator chooses Save.
 */
import { useEffect, useState } from 'react';
import type { Participant } from '../../domain/generated/records';
import { useLatest } from '../../grids/state/useLatest';
import { useUnsavedParticipantChanges } from '../../tabs/unsavedParticipantChanges';
import type { ParticipantEdits } from '../participant-record/participantForm';
import type { ParticipantDialog } from '../participant-record/ParticipantRecordDialogs';
import { useParticipantChanges } from '../participant-record/useParticipantChanges';
import { useParticipantForm } from '../participant-record/useParticipantForm';
import { useParticipantReads } from '../participant-record/useParticipantReads';
import { DRAWER_GUARD_ID, useParticipantDrawer } from './ParticipantDrawerProvider';

export type DrawerSection = 'details' | 'race' | 'passings';

export interface DrawerParticipant {
  eventToken: string;
  participantToken: string;
  participantPreview: Participant | null;
}

export function useParticipantDrawerEditor(input: DrawerParticipant) {
  const { setDirty, closeAfterDelete } = useParticipantDrawer();
  const guard = useUnsavedParticipantChanges();
  const event_token = input.eventToken;
  const [activeSection, setActiveSection] = useState<DrawerSection>('details');
  const reads = useParticipantReads({
    event_token,
    participant_token: input.participantToken,
    preview: input.participantPreview,
    isRaceInSight: activeSection === 'race',
  });
  // Held here and handed to the form, so edits outlast a switch between sections.
  const [edits, setEdits] = useState<ParticipantEdits>({});
  const [dialog, openDialog] = useState<ParticipantDialog>(null);
  const form = useParticipantForm({
    event_token,
    participant: reads.record,
    edits,
    setEdits,
    refreshRace: reads.refreshRace,
  });
  const changes = useParticipantChanges({
    event_token,
    participant: reads.participant,
    refreshRace: reads.refreshRace,
    followChange: reads.followChange,
    onDeleted: closeAfterDelete,
  });

  // Returns false on failure, which makes the guard keep its dialog and the participant open.
  async function save(): Promise<boolean> {
    const isSaved = await form.save();
    // Only the details section shows the errors.
    if (!isSaved) setActiveSection('details');
    return isSaved;
  }

  const { isDirty, isReady: ready } = form;
  // The provider needs the flag in its own state, because it decides there whether leaving must
  // ask.
  useEffect(() => setDirty(isDirty), [isDirty, setDirty]);
  // `save` is a new function on each render. Through the ref, the guard calls the current one, and
  // the effect below need not register again every time.
  const latestSave = useLatest(save);
  // What `register` returns becomes the effect's cleanup. Without a guard, nothing is registered.
  useEffect(
    () => guard?.register(DRAWER_GUARD_ID, { ready, hasEdits: isDirty, save: () => latestSave.current() }),
    [guard, ready, isDirty, latestSave],
  );

  // `form` is the whole result of `useParticipantForm`, so the field values are found at
  // `editor.form.form`.
  return { ...reads, activeSection, setActiveSection, form, save, changes, dialog, openDialog };
}

export type ParticipantDrawerEditor = ReturnType<typeof useParticipantDrawerEditor>;
