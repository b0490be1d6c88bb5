import { useState } from 'react';
import type { Race, TeamCup } from '../../domain/generated/records';
import { isSpecificRace } from '../../domain/rules/raceRecord';
import { raceTokensOf } from '../../domain/rules/teamCup';
import { showErrorToast } from '../../ui/toasts/toasts';
import { toPointsTableEditorRows, validateRows } from './pointsTableModel';
import {
  normalizeTeamCup,
  numbersOf,
  TEAM_CUP_EDITOR_EMPTY_ERRORS,
  teamCupErrors,
  withNumber,
  type CupNumber,
} from './teamCupEditorModel';

export interface TeamCupEditorProps {
  open: boolean;
  event_token: string;
  teamCup: TeamCup | null;
  races: readonly Race[];
  onClose: () => void;
  /**
   * `onSave` and `onDelete` must close the dialog when they succeed. If they reject, the dialog stays open and shows
   * the error.
   */
  onSave: (cup: TeamCup) => Promise<unknown>;
  onDelete?: (id: string) => Promise<unknown>;
}

export type EditorTab = 'general' | 'roster' | 'scoring';
export type TeamCupEditor = ReturnType<typeof useTeamCupEditor>;

export function useTeamCupEditor({ open, teamCup, races, onSave, onDelete }: TeamCupEditorProps) {
  const [form, setForm] = useState(() => normalizeTeamCup(teamCup));
  /**
   * Not limited until the field loses focus. Otherwise, with a minimum of 2, the first digit of "10" would be replaced.
   */
  const [typed, setTyped] = useState<{ field: CupNumber; text: string } | null>(null);
  const [errors, setErrors] = useState(TEAM_CUP_EDITOR_EMPTY_ERRORS);
  const [tab, setTab] = useState<EditorTab>('general');
  const [isTableOpen, setTableOpen] = useState(false);
  const [saving, setSaving] = useState(false);
  const [deleting, setDeleting] = useState(false);

  const [shown, setShown] = useState({ open, teamCup });
  if (shown.open !== open || shown.teamCup !== teamCup) {
    setShown({ open, teamCup });
    setForm(normalizeTeamCup(teamCup));
    setTyped(null);
    setErrors(TEAM_CUP_EDITOR_EMPTY_ERRORS);
    setTab('general');
    setTableOpen(false);
  }

  const raceOptions = races
    .filter(isSpecificRace)
    .map(({ race_token, name }) => ({ value: race_token!, label: name || race_token! }));
  const chosenRaces = raceTokensOf(form).flatMap(
    (token) => raceOptions.find(({ value }) => value === token) ?? [],
  );

  function applyTypedNumber(): TeamCup {
    const cup = typed ? withNumber(form, typed.field, typed.text) : form;
    setForm(cup);
    setTyped(null);
    return cup;
  }

  async function submitTeamCupEditor(): Promise<void> {
    if (saving) return;
    const cup = applyTypedNumber();
    const newErrors = teamCupErrors(cup.name, chosenRaces.length);
    if (newErrors) {
      setErrors(newErrors);
      return setTab('general');
    }
    const { mode, customPointsTable } = cup.scoringRules ?? {};
    if (mode === 'POINTS_TABLE' && !validateRows(toPointsTableEditorRows(customPointsTable)).valid) {
      setTableOpen(true);
      return showErrorToast('Fix invalid or overlapping points table positions');
    }
    setSaving(true);
    await onSave(cup).catch((error: unknown) => showErrorToast(error));
    setSaving(false);
  }

  async function remove(id: string): Promise<void> {
    setDeleting(true);
    await onDelete?.(id).catch((error: unknown) => showErrorToast(error));
    setDeleting(false);
  }

  const { id } = form;
  return {
    form,
    setForm,
    errors,
    tab,
    setTab,
    isTableOpen,
    setTableOpen,
    raceOptions,
    chosenRaces,
    saving,
    deleting,
    submitTeamCupEditor,
    remove: id && onDelete ? () => void remove(id) : undefined,
    rename(name: string) {
      setForm({ ...form, name });
      setErrors({ ...errors, name: '' });
    },
    numberField: (field: CupNumber) => ({
      value: typed?.field === field ? typed.text : String(numbersOf(form)[field] ?? ''),
      onChange: (event: { target: { value: string } }) => setTyped({ field, text: event.target.value }),
      onBlur: () => void applyTypedNumber(),
    }),
  };
}
