import { clamp } from '../rules/clamp';

export interface PodiumSettings {
  /** Whether participants on a gender podium are left out of the age-group podiums. */
  exclude_winners: boolean;
  top_n: number;
}

function clampPodiumTopN(value: unknown, fallback = 3): number {
  const size = value == null ? NaN : Number(value);
  return Number.isFinite(size) ? clamp(Math.trunc(size), 1, 10) : fallback;
}

export function podiumSettingsFromPublication(
  record: { exclude_winners?: unknown; podium_top_n?: unknown } | null | undefined,
): PodiumSettings {
  return { exclude_winners: record?.exclude_winners !== false, top_n: clampPodiumTopN(record?.podium_top_n) };
}
