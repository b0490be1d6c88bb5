import SwapIcon from '@mui/icons-material/SwapHorizRounded';
import type { TFunction } from 'i18next';
import { createElement } from 'react';
import type { Race } from '../../domain/generated/records';
import { PARTICIPANT_STATUS, RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import { trimToNull } from '../../domain/rules/recordValues';
import { OUT_OF_RACE_STATUSES } from '../../domain/rules/statuses';
import type {
  ContextMenuAction,
  ContextMenuDivider,
  ContextSubmenu,
} from '../../grids/panels/contextMenuOptions';
import { participantLabel } from '../participantOperations';
import type { SwapParticipant } from '../swap/swapModel';

/** A row of any grid whose rows stand for participants. */
export interface ActionParticipant extends SwapParticipant {
  raceToken?: string | null;
  full_name?: string | null;
  individual_start_time?: string | null;
  group_id?: string | null;
  race_timing_format?: string | null;
  timing_format?: string | null;
}

/** The menu begins with the disqualification. */
const ACTION_STATUSES = [...new Set([PARTICIPANT_STATUS.DISQUALIFIED, ...OUT_OF_RACE_STATUSES])];

/** Each participant once, however many of his rows are meant. */
export function distinctParticipants(rows: readonly ActionParticipant[]): ActionParticipant[] {
  const byToken = new Map<string, ActionParticipant>();
  for (const row of rows) {
    const token = row.participant_token;
    if (token && !byToken.has(token)) byToken.set(token, row);
  }
  return [...byToken.values()];
}

export function resolveRowRaceToken(
  row: ActionParticipant,
  raceToken: string | null | undefined,
): string | null {
  return trimToNull(row.race_token) ?? trimToNull(row.raceToken) ?? trimToNull(raceToken);
}

/** Every race that any of the lists knows, as the first of them has it. */
export function collectKnownRaces(...lists: readonly (readonly (Race | null)[])[]): Race[] {
  const byToken = new Map<string, Race>();
  for (const race of lists.flat()) {
    const token = trimToNull(race?.race_token);
    if (race && token && !byToken.has(token)) byToken.set(token, race);
  }
  return [...byToken.values()];
}

/** Only races without a fixed end are won by whoever the timekeeper names. */
function isLapsRaceForWinner(race: Race, row: ActionParticipant): boolean {
  const format = race.timing_format || row.race_timing_format || row.timing_format;
  return format?.toUpperCase() === RACE_TIMING_FORMAT.TIME_TRIAL || Number(race.duration_limit_ms) > 0;
}

/** The participants acted on, by race; those of no race are left out. */
export function participantsByRace(
  participants: readonly ActionParticipant[],
  raceToken: string | null | undefined,
): Map<string, string[]> {
  const byRace = new Map<string, string[]>();
  for (const participant of participants) {
    const race = resolveRowRaceToken(participant, raceToken);
    if (race) byRace.set(race, [...(byRace.get(race) ?? []), participant.participant_token!]);
  }
  return byRace;
}

/** In what the menu of one grid differs from the others. */
export interface ParticipantMenuExtras {
  /** Absent: the entry is there for a single participant of a laps race. */
  offersWinner?: boolean;
  /** Stand after the entries that open a dialog. */
  furtherEntries?: readonly ContextMenuAction[];
  /** A request of the grid's own is under way. */
  isBusy?: boolean;
}

interface ParticipantMenuInput extends ParticipantMenuExtras {
  t: TFunction;
  participants: readonly ActionParticipant[];
  /** The race of a single participant, when it is known. */
  race: Race | null;
  /** Nothing may be started now. */
  isBusy: boolean;
  onSetWinner: () => void;
  onAddPassing: () => void;
  onSwap: () => void;
  onSetStatus: (status: string) => void;
  onRestoreStatus: () => void;
}

type ParticipantMenuEntry = ContextMenuAction | ContextMenuDivider;

/** What is done to a single participant in a dialog. */
export function participantDialogEntries(input: ParticipantMenuInput): ContextMenuAction[] {
  const { t, participants, race, isBusy } = input;
  const [participant] = participants;
  if (!participant) return [];

  const isSingle = participants.length === 1;
  const label = participantLabel(participant);
  return [
    {
      key: 'participant-add-passing',
      label: isSingle ? t('contextMenu.addPassingSingle', { label }) : t('contextMenu.addPassingGeneric'),
      disabled: isBusy || !isSingle || race === null,
      onClick: input.onAddPassing,
    },
    {
      key: 'participant-swap',
      label: isSingle
        ? t('contextMenu.swapParticipantSingle', { label })
        : t('contextMenu.swapParticipantGeneric'),
      icon: createElement(SwapIcon, { fontSize: 'small' }),
      disabled: isBusy || !isSingle || !participant.bib,
      onClick: input.onSwap,
    },
  ];
}

/** What can be done to the participants. Some entries are for one participant only. */
export function participantMenuEntries(input: ParticipantMenuInput): ParticipantMenuEntry[] {
  const { t, participants, race, isBusy } = input;
  const [participant] = participants;
  const count = participants.length;
  if (!participant) return [];

  const isSingle = count === 1;
  const label = participantLabel(participant);
  const hasWinner =
    input.offersWinner ?? (isSingle && race !== null && isLapsRaceForWinner(race, participant));
  const winner: ParticipantMenuEntry[] = [
    {
      key: 'participant-set-winner',
      label: isSingle
        ? t('contextMenu.setParticipantWinnerSingle', { label })
        : t('contextMenu.setParticipantWinnerGeneric'),
      disabled: isBusy || !isSingle,
      onClick: input.onSetWinner,
    },
    { type: 'divider', key: 'participant-winner-divider' },
  ];
  return [
    ...(hasWinner ? winner : []),
    ...participantDialogEntries(input),
    ...(input.furtherEntries ?? []).map((entry) => ({ ...entry, disabled: isBusy || entry.disabled })),
    { type: 'divider', key: 'participant-add-passing-divider' },
    ...ACTION_STATUSES.map((status) => ({
      key: `participant-status-${status}`,
      label: isSingle
        ? t('contextMenu.setParticipantSingle', { label, status })
        : t('contextMenu.setParticipantsBulk', { count, status }),
      disabled: isBusy,
      onClick: () => input.onSetStatus(status),
    })),
    { type: 'divider', key: 'participant-status-divider' },
    {
      key: 'participant-restore-status',
      label: isSingle
        ? t('contextMenu.restoreParticipantSingle', { label })
        : t('contextMenu.restoreParticipantsBulk', { count }),
      disabled: isBusy,
      onClick: input.onRestoreStatus,
    },
  ];
}

/** The same entries as one entry of a larger menu. */
export function participantSubmenu(
  t: TFunction,
  participants: readonly ActionParticipant[],
  options: ParticipantMenuEntry[],
): ContextSubmenu | null {
  const [participant] = participants;
  if (!participant) return null;
  const count = participants.length;
  return {
    type: 'submenu',
    key: 'participant-actions',
    label:
      count === 1
        ? t('contextMenu.participantActionsSingle', { label: participantLabel(participant) })
        : t('contextMenu.participantActionsBulk', { count }),
    disabled: options.every((option) => option.type === 'divider' || option.disabled),
    options,
  };
}
