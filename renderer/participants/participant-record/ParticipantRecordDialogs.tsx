/*
 * Holds the dialogs of a participant record: deletion, bib swap and the question about a race
 * change. The first two share one dialog value, so at most one of them is open, and both end
 * through closeDialog. The race question depends on raceWarning instead and hands its answer back
 * through that warning. The actual work is done by the methods of changes, whose flags also mark
 * the dialogs as busy.
 */
import { Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { useOrphanedPassingsText } from '../../data/event/passingsCount';
import type { Participant } from '../../domain/generated/records';
import { useEventRaces } from '../../domain/stores/useEventData';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { ParticipantSwapDialog } from '../swap/ParticipantSwapDialog';
import type { SwapMode, SwapParticipant } from '../swap/swapModel';
import type { ParticipantChanges } from './useParticipantChanges';
import type { RaceChangeWarning } from './useParticipantSave';

export type ParticipantDialog = 'delete' | 'swap' | null;

interface ParticipantRecordDialogsProps {
  event_token: string;
  participant: Participant | null;
  changes: ParticipantChanges;
  raceWarning: RaceChangeWarning | null;
  dialog: ParticipantDialog;
  closeDialog: () => void;
}

export function ParticipantRecordDialogs(props: ParticipantRecordDialogsProps) {
  const { event_token, participant, changes, raceWarning, dialog, closeDialog } = props;
  const { t } = useTranslation();
  const { races } = useEventRaces(event_token);

  const token = participant?.participant_token;
  // Hooks have to run on every render, so the condition sits in the argument: the list stays empty
  // unless the delete dialog is open for an existing participant.
  const orphanedPassings = useOrphanedPassingsText(event_token, dialog === 'delete' && token ? [token] : []);

  // A falsy result from swapBibs becomes a rejection for the swap dialog, and closeDialog is not
  // reached, so the dialog stays open after a failed swap.
  async function confirmSwap(target: SwapParticipant, mode: SwapMode): Promise<void> {
    if (!(await changes.swapBibs(target, mode))) throw new Error('Not swapped');
    closeDialog();
  }

  // Deletion closes its dialog once the promise resolves, whatever value it gives. Close requests
  // from the swap dialog are ignored while a swap is running.
  return (
    <>
      <ConfirmationDialog
        open={dialog === 'delete'}
        isLoading={changes.deletingParticipant}
        title={t('Delete participant?')}
        description={
          t('This delete operation cannot be undone. Are you sure you want to proceed?') + orphanedPassings
        }
        handleClose={closeDialog}
        handleAccept={() => void changes.deleteParticipant().then(closeDialog)}
      />
      <ParticipantSwapDialog
        open={dialog === 'swap'}
        eventToken={event_token}
        sourceParticipant={participant}
        races={races}
        loading={changes.swappingBibs}
        onClose={() => !changes.swappingBibs && closeDialog()}
        onConfirmSwap={confirmSwap}
      />
      <RaceChangeQuestion warning={raceWarning} />
    </>
  );
}

/**
 * Closing counts as the answer false, so clicks on the backdrop are disabled to keep a stray click
 * from answering. The question stays open until the warning becomes null.
 */
function RaceChangeQuestion({ warning }: { warning: RaceChangeWarning | null }) {
  const { t } = useTranslation();
  return (
    <ConfirmationDialog
      disableBackdropClose
      open={warning !== null}
      title={t('Race change warning')}
      description={warning && <RaceChangeEffects warning={warning} />}
      acceptLabel="Continue anyway"
      handleClose={() => warning?.answer(false)}
      handleAccept={() => warning?.answer(true)}
    />
  );
}

function RaceChangeEffects({ warning }: { warning: RaceChangeWarning }) {
  const { t } = useTranslation();
  const { target_race_name, target_race_token, compatible_count, incompatible_count, zero_overlap } = warning;
  // An empty name also falls back to the token.
  const race = target_race_name || target_race_token;
  // Each entry is either a text or a falsy value. With 3 compatible and 2 incompatible passings,
  // some overlap and nothing kept, only the first two entries are texts.
  const effects = [
    incompatible_count > 0 && t('Race change to "{{race}}" may invalidate existing passings.', { race }),
    incompatible_count > 0 &&
      t('{{compatible}} compatible, {{incompatible}} incompatible rankable passings.', {
        compatible: compatible_count,
        incompatible: incompatible_count,
      }),
    zero_overlap && t('No rankable passing overlaps with target checkpoints.'),
    warning.kept_start_time &&
      t(
        'The participant keeps the start time {{time}} in "{{race}}". To start with that race, clear "Individual start time" as well.',
        { time: warning.kept_start_time, race },
      ),
    warning.kept_wave &&
      t(
        'The participant keeps the time difference of "{{group}}" in "{{race}}". To start with that race, remove or replace this group as well.',
        { group: warning.kept_wave, race },
      ),
  ];
  // Falsy entries render nothing. The text serves as the key, so no two effects may read the same.
  return effects.map(
    (effect) =>
      effect && (
        <Typography key={effect} sx={{ mb: 1.5, color: 'text.secondary' }}>
          {effect}
        </Typography>
      ),
  );
}
