/*
 * Answers questions about single participants of one race: their result with rankings and segment
 * times, their tracking rows, and how two of them would be placed after a swap of readings. The
 * detail answer reuses the tracking function when classical progress is requested. The swap
 * preview asks for the same rankings twice, from the current race and from a separate projected
 * model, so the current one keeps its records and cached results.
 */
import { participantDisplayName } from '../../renderer/domain/results/checkpointProgress';
import type { ParticipantRankingEntry } from '../../renderer/domain/results/rankingEngine';
import { overlayParticipantStatusFields } from '../../renderer/domain/results/resultRows';
import type { StoredParticipant, StoredPassing } from '../storage/records';
import type { EventModel } from './eventModel';
import { liveMapRows } from './liveMap';
import type { RaceModel } from './raceModel';
import { isTimeTrialRow } from './resultsPage';

interface ParticipantOptions {
  participant_token: string;
}

export function participantDetail(
  { data }: EventModel,
  race: RaceModel,
  {
    participant_token,
    include_classical_progress,
  }: ParticipantOptions & { include_classical_progress?: boolean | null },
) {
  const ranked = race.ranking.buildParticipantRankingRows(participant_token);
  // The overlay works on lists, so the one row is wrapped. Without rankings for the token the list
  // is empty, and the default turns the missing row into null.
  const [row = null] = overlayParticipantStatusFields(
    ranked ? [ranked.participant] : [],
    data.participants as Map<string, StoredParticipant>,
  );
  const segments = race.segmentsOf(participant_token, { hasRanks: true });
  // Time-trial rows are returned as they are, because `segmentsOf` gives an empty list for such
  // races.
  const participant = row && (isTimeTrialRow(row) ? row : { ...row, segments });
  return {
    read_model_version: race.version,
    result: participant,
    rankings: { rows: [...(ranked?.rankings.values() ?? [])], participant },
    classical_progress: include_classical_progress ? trackingProgress(race, { participant_token }) : [],
  };
}

export function trackingProgress(race: RaceModel, { participant_token }: ParticipantOptions) {
  const participant = race.participants.find((each) => each.participant_token === participant_token);
  return liveMapRows(race, { bibs: [participant?.bib ?? null] });
}

interface SwapPreviewOptions {
  /** Tokens of the two participants. The other fields contain all records as they would be stored after the swap. */
  swapped: readonly string[];
  participants: readonly StoredParticipant[];
  passings: readonly StoredPassing[];
}

/** Compares the places of two participants before and after swapping their readings. */
export function swapPreview(
  _event: EventModel,
  race: RaceModel,
  { swapped, participants, passings }: SwapPreviewOptions,
) {
  const projected = race.withChanges(participants, passings);
  // A token without a participant in this race becomes an empty list, which `flatMap` drops.
  const previews = swapped
    .flatMap((token) => race.participants.find((each) => each.participant_token === token) ?? [])
    .map((participant) => ({
      participant: { participant_token: participant.participant_token },
      name: participantDisplayName(participant),
      rows: comparedRanks(
        rankingsOf(race, participant.participant_token),
        rankingsOf(projected, participant.participant_token),
      ),
    }));
  return { available: previews.some(({ rows }) => rows.length > 0), participants: previews };
}

const rankingsOf = (race: RaceModel, participantToken: string) =>
  race.ranking.buildParticipantRankingRows(participantToken)?.rankings ??
  new Map<string, ParticipantRankingEntry>();

function comparedRanks(
  current: ReadonlyMap<string, ParticipantRankingEntry>,
  projected: ReadonlyMap<string, ParticipantRankingEntry>,
) {
  // Merging both maps keeps rankings that exist only before or only after the swap. For a key in
  // both, label and value come from the projected entry.
  return [...new Map([...current, ...projected])].map(([key, { label, scope, value }]) => {
    const currentRank = current.get(key)?.place ?? null;
    const projectedRank = projected.get(key)?.place ?? null;
    // Lower places are better: from 5 to 3 gives 2, so "up". A missing place counts as Infinity,
    // so gaining a first place is also "up". If both are missing, the difference is NaN, both
    // comparisons fail and the direction is "same".
    const gained = (currentRank ?? Infinity) - (projectedRank ?? Infinity);
    return {
      key,
      label: scope === 'GROUP' ? value : label,
      currentRank,
      projectedRank,
      direction: gained > 0 ? 'up' : gained < 0 ? 'down' : 'same',
    };
  });
}
