import type { TFunction } from 'i18next';
import { OUT_OF_RACE_STATUSES } from '../../domain/rules/statuses';
import type { GridState } from '../../grids/state/gridHandle';
import type { ContextMenuOption } from '../../grids/panels/contextMenuOptions';
import { participantMenuLabel, type ParticipantRow } from '../participantOperations';

export function defaultColumnVisibility(isRaceView: boolean): Record<string, boolean> {
  return {
    participant_token: false,
    race_token: false,
    race_display_name: !isRaceView,
    individual_start_time: false,
    dob: false,
    yob: false,
    country: false,
    city: false,
    club: false,
    team: false,
    email: false,
    telephone: false,
  };
}

/** Removes the page and the search text, which are not stored with the tab. */
export function stripServerGridState(state: GridState | null | undefined, fallback: GridState): GridState {
  if (!state) return fallback;
  const { pagination: _page, filter: _filter, ...layout } = state;
  return layout;
}

/** A stored tab value can be a list, a single value or nothing. */
export function toSelectionList(value: unknown): string[] {
  const list: unknown[] = Array.isArray(value) ? value : [value];
  return list.filter((entry) => entry != null).map(String);
}

interface ParticipantsMenuInput {
  t: TFunction;
  selection: readonly string[];
  row: ParticipantRow;
  dialogOptions: readonly ContextMenuOption[];
  isDeleting: boolean;
  isChangingStatus: boolean;
  onDelete: () => void;
  onResetStatus: () => void;
  onSetStatus: (status: string) => void;
}

export function buildParticipantsGridMenu(input: ParticipantsMenuInput): ContextMenuOption[] {
  const { t, selection, row, isDeleting, isChangingStatus } = input;
  const count = selection.length;
  const label = participantMenuLabel(row);
  const isSingle = count === 1;
  return [
    ...input.dialogOptions,
    { type: 'divider', key: 'participants-dialogs-divider' },
    {
      key: 'delete-participants',
      label: isSingle
        ? t('contextMenu.deleteParticipantSingle')
        : t('contextMenu.deleteParticipantsBulk', { count }),
      disabled: count === 0 || isDeleting,
      onClick: input.onDelete,
    },
    {
      key: 'reset-status',
      label: isSingle
        ? t('contextMenu.resetParticipantStatusSingle')
        : t('contextMenu.resetParticipantsStatusBulk', { count }),
      disabled: count === 0 || isChangingStatus,
      onClick: input.onResetStatus,
    },
    { type: 'divider', key: 'participants-status-divider' },
    ...OUT_OF_RACE_STATUSES.map((status) => ({
      key: `participant-status-${status.toLowerCase()}`,
      label: isSingle
        ? t('contextMenu.setParticipantStatusSingle', { label, status })
        : t('contextMenu.setParticipantsStatusBulk', { count, status }),
      disabled: count === 0 || isChangingStatus,
      onClick: () => input.onSetStatus(status),
    })),
  ];
}

/** For example "Participants_TOKEN_2026-03-07-09-05". */
export function participantsFileName(event_token: string, now: Date): string {
  const minute = now.toISOString().slice(0, 16).replace(/[T:]/g, '-');
  return `Participants_${event_token}_${minute}`;
}
