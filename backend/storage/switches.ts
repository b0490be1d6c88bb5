import { MAX_HISTORY } from './ranges';
import type { Switch, SwitchFacts } from './timingFacts';

type Switched = SwitchFacts & { process_passings?: boolean | null };

/** If the record was opened or closed to readings, adds the current time to its history. */
export function withSwitch<Kind extends Switched>(old: Kind | undefined, next: Kind, now: string): Kind {
  const isOpen = Boolean(next.process_passings);
  if (!old || Boolean(old.process_passings) === isOpen) return next;
  const switches = [...(next.switches ?? []), { at: now, is_open: isOpen }];
  return { ...next, switches: switches.slice(-MAX_HISTORY) };
}

/**
 * Whether the gate refuses a reading. This requires that the gate is closed now and was also closed at the time of the
 * reading. A reading from a time when the gate was open counts, however late it is uploaded.
 */
export const isClosedTo = (gate: Switched, timestamp: string): boolean =>
  !gate.process_passings && !wasOpenAt(gate, timestamp);

export function wasOpenAt({ process_passings, switches = [] }: Switched, timestamp: string): boolean {
  let next: Switch | undefined;
  for (const each of switches.toReversed()) {
    // A switch with a later time than the next one was recorded with a wrong clock.
    if (next && each.at > next.at) continue;
    if (each.at <= timestamp) return each.is_open;
    next = each;
  }
  // Before the first switch, the gate was in the opposite state.
  return next ? !next.is_open : Boolean(process_passings);
}

export const wasOpenSince = ({ process_passings, switches = [] }: Switched, since: string): boolean =>
  Boolean(process_passings) || switches.some(({ at }) => at > since);

/** Removes the record's history. If the record is closed, it then refuses even readings from times when it was open. */
export const withoutSwitches = <Kind extends SwitchFacts>(record: Kind): Kind => ({
  ...record,
  switches: [],
});
