import { MOST_REMEMBERED } from './ranges';
import type { Switch, SwitchFacts } from './timingFacts';

type Switched = SwitchFacts & { process_passings?: boolean | null };

/** The record that is about to be stored, with a note of when it was opened or closed to readings. */
export function withSwitch<Kind extends Switched>(old: Kind | undefined, next: Kind, now: string): Kind {
  const isOpen = Boolean(next.process_passings);
  if (!old || Boolean(old.process_passings) === isOpen) return next;
  const switches = [...(next.switches ?? []), { at: now, is_open: isOpen }];
  return { ...next, switches: switches.slice(-MOST_REMEMBERED) };
}

/**
 * Whether a reading that is stored now comes too late or too early: closed now, and closed when it was read. So what
 * was read in open times counts, however late it is uploaded.
 */
export const isClosedTo = (gate: Switched, timestamp: string): boolean =>
  !gate.process_passings && !wasOpenAt(gate, timestamp);

export function wasOpenAt({ process_passings, switches = [] }: Switched, timestamp: string): boolean {
  let next: Switch | undefined;
  for (const each of switches.toReversed()) {
    // One that lay in the future when the next was noted is of a wrong clock.
    if (next && each.at > next.at) continue;
    if (each.at <= timestamp) return each.is_open;
    next = each;
  }
  // Before the first switch it was the other way round.
  return next ? !next.is_open : Boolean(process_passings);
}

export const wasOpenSince = ({ process_passings, switches = [] }: Switched, since: string): boolean =>
  Boolean(process_passings) || switches.some(({ at }) => at > since);

/** For a reset: a reading that is stored again counts only where it is open from now on. */
export const withoutSwitches = <Kind extends SwitchFacts>(record: Kind): Kind => ({
  ...record,
  switches: [],
});
