/*
 * Decides what the rankings card shows: the ranking rows, or a translated sentence that says why
 * there are none. The reasons are checked in a fixed order, and the first that applies is
 * returned. If a segment determines the ranking of the participant's group, the row of that group
 * also gets a label and a tooltip.
 */
import type { TFunction } from 'i18next';
import {
  formatGroupOverrideNote,
  formatRankedBySegmentLabel,
  getRaceOrderOverride,
} from '../../domain/results/competitionRanking';
import type { ParticipantRankingEntry } from '../../domain/results/rankingEngine';
import { isOutOfRaceStatus } from '../../domain/results/resultRows';
import type { ParticipantResult } from './participantRaceDetail';

export interface RankingSource {
  rankingRows?: readonly ParticipantRankingEntry[] | null;
  rankingParticipant?: ParticipantResult | null;
  /**
   * Used if the ranking participant is missing or has no status.
   */
  participantStatus?: string | null;
}

export interface RankingRow extends ParticipantRankingEntry {
  /** For example "by Climb". Set only if a segment determines the group's ranking. */
  raceOrderOverrideLabel?: string;
  raceOrderOverrideTooltip?: string;
}

/** Returns the rankings, or the reason why there are none. */
export function rankingsOfParticipant(source: RankingSource, t: TFunction): RankingRow[] | string {
  const { rankingRows, rankingParticipant: participant, participantStatus } = source;
  // Comes before the check for a missing participant, so that someone who did not start is
  // reported as excluded and not as missing.
  if (isOutOfRaceStatus(participant?.participant_status || participantStatus)) {
    return t('Participant excluded from rankings');
  }
  if (!participant) return t('Participant not found in results');
  if (!rankingRows?.length) return t('No rankings available');

  const { applied, groupId } = getRaceOrderOverride(participant);
  const override = {
    raceOrderOverrideLabel: formatRankedBySegmentLabel(participant, t),
    raceOrderOverrideTooltip: formatGroupOverrideNote(participant, t),
  };
  // Only the row of the participant's own group is extended, and as a copy, so the given rows are
  // not modified. With the group 'Elite', a 'Club' row is returned as it is.
  return rankingRows.map((row) =>
    applied && row.scope === 'GROUP' && row.group_key === groupId ? { ...row, ...override } : row,
  );
}
