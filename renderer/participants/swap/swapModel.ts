import { parseJsonObject } from '../../data/mutationResults';
import { errorMessage } from '../../domain/formats/errorMessage';
import type { Participant, Race } from '../../domain/generated/records';
import { isOutOfRaceStatus, statusKeyOf } from '../../domain/results/resultRows';
import { trimToNull } from '../../domain/rules/recordValues';
import { showErrorToast } from '../../ui/toasts/toasts';
import { penaltyLabel } from '../participant-record/penalty';

/** BIB swaps bibs and chips. TIME swaps the times of two participants in the same race. */
export type SwapMode = 'BIB' | 'TIME';

export interface SwapParticipant {
  participant_token?: string | null;
  bib?: string | null;
  chip?: string | null;
  race_token?: string | null;
  gender?: string | null;
  name?: string | null;
  lastname?: string | null;
}

export function findRaceByToken(races: readonly Race[], race_token: string | null | undefined): Race | null {
  return races.find((race) => race_token && race.race_token === race_token) ?? null;
}

export function racesOfSwap(
  races: readonly Race[],
  source: SwapParticipant | null,
  target: SwapParticipant | null,
) {
  const sourceRace = findRaceByToken(races, source?.race_token);
  const targetRace = findRaceByToken(races, target?.race_token);
  const areKnown = sourceRace !== null && targetRace !== null;
  const isSameRace = areKnown && sourceRace === targetRace;
  return { sourceRace, targetRace, isSameRace, isCrossRace: areKnown && !isSameRace };
}

/** Returns the reason why there can be no preview with this bib, or an empty string. */
export function refusedBib(bib: string, source: SwapParticipant | null): string {
  if (bib === '') return 'Enter a bib number to preview.';
  return bib === trimToNull(source?.bib) ? 'You must enter a different bib number.' : '';
}

/** Returns what the participant keeps after a bib swap, such as a penalty or a start time. */
export function describeUnswappedDetails(participant: Participant | null | undefined): string {
  if (!participant) return '';
  const status = statusKeyOf(participant);
  const kept = [
    participant.individual_start_time,
    isOutOfRaceStatus(status) && status,
    penaltyLabel(participant.penalty_or_reward_time_seconds ?? 0, ''),
  ].filter(Boolean);
  const name = [participant.name, participant.lastname].filter(Boolean).join(' ');
  return kept.length > 0 ? `${name} (${kept.join(', ')})` : '';
}

export interface SwapRankingPreview {
  available: boolean;
  participants: readonly RankingPreviewParticipant[];
}

export interface RankingPreviewParticipant {
  participant?: { participant_token?: string | null } | null;
  name?: string | null;
  rows?: readonly RankingPreviewRow[] | null;
}

export interface RankingPreviewRow {
  key: string;
  /** A translation key, or a name. */
  label: string;
  currentRank?: number | null;
  projectedRank?: number | null;
  direction?: string | null;
}

export function readRankingPreview(answer: unknown): SwapRankingPreview {
  const preview = parseJsonObject<Partial<SwapRankingPreview>>(answer);
  const participants = preview?.participants;
  return {
    available: Boolean(preview?.available),
    participants: Array.isArray(participants) ? (participants as RankingPreviewParticipant[]) : [],
  };
}

export function formatRankLabel(rank: number | null | undefined): string {
  return rank ? `#${rank}` : '—';
}

const REFUSALS: Readonly<Record<string, string | undefined>> = {
  Participant1NotFound: 'Could not find the selected participant for swap',
  Participant2NotFound: 'Could not find the selected participant for swap',
  SameParticipant: 'The selected bib belongs to the current participant',
  ParticipantsNotSameRace: 'Time swap is only available between participants in the same race.',
  FailedToReprocessPassings: 'Could not enqueue passings reprocess for swap. Try again.',
};

export function onSwapParticipantsError(error: unknown): void {
  showErrorToast(REFUSALS[errorMessage(error)] ?? error);
}
