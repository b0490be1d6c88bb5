/*
 * Passes events about passings to listeners, and lets a React view refetch its data when a
 * relevant event arrives. `emitPassingEvent` calls the listeners in a set shared by the whole
 * module. The hook's listener filters each event and reports it to a `RefetchScheduler`, which
 * gets the timing options and access to the current `onRefetch`. A view's own changes skip the
 * filter and reach the same scheduler through the returned function.
 */
import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { RefetchScheduler, type RefetchTiming } from './refetchScheduler';

export const RACE_VIEW_BUFFER_MS = 500;
export const RACE_VIEW_SETTLE_MS = 3_500;
export const PARTICIPANTS_REFETCH_DEBOUNCE_MS = 500;
export const REFETCH_DEBOUNCE_MS = 1_000;
export const REFETCH_MIN_INTERVAL_SLOW_MS = 10_000;
export const REFETCH_SETTLE_MS = 3_500;
export const PARTICIPANTS_REFETCH_MIN_INTERVAL_MS = 5_000;
export const REFETCH_MIN_INTERVAL_MS = 5_000;
/**
 * The longest time that a view waits for a break between passings. In a city race, participants finish for hours
 * without a break.
 */
export const MAX_REFETCH_WAIT_MS = 10_000;
export const LOCAL_REFETCH_DEBOUNCE_MS = 250;
export const LOCAL_REFETCH_MIN_INTERVAL_MS = 1_000;
export const LOCAL_REFETCH_SETTLE_MS = 1_000;

export type ParticipantStatusUpdate = {
  participant_token: string;
  participant_status: string;
  status: string;
  passing_token: string | null;
  timestamp: string | null;
  race_token: string | null;
  event_token: string | null;
};

export type PassingEvent = {
  source?: string;
  event_token?: string | null;
  race_token?: string | null;
  checkpoint_token?: string | null;
  passing_token?: string | null;
  timestamp?: string | null;
  participant_tokens?: string[];
  participantUpdates?: ParticipantStatusUpdate[];
  /** Whether the passings belong to the event, but to none of its races. */
  eventScopeOnly?: boolean;
  orphanCount?: number;
};

type PassingEventListener = (event: PassingEvent) => void;
const listeners = new Set<PassingEventListener>();

/** Ignores events with neither a race token nor an event token. */
export function emitPassingEvent(event: PassingEvent): void {
  if (!event.race_token && !event.event_token) return;
  for (const listener of listeners) {
    // Errors are caught per listener, so that the remaining listeners still get the event.
    try {
      listener(event);
    } catch (error) {
      console.error('[ResultsStore] passing event listener error', error);
    }
  }
}

export function subscribePassingEvents(listener: PassingEventListener): () => void {
  // Even then the caller gets a function, so it can unsubscribe without a check.
  if (typeof listener !== 'function') return () => undefined;
  // A set holds a function only once, so subscribing it twice still gives one call per event, and
  // either returned function removes it.
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export type PassingEventFilter = {
  raceToken?: string | null;
  checkpointToken?: string | null;
  participantToken?: string | null;
};

/** Returns a function with which the view reports its own changes. */
export function useRefetchOnPassingEvents({
  raceToken = null,
  checkpointToken = null,
  participantToken = null,
  debounceMs = REFETCH_DEBOUNCE_MS,
  minIntervalMs = 0,
  settleMs = 0,
  refreshDuringActivity = true,
  maxWaitMs = 0,
  isActive = true,
  onRefetch,
}: PassingEventFilter &
  Partial<RefetchTiming> & {
    isActive?: boolean;
    onRefetch?: () => unknown;
  }): () => void {
  // The scheduler reads the current values through this ref. A new `onRefetch` on every render
  // therefore doesn't create a new scheduler.
  const view = useRef({ isActive, onRefetch });
  const scheduler = useRef<RefetchScheduler>(null);
  // Layout effects run before the effects below, so `resume` already finds the new values.
  useLayoutEffect(() => {
    view.current = { isActive, onRefetch };
  });

  // A changed filter or timing option stops the old scheduler and starts a new one. `isActive` and
  // `onRefetch` are left out of the dependencies, because they are read through `view`.
  useEffect(() => {
    const timing = { debounceMs, minIntervalMs, settleMs, refreshDuringActivity, maxWaitMs };
    const current = new RefetchScheduler(timing, () => view.current);
    scheduler.current = current;
    const unsubscribe = subscribePassingEvents((event) => {
      if (isRelevant(event, { raceToken, checkpointToken, participantToken })) current.noteEvent();
    });
    return () => {
      unsubscribe();
      current.stop();
    };
  }, [
    raceToken,
    checkpointToken,
    participantToken,
    debounceMs,
    minIntervalMs,
    settleMs,
    refreshDuringActivity,
    maxWaitMs,
  ]);

  // Must stay below the effect that creates the scheduler: effects run in order, so the scheduler
  // exists at the first `resume`.
  useEffect(() => {
    if (isActive) scheduler.current?.resume();
  }, [isActive]);

  // Keeps its identity across renders, and reaches a replaced scheduler too, because it reads the
  // ref at each call.
  return useCallback(() => scheduler.current?.noteEvent(), []);
}

/**
 * An event is excluded only by a race, checkpoint or participant that differs from the filter, not
 * by a field that it lacks. With the filter `raceToken: 'A'`, an event with only an event token is
 * relevant.
 */
function isRelevant(event: PassingEvent, filter: PassingEventFilter): boolean {
  const { raceToken, checkpointToken, participantToken } = filter;
  // A view with any filter ignores such events.
  if (event.eventScopeOnly) return !raceToken && !checkpointToken && !participantToken;
  if (raceToken && event.race_token && event.race_token !== raceToken) return false;
  if (checkpointToken && event.checkpoint_token && event.checkpoint_token !== checkpointToken) return false;
  if (!participantToken) return true;

  const participants = namedParticipants(event);
  // An event that names no participants could concern this one, so it counts as relevant.
  return participants.length === 0 || participants.includes(String(participantToken).trim());
}

/**
 * Some of these names are not in `PassingEvent`, which is why `namedParticipants` reads the event
 * as a plain record.
 */
const PARTICIPANT_FIELDS = [
  'participant_token',
  'participantToken',
  'participant_tokens',
  'participantTokens',
  'participantUpdates',
  'participants',
  'passings',
  'rows',
  'items',
];

/** Events contain participants as tokens, as records, or as lists of either. */
function namedParticipants(event: object): string[] {
  const fields = event as Record<string, unknown>;
  return PARTICIPANT_FIELDS.flatMap((field) => participantTokensIn(fields[field]));
}

/**
 * For example, `[{ participant_token: ' P2 ' }, 'P1', null]` gives `['P2', 'P1']`.
 */
function participantTokensIn(value: unknown): string[] {
  if (value == null) return [];
  if (Array.isArray(value)) return value.flatMap(participantTokensIn);
  if (typeof value !== 'object') return [String(value).trim()].filter(Boolean);

  const record = value as { participant_token?: unknown; participantToken?: unknown };
  // The recursion trims the record's token, and drops it if it is missing or blank.
  return participantTokensIn(record.participant_token ?? record.participantToken);
}
