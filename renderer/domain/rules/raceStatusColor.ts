/**
 * Picks the theme colour for a race's status. Processing is checked first, so a started race that
 * no longer processes passings gets `notProcessingPassings`.
 */
export interface RaceStatusTheme {
  palette: {
    raceStatusColors: { started: string; notStarted: string; notProcessingPassings: string; default: string };
  };
}

/** `started` is null if the race has no start time. */
export function raceStatusColor(
  processPassings: boolean | null | undefined,
  started: boolean | null | undefined,
  { palette }: RaceStatusTheme,
): string {
  const colors = palette.raceStatusColors;
  if (!processPassings) return colors.notProcessingPassings;
  // Loose equality catches undefined as well as null.
  if (started == null) return colors.default;
  return started ? colors.started : colors.notStarted;
}
