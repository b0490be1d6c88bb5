/*
 * Reads participant counts for the menu from the registration summary, with 0 for whatever is
 * absent or not a number.
 */
import type { ParticipantsRegistrationSummary, Race } from '../../domain/generated/records';

/** The token of the list entry for the whole event. */
export const ALL_RACES = 'all';

type Summary = ParticipantsRegistrationSummary | null;

export function participantsTotal(summary: Summary): number {
  return Number(summary?.total_participants?.[0]?.count) || 0;
}

export function participantsOfRace(summary: Summary, race: Race): number {
  if (race.race_token === ALL_RACES) return participantsTotal(summary);
  // Summary rows are matched by race name, not by token.
  return Number(summary?.races_summary?.find((row) => row?.value === race.name)?.count) || 0;
}
