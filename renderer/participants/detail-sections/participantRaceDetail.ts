import type { ClassicalResultRow } from '../../domain/results/classicalResults';
import type { ParticipantRankingEntry } from '../../domain/results/rankingEngine';
import type { TimeTrialResultRow } from '../../domain/results/timeTrialResults';

/** A participant's row in the results. It has segments in a classical race, and laps in a time trial. */
export type ParticipantResult = Partial<ClassicalResultRow & TimeTrialResultRow>;

/** The backend's data about one participant in one race. */
export interface ParticipantRaceDetail {
  result?: ParticipantResult | null;
  rankings?: { rows?: ParticipantRankingEntry[] | null; participant?: ParticipantResult | null } | null;
  classical_progress?: unknown;
}
