/*
 * Keeps the filters of the lookup dialog and supplies the matching participants. `useFilters` owns
 * the filter state, and its values go either to the backend through `useLookupPage` or to
 * `lookUpEntries` for a search in the group's own rows. Just one of the two sources is active at a
 * time, and both give a `LookupResult`. The filters have to be settled first, because the request
 * and the local search are built from them.
 */
import { skipToken, useQuery } from '@apollo/client/react';
import { useDeferredValue, useEffect, useMemo, useState } from 'react';
import { GetEventDashboardCheckpointLookupPageDocument } from '../../data/generated/graphql';
import type {
  CheckpointCrossingStatus,
  CheckpointProgressGroup,
  CheckpointProgressRow,
} from '../../domain/results/checkpointProgress';
import { REFETCH_DEBOUNCE_MS } from '../../domain/stores/passingEvents';
import { useDeferredSnapshot } from '../../domain/stores/useDeferredSnapshot';
import { LOOKUP_PAGE_SIZE, lookUpEntries, parseLookupPage, type LookupResult } from './checkpointLookupModel';

export interface CheckpointLookupProps {
  open: boolean;
  group: CheckpointProgressGroup | null;
  eventToken?: string | null;
  /** If set, only the participants of this race are listed. */
  raceToken?: string | null;
  /** Whether the backend searches for participants. If not, the dialog searches the participants in `group`. */
  serverLookupEnabled?: boolean;
  loading?: boolean;
}

/**
 * One shared array, so that a missing group does not give `rows` a new identity on each render and
 * make the memoized lookup run again.
 */
const NO_ROWS: CheckpointProgressRow[] = [];

export function useCheckpointLookup(props: CheckpointLookupProps) {
  const { open, group, eventToken = null, raceToken = null, serverLookupEnabled = false, loading } = props;
  const rows = group?.rows ?? NO_ROWS;
  const filters = useFilters(open, rows);
  const { splitId, search, status, page } = filters;
  // Trimmed and in lower case, as `LookupFilter` requires. The deferred value lets the field react
  // to typing before the list is updated.
  const deferredSearch = useDeferredValue(search.trim().toLowerCase());

  // Needs both tokens. The non-null assertions in the request below rely on this check.
  const isServerMode = serverLookupEnabled && Boolean(eventToken && group?.checkpointToken);
  const answer = useLookupPage(
    open && isServerMode
      ? {
          event_token: eventToken!,
          checkpoint_token: group!.checkpointToken!,
          race_token: raceToken,
          row_id: splitId || null,
          offset: page * LOOKUP_PAGE_SIZE,
          limit: LOOKUP_PAGE_SIZE,
          search: deferredSearch || null,
          status: status || null,
        }
      : null,
    rows,
  );
  const localResult = useMemo(() => {
    if (!open || isServerMode) return null;
    const selected = splitId ? rows.filter((row) => row.id === splitId) : rows;
    return lookUpEntries(
      selected.flatMap((row) => row.entries ?? []),
      { search: deferredSearch, status },
    );
  }, [open, isServerMode, rows, splitId, deferredSearch, status]);

  return {
    ...filters,
    rows,
    isServerMode,
    isSearching: deferredSearch !== '',
    result: isServerMode ? answer.result : localResult,
    isLoading: loading || answer.isLoading,
    hasFailed: answer.hasFailed,
  };
}

type Status = CheckpointCrossingStatus | '';

/** The filters are reset when the dialog opens, or when it shows different splits. */
function useFilters(open: boolean, rows: readonly CheckpointProgressRow[]) {
  // Compares the splits by their ids, so new row objects with fresh counts do not clear the user's
  // filters. It is null while the dialog is closed, which makes the next opening a change.
  const subject = open ? rows.map((row) => row.id).join(' ') : null;
  const fresh = {
    subject,
    splitId: rows.length === 1 ? rows[0]!.id : '',
    search: '',
    status: '' as Status,
    page: 0,
  };
  const [kept, setFilters] = useState(fresh);
  const filters = kept.subject === subject ? kept : fresh;
  // Sets the state during rendering, so the old filters are never used for the new splits. React
  // renders again at once, and the subjects are then equal, which ends the repetition.
  if (filters !== kept) setFilters(fresh);

  // The page goes back to 0 unless `changes` contains one. On the third page, a new search text
  // starts at offset 0 again, while `change({ page: 1 })` moves to offset 100.
  const change = (changes: Partial<typeof fresh>) => setFilters({ ...filters, page: 0, ...changes });
  return { ...filters, change };
}

interface LookupVariables {
  event_token: string;
  checkpoint_token: string;
  race_token: string | null;
  row_id: string | null;
  offset: number;
  limit: number;
  search: string | null;
  status: string | null;
}

/**
 * The previous page stays visible while the next page loads. It is removed if the request fails, because it may belong
 * to a different split.
 */
function useLookupPage(variables: LookupVariables | null, rows: readonly CheckpointProgressRow[]) {
  const { data, loading, error, refetch } = useQuery(
    GetEventDashboardCheckpointLookupPageDocument,
    variables ? { variables, fetchPolicy: 'cache-and-network' } : skipToken,
  );
  const key = JSON.stringify(variables);
  const answer = data?.getEventDashboardCheckpointLookupPage;
  // Must be memoized. The check below compares results by identity, and a new object on each
  // render would set the state without end.
  const result = useMemo(() => (data ? parseLookupPage(answer) : null), [data, answer]);
  const [last, setLast] = useState<{ key: string; result: LookupResult } | null>(null);
  if (result && result !== last?.result) setLast({ key, result });
  // If a reload of the page already shown fails, its list stays. It counts as a failure only if
  // the last result was loaded with other variables.
  const hasFailed = error !== undefined && !result && last?.key !== key;

  // The page is reloaded when the counts of the checkpoint change during the race.
  const isOpen = variables !== null;
  // Joined into a string, so that the effect compares values: "12 40" to "13 40" triggers a
  // reload, but a new array with equal counts does not.
  const counts = useDeferredSnapshot(rows.map((row) => row.crossedCount).join(' '), REFETCH_DEBOUNCE_MS);
  useEffect(() => {
    // The rejection is swallowed here because `useQuery` reports the failure through `error`.
    if (isOpen) refetch().catch(() => undefined);
  }, [isOpen, counts, refetch]);

  return {
    result: hasFailed || !isOpen ? null : (result ?? last?.result ?? null),
    isLoading: loading,
    hasFailed,
  };
}
