import type { ClassicalResultRow } from '../../domain/results/classicalResults';
import type { ParticipantRankingEntry } from '../../domain/results/rankingEngine';
import type { TimeTrialResultRow } from '../../domain/results/timeTrialResults';

/** Has segments in a classical race, and laps in a time trial. */
export type ParticipantResult = Partial<ClassicalResultRow & TimeTrialResultRow>;

export interface ParticipantRaceDetail {
  result?: ParticipantResult | null;
  rankings?: { rows?: ParticipantRankingEntry[] | null; participant?: ParticipantResult | null } | null;
  classical_progress?: unknown;
}
