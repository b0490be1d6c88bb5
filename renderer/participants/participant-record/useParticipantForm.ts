import { useMemo, useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { Participant } from '../../domain/generated/records';
import { useEventAgeGroups, useEventRaces } from '../../domain/stores/useEventData';
import { normalizeEmailInput, normalizePhoneInput } from '../form/contactFields';
import {
  buildParticipantForm,
  editsOf,
  emptyParticipantForm,
  problemsOfEdits,
  toSavedParticipant,
  withEdits,
  withoutIdleEdits,
  type ParticipantEdits,
  type ParticipantForm,
  type ParticipantProblems,
} from './participantForm';
import { useParticipantSave } from './useParticipantSave';

interface ParticipantFormInput {
  event_token: string;
  participant: Participant | null;
  /** The screen that shows the form stores the edits and decides how long to keep them. */
  edits: ParticipantEdits;
  setEdits: (update: (edits: ParticipantEdits) => ParticipantEdits) => void;
  refreshRace: () => Promise<void>;
}

/**
 * Stores only the edited fields. All other fields show the backend's current values, so saving never undoes a change
 * from another station.
 */
export function useParticipantForm(input: ParticipantFormInput) {
  const { event_token, participant, edits, setEdits, refreshRace } = input;
  const { eventConfig } = useAppConfiguration();
  const { races } = useEventRaces(event_token);
  const { ageGroups } = useEventAgeGroups(event_token);
  const [problems, setProblems] = useState<ParticipantProblems>({});
  const { save: send, isSaving, raceWarning } = useParticipantSave(event_token);
  const customFields = eventConfig?.custom_fields?.filter((label) => label?.trim()) ?? null;

  const lists = useMemo(() => ({ races, ageGroups }), [races, ageGroups]);
  const loaded = useMemo(
    () => (participant ? buildParticipantForm(participant, lists) : emptyParticipantForm),
    [participant, lists],
  );
  const form = useMemo(() => withEdits(loaded, edits), [loaded, edits]);

  function change(changes: Partial<ParticipantForm>): void {
    setEdits((old) => {
      const customValues = { ...old.customFields, ...changes.customFields };
      return withoutIdleEdits({ ...old, ...editsOf(changes, loaded), customFields: customValues }, loaded);
    });
    setProblems((current) =>
      Object.fromEntries(Object.entries(current).filter(([field]) => !(field in changes))),
    );
  }

  function normalizeContact(field: 'email' | 'telephone'): void {
    const normalize = field === 'email' ? normalizeEmailInput : normalizePhoneInput;
    const { normalized, changed } = normalize(form[field]);
    if (changed) change({ [field]: normalized });
  }

  /** Returns false if the edits were not saved. The operator has then been notified. */
  async function save(): Promise<boolean> {
    const { participant_token } = participant ?? {};
    if (!participant || !participant_token) return false;
    const found = problemsOfEdits(form, edits);
    setProblems(found);
    if (Object.keys(found).length > 0) return false;

    const event = { genderMapping: eventConfig?.gender_mapping, customFields };
    const stored = { ...participant, participant_token };
    const isDone = await send(toSavedParticipant(form, loaded, event, stored));
    // Keeps edits made during the save.
    if (isDone) setEdits((current) => withoutIdleEdits(current, form));
    // Changing gender, groups or start time can change ranks, laps and segments.
    if (isDone) void refreshRace();
    return isDone;
  }

  return {
    form,
    problems,
    customFields: customFields ?? [],
    isReady: participant !== null,
    isDirty: Object.keys(edits).length > 0,
    change,
    normalizeContact,
    save,
    isSaving,
    raceWarning,
  };
}

export type ParticipantFormState = ReturnType<typeof useParticipantForm>;
