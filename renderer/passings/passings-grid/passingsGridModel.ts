import type { Passing } from '../../domain/generated/records';
import { groupRowsByKey } from '../../domain/results/resultRows';
import { PASSING_STATUS, RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import type { PassingEvent } from '../../domain/stores/passingEvents';
import type { PassingsChange } from '../../participants/actions/usePassingMutations';

export type PassingColumnVariant = 'classic' | 'tt' | 'mixed';

export function getPassingColumnVariant(
  timingFormats: readonly (string | null | undefined)[],
): PassingColumnVariant {
  if (!timingFormats.includes(RACE_TIMING_FORMAT.TIME_TRIAL)) return 'classic';
  return timingFormats.includes(RACE_TIMING_FORMAT.CLASSICAL) ? 'mixed' : 'tt';
}

/**
 * The columns for the checkpoint, race, lap or sector of a passing. They appear between the participant and the time.
 */
export type PlaceField =
  | 'checkpoint_name'
  | 'race_name'
  | 'lap_id'
  | 'lap_no'
  | 'plain_lap_no'
  | 'lap_id_or_lap_no'
  | 'virtual_lap'
  | 'sector_seq';

export const LAP_FIELD = { classic: 'lap_id', tt: 'lap_no', mixed: 'lap_id_or_lap_no' } as const;

export interface PassingsGridLayout {
  placeFields: readonly PlaceField[];
  hiddenByDefault: readonly string[];
  showParticipantStatus?: boolean;
  pageSizes: readonly number[];
  /** Without the extension. */
  fileName: string;
  reportTitle: string;
}

/**
 * Creates one notification per race for other views. Reprocessed passings need none, because the backend sends them
 * again as live passings.
 */
export function passingEventsOfChange(
  { affected, status }: PassingsChange,
  checkpoint_token: string | null,
): PassingEvent[] {
  if (status === PASSING_STATUS.RE_PROCESSED) return [];
  const races = groupRowsByKey(affected, ({ race_token }: Passing) => race_token ?? '');
  return [...races.values()].map((passings) => ({
    source: status === null ? 'manual-delete' : 'manual-status-change',
    race_token: passings[0]!.race_token ?? null,
    checkpoint_token,
    participant_tokens: [...new Set(passings.flatMap(({ participant_token }) => participant_token || []))],
  }));
}
