import type { ClassicalResultRow } from '../../domain/results/classicalResults';
import type { ParticipantRankingEntry } from '../../domain/results/rankingEngine';
import type { TimeTrialResultRow } from '../../domain/results/timeTrialResults';

/** A participant's row of a race's results: with segments in a classical race, with laps in a time trial. */
export type ParticipantResult = Partial<ClassicalResultRow & TimeTrialResultRow>;

/** What the backend tells of one participant in one race. */
export interface ParticipantRaceDetail {
  result?: ParticipantResult | null;
  rankings?: { rows?: ParticipantRankingEntry[] | null; participant?: ParticipantResult | null } | null;
  classical_progress?: unknown;
}
