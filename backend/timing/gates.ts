import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { EventStore } from '../storage/eventStore';
import type { StoredDevice, StoredPassing, StoredRace } from '../storage/records';
import { isClosedTo } from '../storage/switches';

/**
 * The checkpoints at which a reading may count. An empty list means every checkpoint of the participant's race. Null
 * means none.
 */
export type Choice = readonly string[] | null;

export const choiceOfStored = ({
  checkpoint_choice,
  checkpoint_token,
}: Pick<StoredPassing, 'checkpoint_choice' | 'checkpoint_token'>): Choice =>
  checkpoint_choice ?? (checkpoint_token ? [checkpoint_token] : null);

const listOf = (gates: string[]) => (gates.length > 0 ? gates : undefined);

/** Returns the tokens of the device, checkpoints and race that are closed to a new reading. */
export function closedGates(
  store: EventStore,
  device: StoredDevice | undefined,
  choice: Choice,
  race: StoredRace | undefined,
  timestamp: string,
): string[] | undefined {
  const closed = closedCheckpoints(store, choice, timestamp);
  if (device && isClosedTo(device, timestamp)) closed.push(device.device_token);
  if (race && isClosedTo(race, timestamp)) closed.push(race.race_token);
  return listOf(closed);
}

function closedCheckpoints({ checkpoints }: EventStore, choice: Choice, timestamp: string): string[] {
  const tokens = choice?.length === 0 ? [...checkpoints.keys()] : (choice ?? []);
  return tokens.filter((token) => {
    const checkpoint = checkpoints.get(token);
    return checkpoint !== undefined && isClosedTo(checkpoint, timestamp);
  });
}

/** Removes the closed gates of devices and races that have been opened since. */
export function withoutOpenedGates(store: EventStore, passing: StoredPassing): StoredPassing {
  const { closed_gates, timestamp } = passing;
  const isStillClosed = (token: string) => {
    const gate = store.devices.get(token) ?? store.races.get(token);
    return gate === undefined || isClosedTo(gate, timestamp);
  };
  const closed = (closed_gates ?? []).filter(isStillClosed);
  return closed.length === (closed_gates ?? []).length
    ? passing
    : { ...passing, closed_gates: listOf(closed) };
}

/** A checkpoint that accepted the reading before still accepts it. */
export function closedGatesAfterMove(store: EventStore, passing: StoredPassing, choice: Choice) {
  const opened = withoutOpenedGates(store, passing);
  const { checkpoints } = store;
  const others = (opened.closed_gates ?? []).filter((token) => !checkpoints.has(token));
  const refusedBefore = (token: string) => passing.closed_gates?.includes(token) ?? false;
  const places = choiceOfStored(passing);
  const closed = closedCheckpoints(store, choice, passing.timestamp).filter(
    (token) => refusedBefore(token) || !places?.includes(token),
  );
  return listOf([...closed, ...others]);
}

/**
 * Refuses a passing whose participant was moved to a closed race, unless another race has accepted the passing before.
 * Participants who are moved to a closed race therefore keep their results.
 */
export function withRaceGate(race: StoredRace | undefined, passing: StoredPassing): StoredPassing {
  const former = passing.race_token;
  if (former === (race?.race_token ?? null) || passing.status === PASSING_STATUS.RE_PROCESSED) return passing;
  const closed = passing.closed_gates ?? [];
  const was_let_in = passing.was_let_in || (former !== null && !closed.includes(former));
  if (!race) return was_let_in ? { ...passing, was_let_in } : passing;

  // Skips passings that another race has accepted, and passings that this race has already refused. A refusal remains
  // in force until the operator reprocesses the passing, or until its reader sends it again.
  const isTested = was_let_in || closed.includes(race.race_token);
  if (isTested || !isClosedTo(race, passing.timestamp)) return passing;
  return { ...passing, closed_gates: [...closed, race.race_token] };
}
