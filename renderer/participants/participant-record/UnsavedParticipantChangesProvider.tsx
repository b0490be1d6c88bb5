/*
 * Keeps the registered participants in a map, together with at most one open close request.
 * Screens register through the guard, and requestClose either closes at once or opens the
 * question. Discarding runs the callback of the request; saving calls the registered save method
 * and, on success, ends in the same discard step. During a save, further requests and answers are
 * ignored.
 */
import { useEffect, useMemo, useRef, useState, type ReactNode } from 'react';
import { waitForBackendLoss } from '../../data/backendConnection';
import { useLatest } from '../../grids/state/useLatest';
import {
  UnsavedParticipantChangesContext,
  type GuardedParticipant,
  type UnsavedParticipantChanges,
} from '../../tabs/unsavedParticipantChanges';
import { lazyComponent } from '../../ui/lazyComponent';
import { LazyDialog } from '../../ui/LazyScreen';

const UnsavedParticipantChangesDialog = lazyComponent(
  () => import('./UnsavedParticipantChangesDialog'),
  'UnsavedParticipantChangesDialog',
);

interface CloseRequest {
  id: string;
  close: () => void;
  question: string;
}

const CLOSING_QUESTION = 'Save or discard your changes before closing the participant.';

/** Asks before unsaved edits are discarded. All tabs and the drawer share this provider. */
export function UnsavedParticipantChangesProvider({ children }: { children: ReactNode }) {
  const [participants, setParticipants] = useState<ReadonlyMap<string, GuardedParticipant>>(new Map());
  const [request, setRequest] = useState<CloseRequest | null>(null);
  const [saving, setSaving] = useState(false);
  const [failed, setFailed] = useState(false);
  // The ref changes immediately and can be read by the memoized guard, whereas the saving state
  // only updates the dialog with the next render.
  const isSaving = useRef(false);

  // The guard uses only state setters and the ref, so it needs no dependencies and keeps its
  // identity. Registrations therefore do not change the context value.
  const guard = useMemo<UnsavedParticipantChanges>(
    () => ({
      register(id, participant) {
        setParticipants((current) => new Map(current).set(id, participant));
        return () =>
          setParticipants((current) => {
            // Another screen may have registered under the same id.
            if (current.get(id) !== participant) return current;
            return new Map([...current].filter(([other]) => other !== id));
          });
      },
      requestClose(id, close, dirty, question = CLOSING_QUESTION) {
        if (isSaving.current) return;
        if (!dirty) return close();
        setFailed(false);
        setRequest({ id, close, question });
      },
    }),
    [],
  );

  const guarded = request && participants.get(request.id);
  // Lets save use the newest registration of the participant.
  const latest = useLatest(guarded);

  function cancel(): void {
    if (isSaving.current) return;
    setRequest(null);
    setFailed(false);
  }

  function discard(): void {
    if (isSaving.current) return;
    // The request is cleared before the callback runs, because the callback may open a new request
    // that a later cancel would remove.
    cancel();
    request?.close();
  }

  // A save that was already running may succeed while the question is open.
  const isAnswered = guarded?.hasEdits === false && !saving;
  const discardLatest = useLatest(discard);
  // Runs when isAnswered changes, not on each render. An unregistered participant gives undefined,
  // not false, and so leaves the question open.
  useEffect(() => {
    if (isAnswered) discardLatest.current();
  }, [isAnswered, discardLatest]);

  async function save(): Promise<void> {
    if (isSaving.current || !latest.current) return;
    isSaving.current = true;
    setSaving(true);
    setFailed(false);
    // If the backend stops responding, the save counts as failed, so that the operator can choose again.
    const unanswered = waitForBackendLoss().then(() => false);
    // A rejected save counts as not saved. Losing the backend does not stop the save itself; its
    // later result is just ignored.
    const isSaved = await Promise.race([latest.current.save(), unanswered]).catch(() => false);
    // Must be cleared before discard, which does nothing while it is set.
    isSaving.current = false;
    setSaving(false);
    setFailed(!isSaved);
    // Closing this tab may immediately open the question for the next tab.
    if (isSaved) discard();
  }

  return (
    <UnsavedParticipantChangesContext value={guard}>
      {children}
      <LazyDialog open={request !== null}>
        <UnsavedParticipantChangesDialog
          open={request !== null}
          description={request?.question ?? CLOSING_QUESTION}
          pending={saving}
          canSave={guarded?.ready === true}
          failed={failed}
          onCancel={cancel}
          onDiscard={discard}
          onSave={() => void save()}
        />
      </LazyDialog>
    </UnsavedParticipantChangesContext>
  );
}
