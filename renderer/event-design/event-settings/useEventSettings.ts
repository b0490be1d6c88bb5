/*
 * Combines the stored configuration of one event with the operator's unsaved edits and returns the
 * resulting form together with the actions on it. The edits live in the state of the tab and the
 * stored values in the Apollo query, so `form` is worked out again on each render. `save` and
 * `applyStyle` both go through `run`, which sets `work` and turns a thrown error into a toast. A
 * save sends the form, reloads the stored values and only then drops the edits it has covered.
 */
import { useApolloClient, useQuery } from '@apollo/client/react';
import { useState } from 'react';
import {
  ApplyParticipantDataStyleToParticipantsDocument,
  GetEventConfigurationDocument,
  GetRacesListDocument,
} from '../../data/generated/graphql';
import { refreshPublicationSoon } from '../../data/publication/publicationRefresh';
import { useSaveEventConfiguration } from '../../data/useSaveEventConfiguration';
import { useTabValue } from '../../tabs/useTabValue';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { usePublishEvent } from '../publish-event/usePublishEvent';
import { refetchParticipants } from '../refetchParticipants';
import { buildEventInfoInput, buildParticipantDataStyle } from './eventInfoInput';
import {
  editedSettingsForm,
  readStyleResult,
  settingsErrors,
  withoutSaved,
  type SettingsEdits,
  type SettingsErrors,
} from './eventSettingsModel';

/**
 * One shared constant, so the default value and the reset after publishing are the same object.
 */
const noEdits: SettingsEdits = {};

/** The operator's unsaved edits are kept while the tab is open. */
export function useEventSettings(event_token: string, tabId: string) {
  const client = useApolloClient();
  const read = useQuery(GetEventConfigurationDocument, {
    variables: { event_token },
    fetchPolicy: 'network-only',
  });
  const races = useQuery(GetRacesListDocument, {
    variables: { event_token, include_all: false },
    fetchPolicy: 'cache-and-network',
  });
  const configuration = useSaveEventConfiguration();
  const [edits, updateEdits] = useTabValue(tabId, 'edits', noEdits);
  const [errors, setErrors] = useState<SettingsErrors>({});
  const [work, setWork] = useState<'saving' | 'applying' | null>(null);

  // Stays null until a first answer has arrived. `canSave` and `hasFailed` both depend on this.
  const stored = (read.data ?? read.previousData)?.getEventConfiguration ?? null;
  // Both outcomes resolve to undefined, so a failed refetch cannot make `save` report an error
  // after the settings were stored.
  const reload = () =>
    read.refetch().then(
      () => undefined,
      () => undefined,
    );
  // Runs only if the new status was also saved after publishing.
  const publishing = usePublishEvent(event_token, stored?.status ?? undefined, () => {
    showSuccessToast('Event settings saved');
    updateEdits(() => noEdits);
  });
  const form = editedSettingsForm(stored, edits, publishing.isPublished);

  function change(changes: SettingsEdits): void {
    updateEdits((before) => ({ ...before, ...changes }));
    // Blanks the errors of the changed fields only. The other messages stay until the next save
    // checks the whole form again.
    setErrors((before) => ({
      ...before,
      ...Object.fromEntries(Object.keys(changes).map((name) => [name, ''])),
    }));
  }

  async function save(): Promise<void> {
    const found = settingsErrors(form);
    setErrors(found);
    const [problem] = Object.values(found);
    if (problem) return showErrorToast(problem);
    // A refused save ends here with the edits still in place, so the operator can try again.
    if (!(await configuration.save(event_token, buildEventInfoInput(form)))) return;

    showSuccessToast('Event settings saved');
    if (stored?.status === 'PUBLISHED') refreshPublicationSoon(client, event_token);
    // If the edits were dropped earlier, the fields would briefly show the old values.
    await reload();
    // The updater receives the edits as they are now, including those typed during the two awaits
    // above.
    updateEdits((present) => withoutSaved(present, form));
  }

  // The mutation carries only the event token and no style, so the style has to be stored first.
  async function applyStyle(): Promise<void> {
    const participant_data_style = buildParticipantDataStyle(form);
    if (!(await configuration.save(event_token, { participant_data_style }))) return;
    const mutation = ApplyParticipantDataStyleToParticipantsDocument;
    const { data } = await client.mutate({ mutation, variables: { event_token } });
    // If the answer holds no readable counts, the toast is shown without numbers.
    const counts = readStyleResult(data?.applyParticipantDataStyleToParticipants);
    if (counts)
      showSuccessToast(
        'Data style applied. Updated: {{updated}}. Unchanged: {{unchanged}}',
        undefined,
        counts,
      );
    else showSuccessToast('Participant data style applied');
    refetchParticipants(client, event_token);
  }

  // `finally` also clears `work` after a failure. Otherwise `canSave` would stay false.
  function run(name: NonNullable<typeof work>, action: () => Promise<void>): void {
    setWork(name);
    void action()
      .catch(showErrorToast)
      .finally(() => setWork(null));
  }

  return {
    stored,
    hasFailed: stored === null && read.error !== undefined,
    reload,
    raceCount: races.data?.getRacesList?.length ?? 0,
    form,
    errors,
    change,
    publishing,
    work,
    /** Saving an empty form would clear the stored settings. */
    canSave: stored !== null && work === null,
    save: () => run('saving', save),
    applyStyle: () => run('applying', applyStyle),
  };
}

export type EventSettings = ReturnType<typeof useEventSettings>;
