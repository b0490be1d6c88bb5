/*
 * Builds the context menu entries for the selected participants and prepares the data that the
 * actions need, such as distinct participants and their tokens grouped by race. The entries only
 * call the callbacks they are given and change nothing themselves. The full menu contains the
 * dialog entries, and a finished list of entries can be wrapped in a submenu. The first
 * participant supplies the label, while the size of the selection decides between single and bulk
 * wording.
 */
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
import { participantMenuLabel } from '../participantOperations';
import type { SwapParticipant } from '../swap/swapModel';

export interface ActionParticipant extends SwapParticipant {
  raceToken?: string | null;
  full_name?: string | null;
  individual_start_time?: string | null;
  group_id?: string | null;
  race_timing_format?: string | null;
  timing_format?: string | null;
}

/**
 * Disqualified comes first, and the Set prevents a second entry if the other list contains it too.
 */
const PARTICIPANT_ACTION_STATUSES = [...new Set([PARTICIPANT_STATUS.DISQUALIFIED, ...OUT_OF_RACE_STATUSES])];

/**
 * Several rows can belong to one participant, so the first row of each token is kept, in input
 * order. Rows without a token are dropped.
 */
export function distinctParticipants(rows: readonly ActionParticipant[]): ActionParticipant[] {
  const byToken = new Map<string, ActionParticipant>();
  for (const row of rows) {
    const token = row.participant_token;
    if (token && !byToken.has(token)) byToken.set(token, row);
  }
  return [...byToken.values()];
}

/**
 * The row's own race comes before the race of the surrounding page. Blank values count as missing:
 * a `race_token` of ' ' with a `raceToken` of 'R1' gives 'R1'.
 */
export function resolveRowRaceToken(
  row: ActionParticipant,
  raceToken: string | null | undefined,
): string | null {
  return trimToNull(row.race_token) ?? trimToNull(row.raceToken) ?? trimToNull(raceToken);
}

/** If a race is in several lists, its first entry is kept. */
export function collectKnownRaces(...lists: readonly (readonly (Race | null)[])[]): Race[] {
  const byToken = new Map<string, Race>();
  for (const race of lists.flat()) {
    const token = trimToNull(race?.race_token);
    // The lists may contain null, and a race without a token can't be told apart from others, so
    // both are skipped.
    if (race && token && !byToken.has(token)) byToken.set(token, race);
  }
  return [...byToken.values()];
}

/** Whether the operator can set the winner: only in laps races and races with a time limit. */
function isLapsRaceForWinner(race: Race, row: ActionParticipant): boolean {
  // The race's own format takes precedence over the row's, and an empty string falls through to
  // the next one.
  const format = race.timing_format || row.race_timing_format || row.timing_format;
  // A missing or unreadable limit becomes 0 or NaN, and neither is greater than 0.
  return format?.toUpperCase() === RACE_TIMING_FORMAT.TIME_TRIAL || Number(race.duration_limit_ms) > 0;
}

/**
 * Groups participant tokens by race: two participants of 'R1' and one of 'R2' give R1 with two
 * tokens and R2 with one. Participants without any known race are left out, so the result can hold
 * fewer tokens than the input.
 */
export function participantsByRace(
  participants: readonly ActionParticipant[],
  raceToken: string | null | undefined,
): Map<string, string[]> {
  const byRace = new Map<string, string[]>();
  for (const participant of participants) {
    const race = resolveRowRaceToken(participant, raceToken);
    // Participants must already have a token here, as the rows from distinctParticipants do.
    if (race) byRace.set(race, [...(byRace.get(race) ?? []), participant.participant_token!]);
  }
  return byRace;
}

export interface ParticipantMenuExtras {
  /** By default, "Set as winner" is offered if a single participant of a laps race is selected. */
  offersWinner?: boolean;
  /**
   * These appear after the dialog entries and before the statuses.
   */
  furtherEntries?: readonly ContextMenuAction[];
  isBusy?: boolean;
}

interface ParticipantMenuInput extends ParticipantMenuExtras {
  t: TFunction;
  participants: readonly ActionParticipant[];
  race: Race | null;
  isBusy: boolean;
  onSetWinner: () => void;
  onAddPassing: () => void;
  onSwap: () => void;
  onSetStatus: (status: string) => void;
  onRestoreStatus: () => void;
}

type ParticipantMenuEntry = ContextMenuAction | ContextMenuDivider;

/** The entries are enabled only if exactly one participant is selected. */
export function participantDialogEntries(input: ParticipantMenuInput): ContextMenuAction[] {
  const { t, participants, race, isBusy } = input;
  const [participant] = participants;
  // An empty selection gives no entries, so the code below can rely on a first participant.
  if (!participant) return [];

  const isSingle = participants.length === 1;
  const label = participantMenuLabel(participant);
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

/** Some actions are enabled only if exactly one participant is selected. */
export function participantMenuEntries(input: ParticipantMenuInput): ParticipantMenuEntry[] {
  // Returns the complete menu in display order, or an empty list if nobody is selected. Status
  // changes and restoring also work for several participants, so only `isBusy` disables them.
  const { t, participants, race, isBusy } = input;
  const [participant] = participants;
  const count = participants.length;
  if (!participant) return [];

  const isSingle = count === 1;
  const label = participantMenuLabel(participant);
  // An explicit false hides the entry even for a laps race, and an explicit true shows it even for
  // several participants, though it is then disabled.
  const offersWinner =
    input.offersWinner ?? (isSingle && race !== null && isLapsRaceForWinner(race, participant));
  // The divider belongs to the entry, so neither appears without the other.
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
  // While busy, further entries are disabled as well. Otherwise they keep their own `disabled`
  // value.
  return [
    ...(offersWinner ? winner : []),
    ...participantDialogEntries(input),
    ...(input.furtherEntries ?? []).map((entry) => ({ ...entry, disabled: isBusy || entry.disabled })),
    { type: 'divider', key: 'participant-add-passing-divider' },
    ...PARTICIPANT_ACTION_STATUSES.map((status) => ({
      key: `participant-status-${status}`,
      label: isSingle
        ? t('contextMenu.setParticipantSingle', { label, status })
        : t('contextMenu.setParticipantsBulk', { count, status }),
      disabled: isBusy,
      // Passes only the status. The caller has to know which participants are selected.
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

/**
 * Wraps entries that are already built. The participants serve only for the label: one is named,
 * several are counted.
 */
export function participantSubmenu(
  t: TFunction,
  participants: readonly ActionParticipant[],
  options: ParticipantMenuEntry[],
): ContextSubmenu | null {
  const [participant] = participants;
  // Without a participant there is no submenu, not even a disabled one.
  if (!participant) return null;
  const count = participants.length;
  // The submenu is disabled if it offers nothing to click. This includes an empty list of options,
  // because `every` is true for it.
  return {
    type: 'submenu',
    key: 'participant-actions',
    label:
      count === 1
        ? t('contextMenu.participantActionsSingle', { label: participantMenuLabel(participant) })
        : t('contextMenu.participantActionsBulk', { count }),
    disabled: options.every((option) => option.type === 'divider' || option.disabled),
    options,
  };
}
