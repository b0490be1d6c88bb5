import type { TFunction } from 'i18next';
import type { Race } from '../../domain/generated/records';
import {
  formatGroupOverrideNote,
  formatRankedBySegmentLabel,
  getRaceOrderOverride,
} from '../../domain/results/competitionRanking';
import { createRankingEngine, type ParticipantRankingEntry } from '../../domain/results/rankingEngine';
import { RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import { normalizeEnumToken } from '../../domain/rules/recordValues';
import { isOutOfRace, type ParticipantResult } from './participantRaceDetail';

export interface RankingSource {
  participantToken?: string | null;
  /** Rows of a classical race. */
  results?: readonly ParticipantResult[];
  timeTrialResults?: readonly ParticipantResult[];
  /** What the backend has ranked already; with one of the two nothing is ranked here. */
  rankingRows?: readonly ParticipantRankingEntry[] | null;
  rankingParticipant?: ParticipantResult | null;
  participantStatus?: string | null;
  raceInfo?: Race | null;
}

export interface RankingRow extends ParticipantRankingEntry {
  /** Set when a segment of its own ranks the group. */
  raceOrderOverrideLabel?: string;
  raceOrderOverrideTooltip?: string;
}

export interface ParticipantRankings {
  rows: RankingRow[];
  isOutOfRace: boolean;
  /** Do the results know the participant? */
  isFound: boolean;
}

/** The places of one participant; none for somebody who is out of the race. */
export function rankingsOfParticipant(source: RankingSource, t: TFunction): ParticipantRankings {
  const { participant, rows } = rankedParticipant(source);
  const status = participant?.participant_status || participant?.status || source.participantStatus;
  const isOut = isOutOfRace(status);
  const override = participant && getRaceOrderOverride(participant);
  return {
    isFound: participant !== null,
    isOutOfRace: isOut,
    rows: isOut
      ? []
      : rows.map((row) => {
          const isOverridden =
            override?.applied && row.scope === 'GROUP' && row.group_key === override.groupId;
          if (!isOverridden) return row;
          return {
            ...row,
            raceOrderOverrideLabel: formatRankedBySegmentLabel(participant!, t),
            raceOrderOverrideTooltip: formatGroupOverrideNote(participant!, t),
          };
        }),
  };
}

function rankedParticipant(source: RankingSource): {
  participant: ParticipantResult | null;
  rows: readonly ParticipantRankingEntry[];
} {
  const { results = [], timeTrialResults = [], rankingRows, rankingParticipant, raceInfo } = source;
  if (rankingRows?.length || rankingParticipant) {
    return { participant: rankingParticipant ?? null, rows: rankingRows ?? [] };
  }
  const isTimeTrial =
    normalizeEnumToken(raceInfo?.timing_format) === RACE_TIMING_FORMAT.TIME_TRIAL ||
    (results.length === 0 && timeTrialResults.length > 0);
  const engine = createRankingEngine(isTimeTrial ? timeTrialResults : results, isTimeTrial);
  const answer = engine.buildParticipantRankingRows(source.participantToken);
  return { participant: answer?.participant ?? null, rows: [...(answer?.rankings.values() ?? [])] };
}
