import { useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import type { Passing } from '../../domain/generated/records';
import type { ParticipantStatusUpdate, PassingEvent } from '../../domain/stores/passingEvents';

/** A busy race sends many passings per second, and each update costs time in every view. */
export const PASSINGS_BATCH = { batchWindowMs: 250, maxBatchSize: 250 };

interface BatchQueueOptions<Item> {
  batchWindowMs?: number;
  maxBatchSize?: number;
  onFlush?: (items: Item[]) => void;
}

interface BatchQueue<Item> {
  enqueue: (item: Item | null | undefined) => void;
  enqueueMany: (items: readonly (Item | null | undefined)[] | null | undefined) => void;
  flush: () => void;
}

/**
 * Delivers items together: `batchWindowMs` after the first item, or when there are `maxBatchSize` items. Waiting items
 * are dropped when the component unmounts.
 */
export function useBatchQueue<Item>({
  batchWindowMs = 0,
  maxBatchSize = 0,
  onFlush,
}: BatchQueueOptions<Item>): BatchQueue<Item> {
  const latestOnFlush = useRef(onFlush);
  useLayoutEffect(() => {
    latestOnFlush.current = onFlush;
  });

  const { drop, ...queue } = useMemo(
    () => createBatchQueue<Item>(batchWindowMs, maxBatchSize, (items) => latestOnFlush.current?.(items)),
    [batchWindowMs, maxBatchSize],
  );
  useEffect(() => drop, [drop]);
  return queue;
}

function createBatchQueue<Item>(
  batchWindowMs: number,
  maxBatchSize: number,
  onFlush: (items: Item[]) => void,
): BatchQueue<Item> & { drop: () => void } {
  let waiting: Item[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;

  function takeAll(): Item[] {
    clearTimeout(timer);
    timer = undefined;
    const items = waiting;
    waiting = [];
    return items;
  }

  function flush(): void {
    const items = takeAll();
    if (items.length > 0) onFlush(items);
  }

  function enqueueMany(items: readonly (Item | null | undefined)[] | null | undefined): void {
    for (const item of items ?? []) if (item != null) waiting.push(item);
    if (waiting.length === 0) return;

    const isFull = maxBatchSize > 0 && waiting.length >= maxBatchSize;
    if (isFull || batchWindowMs <= 0) flush();
    else timer ??= setTimeout(flush, batchWindowMs);
  }

  return { enqueue: (item) => enqueueMany([item]), enqueueMany, flush, drop: () => void takeAll() };
}

export function groupPassingEvents(passings: readonly Passing[] = []): PassingEvent[] {
  const groups = new Map<string, Passing[]>();
  for (const passing of passings) {
    const { event_token, race_token, checkpoint_token } = passing;
    const key = race_token
      ? `${race_token}::${checkpoint_token ?? ''}`
      : `event::${event_token ?? 'unknown'}`;
    const group = groups.get(key);
    if (group) group.push(passing);
    else groups.set(key, [passing]);
  }
  return [...groups.values()].map(passingEventOf);
}

function passingEventOf(passings: Passing[]): PassingEvent {
  const { event_token = null, race_token, checkpoint_token = null } = passings[0]!;
  const participants = passings.map(({ participant_token }) => String(participant_token ?? '').trim());
  const event: PassingEvent = {
    source: 'local',
    event_token,
    race_token: race_token || null,
    checkpoint_token: race_token ? checkpoint_token : null,
    passing_token: passings.findLast((passing) => passing.passing_token != null)?.passing_token ?? null,
    timestamp: passings.findLast((passing) => passing.timestamp != null)?.timestamp ?? null,
    participant_tokens: [...new Set(participants)].filter((token) => token !== ''),
  };
  event.participantUpdates = passings.flatMap((passing) => participantUpdateOf(passing, event));
  return race_token ? event : { ...event, eventScopeOnly: true, orphanCount: passings.length };
}

function participantUpdateOf(
  passing: Passing,
  { event_token = null, race_token = null }: PassingEvent,
): ParticipantStatusUpdate[] {
  const { participant_token, participant_status, passing_token = null, timestamp = null } = passing;
  if (!participant_token || !participant_status) return [];
  const status = participant_status;
  return [
    { participant_token, participant_status, status, passing_token, timestamp, race_token, event_token },
  ];
}
