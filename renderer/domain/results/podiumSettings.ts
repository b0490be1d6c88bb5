import { clamp } from '../rules/clamp';

export interface PodiumSettings {
  /** Age-group podiums leave out those who stand on a gender podium. */
  exclude_winners: boolean;
  top_n: number;
}

/** A podium's size, from 1 to 10. */
function clampPodiumTopN(value: unknown, fallback = 3): number {
  const size = value == null ? NaN : Number(value);
  return Number.isFinite(size) ? clamp(Math.trunc(size), 1, 10) : fallback;
}

/** Of a race, or of a request to publish its results. */
export function podiumSettingsFromPublication(
  record: { exclude_winners?: unknown; podium_top_n?: unknown } | null | undefined,
): PodiumSettings {
  return { exclude_winners: record?.exclude_winners !== false, top_n: clampPodiumTopN(record?.podium_top_n) };
}
