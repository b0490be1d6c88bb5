import type { RaceCheckpoint } from '../../renderer/domain/generated/records';
import { CHECKPOINT_TOKEN, CHECKPOINT_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { StoredRace, StoredSegment } from '../storage/records';

type End = Pick<RaceCheckpoint, 'checkpoint_token' | 'lap_id'>;

const isSameEnd = (one: End, other: End) =>
  one.checkpoint_token === other.checkpoint_token && (one.lap_id ?? 0) === (other.lap_id ?? 0);

/**
 * Where an end of a segment lies on the changed course. The start and the finish stay the start and the finish, whatever
 * checkpoint serves them; any other pass stays with its checkpoint. An end that has no place any more is left as it is.
 */
function movedEnd(end: End, before: readonly RaceCheckpoint[], after: readonly RaceCheckpoint[]): End {
  if (end.checkpoint_token === CHECKPOINT_TOKEN.GUNSHOT) return end;
  const old = before.find((entry) => isSameEnd(entry, end));
  if (!old) return end;
  const isEndOfRace =
    old.checkpoint_type === CHECKPOINT_TYPE.START || old.checkpoint_type === CHECKPOINT_TYPE.FINISH;
  const sameRole = after.find((entry) => entry.checkpoint_type === old.checkpoint_type);
  if (isEndOfRace && sameRole) return sameRole;

  const passes = (entries: readonly RaceCheckpoint[]) =>
    entries.filter((entry) => entry.checkpoint_token === old.checkpoint_token);
  const [formerly, now] = [passes(before), passes(after)];
  // With a pass more or less, nobody can tell which one was meant but by its lap.
  return (formerly.length === now.length && now[formerly.indexOf(old)]) || end;
}

/** The segments of a race whose ends move with a change of its course. */
export function segmentsToMove(
  segments: Iterable<StoredSegment>,
  before: StoredRace,
  after: StoredRace,
): StoredSegment[] {
  const place = (end: End) => movedEnd(end, before.checkpoints ?? [], after.checkpoints ?? []);
  return [...segments].flatMap((segment) => {
    if (segment.race_token !== before.race_token) return [];
    const from = { checkpoint_token: segment.checkpoint_from, lap_id: segment.lap_from };
    const to = { checkpoint_token: segment.checkpoint_to, lap_id: segment.lap_to };
    const [newFrom, newTo] = [place(from), place(to)];
    if (isSameEnd(from, newFrom) && isSameEnd(to, newTo)) return [];
    // The race now ends where this one began: nothing is left of it.
    if (isSameEnd(newFrom, newTo)) return [];
    return {
      ...segment,
      checkpoint_from: newFrom.checkpoint_token,
      lap_from: newFrom.lap_id,
      checkpoint_to: newTo.checkpoint_token,
      lap_to: newTo.lap_id,
    };
  });
}
