/** A race or a checkpoint among which a screen moves. */
export interface Place {
  key: string;
  /** When somebody last came by; 0 for never. */
  lastAt: number;
  hasRows: boolean;
}

export interface Rotation {
  /** Null stands for the first place. */
  key: string | null;
  switchedAt: number;
  /** The newest arrival that was taken into account. */
  seenAt: number;
}

const ACTIVE_MS = 30_000;
const SHORTEST_STAY_MS = 2000;
const ACTIVE_STAY_MS = 15_000;
const IDLE_STAY_MS = 30_000;

export function lastInstantOf(rows: readonly { timestamp?: number }[]): number {
  return Math.max(0, ...rows.map(({ timestamp }) => Number(timestamp)).filter(Number.isFinite));
}

export function newestFirst<Row extends { timestamp?: number }>(rows: readonly Row[]): Row[] {
  return [...rows].sort((a, b) => (Number(b.timestamp) || 0) - (Number(a.timestamp) || 0));
}

/** The first place when its own has left the list, as that of a deleted race. */
export const shownKey = ({ key }: Rotation, places: readonly Place[]) =>
  (places.find((place) => place.key === key) ?? places[0])?.key;

/** The next place, or the one before, round the list. From a key that is not in it, the first or the last. */
export function neighbourOf(
  key: string | undefined,
  places: readonly Place[],
  step: 1 | -1,
): Place | undefined {
  const index = places.findIndex((place) => place.key === key);
  if (index === -1) return places[step === 1 ? 0 : places.length - 1];
  return places[(index + step + places.length) % places.length];
}

/** Goes where people arrive, with one switch at most. Answers the same record when nothing changes. */
export function followActivity(rotation: Rotation, places: readonly Place[], now: number): Rotation {
  const current = shownKey(rotation, places);
  const { next, seenAt: followedAt } = nextPlace(rotation, current, places, now);
  const key = next?.key ?? current;
  const seenAt = places.find((place) => place.key === key)?.hasRows ? followedAt : 0;
  if (next && key !== current) return { key: next.key, switchedAt: now, seenAt };
  return seenAt === rotation.seenAt ? rotation : { ...rotation, seenAt };
}

function nextPlace(
  { switchedAt, seenAt }: Rotation,
  current: string | undefined,
  places: readonly Place[],
  now: number,
): { next?: Place; seenAt: number } {
  // A display whose clock is put back must not stand still for as long.
  const stayed = Math.abs(now - switchedAt);
  if (places.length === 0 || stayed < SHORTEST_STAY_MS) return { seenAt };

  const active = places.filter(({ lastAt }) => lastAt >= now - ACTIVE_MS);
  if (active.length === 0) {
    const movesOn = places.length > 1 && stayed >= IDLE_STAY_MS;
    return { next: movesOn ? neighbourOf(current, places, 1) : undefined, seenAt };
  }

  const newest = active.reduce((best, place) => (place.lastAt > best.lastAt ? place : best));
  const followed = { seenAt: Math.max(seenAt, newest.lastAt) };
  const isFreshElsewhere = newest.lastAt > seenAt && newest.key !== current;
  if (active.length === 1 || isFreshElsewhere) return { next: newest, ...followed };
  return { next: stayed >= ACTIVE_STAY_MS ? neighbourOf(current, active, 1) : undefined, ...followed };
}
