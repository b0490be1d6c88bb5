/*
 * Compares the version of a race's state with that of the loaded page and refetches the page while
 * it is behind. State versions reach `catchUp` from the rendered state, from polling and from the
 * caller, and the refs in `refetches` carry the progress between those calls. Passings start the
 * polling, and a quiet period ends it.
 */
import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import type { RaceScope } from '../../domain/contracts/readModels';
import {
  activeReadModelVersion,
  matchesRaceScope,
  readModelVersion,
  refetchUntilReadModelVersion,
  type ReadModelRefetch,
} from '../../domain/contracts/readModels';
import { subscribePassingEvents } from '../../domain/stores/passingEvents';
import { isDesktopApp } from '../runMode';

const POLL_MS = 1_000;
const QUIET_MS = 60_000;

interface PollingOptions {
  state: unknown;
  refetchState: () => Promise<unknown>;
  page: unknown;
  refetchPage: () => Promise<unknown>;
  pageKey: string;
  /** How long polling continues after the last passing. */
  quietMs?: number;
}

/**
 * The web build is not notified of changes. While passings arrive, it polls the state of the race, and reloads the page
 * until its version matches the state.
 */
export function useWebPolling(scope: RaceScope, options: PollingOptions) {
  const { event_token, race_token } = scope;
  const { state, page, pageKey } = options;
  // Lets the subscription and its timers call the newest callbacks without subscribing again on
  // every render.
  const latest = useRef(options);
  useLayoutEffect(() => {
    latest.current = options;
  });
  const refetches = useRef<ReadModelRefetch<unknown>>(newRefetches());
  // A version applied to one page says nothing about another, so a new `pageKey` starts with empty
  // refs.
  useEffect(() => {
    refetches.current = newRefetches();
  }, [pageKey]);

  const catchUp = useCallback((newState: unknown) => {
    const running = refetchUntilReadModelVersion({
      refs: refetches.current,
      targetVersion: readModelVersion(newState),
      refetchPage: () => latest.current.refetchPage(),
      getPage: (answer) => answer,
    });
    // A failed reload is dropped here; while polling lasts, the next state read calls `catchUp`
    // again.
    running?.catch(() => undefined);
  }, []);

  const pageVersion = activeReadModelVersion(page);
  // Effects run in the order they are declared. For a new page, this one must follow the reset and
  // precede the catch-up, which would otherwise not know the version already loaded.
  useEffect(() => {
    const { applied } = refetches.current;
    // Never goes down: with 7 applied, a page that reports 5 leaves it at 7.
    if (pageVersion !== null) applied.current = Math.max(applied.current ?? 0, pageVersion);
  }, [pageVersion, pageKey]);

  const stateVersion = readModelVersion(state);
  useEffect(() => {
    if (!isDesktopApp && stateVersion !== null) catchUp({ version: stateVersion });
  }, [stateVersion, pageKey, catchUp]);

  useEffect(() => {
    if (isDesktopApp) return undefined;
    let poll: ReturnType<typeof setInterval> | undefined;
    let quietTimer: ReturnType<typeof setTimeout> | undefined;
    let isReading = false;
    const stop = () => {
      clearInterval(poll);
      // Lets `??=` below create a new interval at the next passing.
      poll = undefined;
    };
    const readState = () => {
      // Skips a tick while the previous read is unanswered, so slow answers do not pile up.
      if (isReading) return;
      isReading = true;
      latest.current
        .refetchState()
        .then(catchUp, () => undefined)
        .finally(() => (isReading = false));
    };
    const unsubscribe = subscribePassingEvents((event) => {
      if (!matchesRaceScope(event, event_token, race_token)) return;
      readState();
      // A burst of passings shares one interval, but each passing restarts the quiet timer. With
      // the default of 60 s, passings at 0 s and 50 s keep the polling going until 110 s.
      poll ??= setInterval(readState, POLL_MS);
      clearTimeout(quietTimer);
      quietTimer = setTimeout(stop, latest.current.quietMs ?? QUIET_MS);
    });
    return () => {
      unsubscribe();
      clearTimeout(quietTimer);
      stop();
    };
  }, [event_token, race_token, catchUp]);

  return catchUp;
}

function newRefetches(): ReadModelRefetch<unknown> {
  return { target: { current: null }, inFlight: { current: null }, applied: { current: null } };
}
