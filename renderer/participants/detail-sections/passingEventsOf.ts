/*
 * Reduces passings to one event for each distinct pair of race and checkpoint, in the order in
 * which the pairs first appear.
 */
import type { Passing } from '../../domain/generated/records';
import type { PassingEvent } from '../../domain/stores/passingEvents';

/** Returns one notification for each checkpoint and race, which makes open views refresh. */
export function passingEventsOf(passings: readonly Passing[]): PassingEvent[] {
  const events = new Map<string, PassingEvent>();
  // Missing tokens become null, so undefined and null fall under the same key.
  for (const { race_token = null, checkpoint_token = null, participant_token } of passings) {
    // As JSON, the two parts cannot run together, and null stays distinct from the text "null".
    const key = JSON.stringify([race_token, checkpoint_token]);
    const participant_tokens = participant_token ? [participant_token] : [];
    // The first passing of a pair supplies the participant, so the list is expected to belong to
    // one participant.
    if (!events.has(key)) events.set(key, { race_token, checkpoint_token, participant_tokens });
  }
  return [...events.values()];
}
