import type { RaceCheckpoint } from '../../renderer/domain/generated/records';
import { CHECKPOINT_TOKEN, CHECKPOINT_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { StoredRace, StoredSegment } from '../storage/records';

type End = Pick<RaceCheckpoint, 'checkpoint_token' | 'lap_id'>;

const isSameEnd = (one: End, other: End) =>
  one.checkpoint_token === other.checkpoint_token && (one.lap_id ?? 0) === (other.lap_id ?? 0);

/**
 * Returns a segment's new start or end after its race's course has changed. An end at the start or finish of the race
 * moves with it. Any other end stays at its checkpoint.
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
  const [passesBefore, passesAfter] = [passes(before), passes(after)];
  // If the number of passes has changed, only the lap can identify the pass.
  return (passesBefore.length === passesAfter.length && passesAfter[passesBefore.indexOf(old)]) || end;
}

export function segmentsToMove(
  segments: Iterable<StoredSegment>,
  before: StoredRace,
  after: StoredRace,
): StoredSegment[] {
  const move = (end: End) => movedEnd(end, before.checkpoints ?? [], after.checkpoints ?? []);
  return [...segments].flatMap((segment) => {
    if (segment.race_token !== before.race_token) return [];
    const from = { checkpoint_token: segment.checkpoint_from, lap_id: segment.lap_from };
    const to = { checkpoint_token: segment.checkpoint_to, lap_id: segment.lap_to };
    const [newFrom, newTo] = [move(from), move(to)];
    if (isSameEnd(from, newFrom) && isSameEnd(to, newTo)) return [];
    // The race now ends where this segment starts.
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
