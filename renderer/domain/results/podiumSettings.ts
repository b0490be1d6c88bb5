import { clamp } from '../rules/clamp';

export interface PodiumSettings {
  /** Whether participants on a gender podium are left out of the age-group podiums. */
  exclude_winners: boolean;
  top_n: number;
}

/** Limits the size of a podium to 1 to 10 places. */
function clampPodiumTopN(value: unknown, fallback = 3): number {
  const size = value == null ? NaN : Number(value);
  return Number.isFinite(size) ? clamp(Math.trunc(size), 1, 10) : fallback;
}

/** Reads the settings from a race, or from a request to publish its results. */
export function podiumSettingsFromPublication(
  record: { exclude_winners?: unknown; podium_top_n?: unknown } | null | undefined,
): PodiumSettings {
  return { exclude_winners: record?.exclude_winners !== false, top_n: clampPodiumTopN(record?.podium_top_n) };
}
