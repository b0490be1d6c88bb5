import type { Passing, Race } from '../../domain/generated/records';
import { isValidPassingStatus } from '../../domain/rules/statuses';
import { trimToNull } from '../../domain/rules/recordValues';

export type CompatibilitySeverity = 'NONE' | 'LOW' | 'MEDIUM' | 'HIGH';

/** How many of a participant's passings would still count in another race. */
export interface PassingsCompatibility {
  severity: CompatibilitySeverity;
  target_race_token: string;
  target_race_name: string;
  target_checkpoint_count: number;
  rankable_count: number;
  compatible_count: number;
  incompatible_count: number;
  /** None of the participant's valid passings would count in the other race. */
  zero_overlap: boolean;
}

export function assessPassingsCompatibility(
  passings: readonly (Passing | null)[] | null | undefined,
  targetRace: Pick<Race, 'race_token' | 'name' | 'checkpoints'> | null | undefined,
): PassingsCompatibility {
  const course = new Set(
    (targetRace?.checkpoints ?? []).flatMap(({ checkpoint_token }) => trimToNull(checkpoint_token) ?? []),
  );
  const rankable = (passings ?? []).filter((passing) => isRankablePassingStatus(passing?.status));
  const compatible = rankable.filter((passing) => course.has(trimToNull(passing?.checkpoint_token) ?? ''));
  const counts = {
    rankable_count: rankable.length,
    compatible_count: compatible.length,
    incompatible_count: rankable.length - compatible.length,
    zero_overlap: rankable.length > 0 && compatible.length === 0,
  };
  return {
    ...counts,
    severity: severityOf(counts),
    target_race_token: trimToNull(targetRace?.race_token) ?? '',
    target_race_name: trimToNull(targetRace?.name) ?? '',
    target_checkpoint_count: course.size,
  };
}

function isRankablePassingStatus(status: unknown): boolean {
  return isValidPassingStatus(
    String(status ?? '')
      .trim()
      .toUpperCase(),
  );
}

type Counts = Pick<PassingsCompatibility, 'compatible_count' | 'incompatible_count' | 'zero_overlap'>;

function severityOf({ compatible_count, incompatible_count, zero_overlap }: Counts): CompatibilitySeverity {
  if (zero_overlap) return 'HIGH';
  if (incompatible_count === 0) return 'NONE';
  return incompatible_count >= compatible_count ? 'MEDIUM' : 'LOW';
}
