import type { TypedDocumentNode } from '@apollo/client';
import { useApolloClient } from '@apollo/client/react';
import { useEffect, useEffectEvent, useState } from 'react';
import {
  GetCheckpointPassingsPageDocument,
  GetEventDashboardPassingsPageDocument,
} from '../../data/generated/graphql';
import { subscribeLivePassings, useResetCount } from '../../data/live/liveEvents';
import { useScopedNoCacheQuery } from '../../data/live/useScopedNoCacheQuery';
import type { Passing } from '../../domain/generated/records';
import { greatestPassingToken } from '../../domain/stores/passingTokens';
import { usePagedSearch } from '../../grids/state/usePagedSearch';
import { useTabState } from '../../tabs/tabMemory';
import {
  changeRows,
  expireLiveRows,
  LIVE_ROW_LIFETIME_MS,
  LIVE_ROW_MARGIN_MS,
  NO_PAGE,
  addLivePassings,
  applyServerPage,
  type PageRequest,
} from './livePage';

/** Selects the passings of an event, of a checkpoint, or of a checkpoint in one race. */
export interface PassingsScope {
  event_token: string;
  checkpointToken?: string;
  raceToken?: string;
}

export type PassingsPage = ReturnType<typeof usePassingsPage>;

type PageAnswer = Partial<
  Record<
    'getCheckpointPassingsPage' | 'getEventDashboardPassingsPage',
    { items?: (Passing | null)[] | null; total_count?: number | null; newest?: string | null } | null
  >
>;

const NO_ROWS: Passing[] = [];

/**
 * Loads one page of passings, with the newest first. New passings are added only while the newest ones are on screen.
 * Anywhere else, they would move the rows under the mouse.
 *
 * The page is stored in the tab. It is discarded after a reset, or when `generation` changes.
 */
export function usePassingsPage(scope: PassingsScope, generation = 0) {
  const { event_token, checkpointToken, raceToken } = scope;
  const resetCount = useResetCount(event_token, raceToken);
  const { window, paging, filterModel, isNarrowed, onPagingChange, onFilterChange } =
    usePagingUntilReset(resetCount);
  const [page, setPage] = useTabState('passings', NO_PAGE);
  const [showsNewest, setShowsNewest] = useState(true);
  const isLive = paging.page === 0 && showsNewest;
  /**
   * If the list is not live, it contains no passings after this one. Not stored in the tab, so that the list is reloaded
   * when the tab is shown again.
   */
  const [newest, setNewest] = useState<string | null>(null);
  /** A response can be older than the live passings on screen, so `newest` never goes back. */
  const updateNewest = (passings: readonly Passing[]) =>
    setNewest((known) => greatestPassingToken([{ passing_token: known }, ...passings]));

  const countScope = JSON.stringify([
    event_token,
    checkpointToken,
    raceToken,
    window.search,
    window.column_filter,
    resetCount,
    generation,
  ]);
  const request: PageRequest = {
    countScope,
    scope: JSON.stringify([countScope, paging]),
    limit: paging.pageSize,
    allowLive: isLive && !isNarrowed,
  };

  const checkpointVariables = checkpointToken && {
    checkpoint_token: checkpointToken,
    race_token: raceToken ?? null,
  };
  const client = useApolloClient();
  const query = (
    checkpointVariables ? GetCheckpointPassingsPageDocument : GetEventDashboardPassingsPageDocument
  ) as TypedDocumentNode<PageAnswer>;
  const variables = { event_token, ...checkpointVariables, ...window, view: 'RAW' };
  const { isLoading, hasFailed, refresh } = useScopedNoCacheQuery({
    query,
    variables: { ...variables, newest: isLive ? null : newest },
    scope: countScope,
    onRead: () => {
      const sentAt = performance.now();
      return (data) => {
        const { rows: sourceRows, total: totalCount, newest } = partOf(data);
        updateNewest([{ passing_token: newest }]);
        setPage((before) => applyServerPage(before, request, { sourceRows, totalCount }, sentAt));
      };
    },
  });

  const addLive = useEffectEvent((passings: readonly Passing[]) => {
    const incoming = request.allowLive ? passings.filter((passing) => isShownLive(passing, scope)) : [];
    if (incoming.length === 0) return;
    const now = performance.now();
    setPage((before) => addLivePassings(before, request, incoming, now));
    updateNewest(incoming);
  });
  useEffect(() => subscribeLivePassings((passings) => addLive(passings)), []);

  const arrivals = [...page.arrivedAt.values()];
  useMoment(Math.max(...arrivals) + LIVE_ROW_MARGIN_MS, () => void refresh());
  useMoment(Math.min(...arrivals) + LIVE_ROW_LIFETIME_MS, (now) =>
    setPage((before) => expireLiveRows(before, now)),
  );

  const hasPage = page.scope === request.scope;
  const rows = hasPage ? page.rows : NO_ROWS;
  return {
    rows,
    rowCount: Math.max(rows.length, page.countScope === countScope ? page.totalCount : 0),
    hasPage,
    isLoading,
    hasFailed,
    refresh,
    async readPart(part: { offset: number; limit: number }) {
      const request = { query, variables: { ...variables, ...part }, fetchPolicy: 'no-cache' } as const;
      return partOf((await client.query(request)).data);
    },
    /** `status` is null if the passings were deleted. */
    changeLocally(tokens: readonly string[], status: string | null): void {
      const now = performance.now();
      setPage((before) => changeRows(before, tokens, status, now));
    },
    setShowsNewest,
    paginationModel: paging,
    onPaginationModelChange: onPagingChange,
    filterModel,
    onFilterModelChange: onFilterChange,
  };
}

function partOf(data: PageAnswer | undefined) {
  const answer = data?.getCheckpointPassingsPage ?? data?.getEventDashboardPassingsPage;
  const rows = (answer?.items ?? []).flatMap((row) => (row?.passing_token ? row : []));
  return { rows, total: answer?.total_count ?? 0, newest: answer?.newest ?? null };
}

function usePagingUntilReset(resetCount: number) {
  const { showFirstPage, ...pagedSearch } = usePagedSearch('passings');
  const [knownResets, setKnownResets] = useTabState('passings: resets', resetCount);
  if (knownResets !== resetCount) {
    setKnownResets(resetCount);
    showFirstPage();
  }
  return pagedSearch;
}

/** A page for a checkpoint does not add live passings without a participant. They appear after the next request. */
function isShownLive(passing: Passing, { event_token, checkpointToken, raceToken }: PassingsScope): boolean {
  if (!passing.passing_token || (passing.event_token ?? event_token) !== event_token) return false;
  if (!checkpointToken) return true;
  const isOfRace = !raceToken || passing.race_token === raceToken;
  return isOfRace && passing.checkpoint_token === checkpointToken && Boolean(passing.participant_token);
}

/** `moment` is a value of `performance.now()`. If it is infinite, the action is never called. */
function useMoment(moment: number, action: (now: number) => void): void {
  const act = useEffectEvent(action);
  useEffect(() => {
    if (!Number.isFinite(moment)) return;
    const timer = setTimeout(() => act(performance.now()), moment + TIMER_SLACK_MS - performance.now());
    return () => clearTimeout(timer);
  }, [moment]);
}

/** Timers may fire slightly early. */
const TIMER_SLACK_MS = 50;
