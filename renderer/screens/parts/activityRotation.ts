/** A race or checkpoint in the rotation of a screen. */
export interface RotationItem {
  key: string;
  /** 0 if nobody has arrived. */
  lastArrivalTs: number;
  hasRows: boolean;
}

export interface Rotation {
  /** Null until the first switch. */
  key: string | null;
  switchedAt: number;
  /** The newest arrival that the rotation has already reacted to. */
  seenAt: number;
}

const ACTIVE_MS = 30_000;
const MIN_STAY_MS = 2000;
const ACTIVE_STAY_MS = 15_000;
const IDLE_STAY_MS = 30_000;

export function newestTimestamp(rows: readonly { timestamp?: number }[]): number {
  return Math.max(0, ...rows.map(({ timestamp }) => Number(timestamp)).filter(Number.isFinite));
}

export function newestFirst<Row extends { timestamp?: number }>(rows: readonly Row[]): Row[] {
  return [...rows].sort((a, b) => (Number(b.timestamp) || 0) - (Number(a.timestamp) || 0));
}

export const shownKey = ({ key }: Rotation, items: readonly RotationItem[]) =>
  (items.find((item) => item.key === key) ?? items[0])?.key;

/**
 * The first item follows the last item. If there is no item with this key, returns the first item for a step forward,
 * and the last item for a step back.
 */
export function neighbourOf(
  key: string | undefined,
  items: readonly RotationItem[],
  step: 1 | -1,
): RotationItem | undefined {
  const index = items.findIndex((item) => item.key === key);
  if (index === -1) return items[step === 1 ? 0 : items.length - 1];
  return items[(index + step + items.length) % items.length];
}

/**
 * Switches to the item where participants are arriving, or to the next item after a while. Returns the same object if
 * nothing changes.
 */
export function followActivity(rotation: Rotation, items: readonly RotationItem[], now: number): Rotation {
  const current = shownKey(rotation, items);
  const { next, seenAt: followedAt } = nextItem(rotation, current, items, now);
  const key = next?.key ?? current;
  const seenAt = items.find((item) => item.key === key)?.hasRows ? followedAt : 0;
  if (next && key !== current) return { key: next.key, switchedAt: now, seenAt };
  return seenAt === rotation.seenAt ? rotation : { ...rotation, seenAt };
}

function nextItem(
  { switchedAt, seenAt }: Rotation,
  current: string | undefined,
  items: readonly RotationItem[],
  now: number,
): { next?: RotationItem; seenAt: number } {
  // The difference is negative after the display's clock is set back, and the rotation would stop.
  const stayed = Math.abs(now - switchedAt);
  if (items.length === 0 || stayed < MIN_STAY_MS) return { seenAt };

  const active = items.filter(({ lastArrivalTs }) => lastArrivalTs >= now - ACTIVE_MS);
  if (active.length === 0) {
    const movesOn = items.length > 1 && stayed >= IDLE_STAY_MS;
    return { next: movesOn ? neighbourOf(current, items, 1) : undefined, seenAt };
  }

  const newest = active.reduce((best, item) => (item.lastArrivalTs > best.lastArrivalTs ? item : best));
  const followed = { seenAt: Math.max(seenAt, newest.lastArrivalTs) };
  const isFreshElsewhere = newest.lastArrivalTs > seenAt && newest.key !== current;
  if (active.length === 1 || isFreshElsewhere) return { next: newest, ...followed };
  return { next: stayed >= ACTIVE_STAY_MS ? neighbourOf(current, active, 1) : undefined, ...followed };
}
