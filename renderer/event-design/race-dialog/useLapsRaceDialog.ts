/*
 * Adapts the shared race dialog to laps races by replacing its actions for adding a checkpoint and
 * saving, and by adding the choice of the objective. Validation and sending remain with the shared
 * dialog.
 */
import { showInfoToast } from '../../ui/toasts/toasts';
import { hasLapGate, LAPS_FORMAT, toLapsRaceInput, type Objective } from './lapsRaceModel';
import { useRaceDialog, type RaceDialogProps } from './useRaceDialog';

export function useLapsRaceDialog(props: RaceDialogProps) {
  const dialog = useRaceDialog(props, LAPS_FORMAT);
  const { draft } = dialog;

  function addPicked(): void {
    // Clears the checkpoint but keeps the role, so several sectors can be added in a row.
    if (dialog.addPicked()) dialog.pick({ token: null });
  }

  /** Also sets the typed laps and minutes again, because this clears their error messages. */
  function chooseObjective(objective_type: Objective): void {
    const { target_laps, duration_minutes } = draft;
    dialog.change({ objective_type, target_laps, duration_minutes });
  }

  async function save(): Promise<void> {
    // Runs before the lap gate check, so invalid fields are marked even if the gate is missing
    // too.
    const isValid = dialog.checkFields();
    if (!hasLapGate(draft.entries))
      return showInfoToast('You should define one lap gate checkpoint for the race');
    if (isValid) await dialog.send(toLapsRaceInput(draft, props.raceToEdit));
  }

  return { ...dialog, addPicked, chooseObjective, save };
}

export type LapsRaceDialogState = ReturnType<typeof useLapsRaceDialog>;
