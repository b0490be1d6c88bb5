/*
 * Collects everything the checkpoint view shows: the page of passings, the dashboard figures and
 * the grid layout. Passing events and dashboard states do not change the data directly; they
 * schedule refreshAllPassings, which reloads the page and the figures together. The figures are
 * stored with the reset count they belong to, so a reset makes the stored answer invalid without
 * having to delete it.
 */
import { useCallback, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { GetCheckpointDashboardDataDocument } from '../../data/generated/graphql';
import { useResetCount } from '../../data/live/liveEvents';
import { useDashboardStates } from '../../data/live/useDashboardStates';
import { useScopedNoCacheQuery } from '../../data/live/useScopedNoCacheQuery';
import { isDesktopApp } from '../../data/runMode';
import type { CheckpointProgressGroup } from '../../domain/results/checkpointProgress';
import { refreshCheckpointGroupsFromEvent } from '../../domain/results/raceProgress';
import { copyPassingsSummary, type EventPassingsSummary } from '../../domain/rules/passingClassification';
import { matchesRaceScope, normalizePage } from '../../domain/contracts/readModels';
import {
  LOCAL_REFETCH_DEBOUNCE_MS,
  LOCAL_REFETCH_MIN_INTERVAL_MS,
  LOCAL_REFETCH_SETTLE_MS,
  REFETCH_DEBOUNCE_MS,
  REFETCH_MIN_INTERVAL_MS,
  REFETCH_SETTLE_MS,
  useRefetchOnPassingEvents,
} from '../../domain/stores/passingEvents';
import { useEventCheckpoints, useEventRaces } from '../../domain/stores/useEventData';
import { usePassingsPage, type PassingsScope } from '../../passings/passings-grid/usePassingsPage';
import { useTabState } from '../../tabs/tabMemory';
import { layoutInAllRaces, layoutInRace } from './checkpointViewModel';

export type CheckpointScope = PassingsScope & { checkpointToken: string };

interface CheckpointFigures {
  event_summary?: Partial<EventPassingsSummary>;
  checkpoint_groups?: CheckpointProgressGroup[];
}

/**
 * Chosen once when the module loads, because the run mode is a constant here.
 */
const TIMING = isDesktopApp
  ? {
      debounceMs: LOCAL_REFETCH_DEBOUNCE_MS,
      minIntervalMs: LOCAL_REFETCH_MIN_INTERVAL_MS,
      settleMs: LOCAL_REFETCH_SETTLE_MS,
    }
  : { debounceMs: REFETCH_DEBOUNCE_MS, minIntervalMs: REFETCH_MIN_INTERVAL_MS, settleMs: REFETCH_SETTLE_MS };

export function useCheckpointView(scope: CheckpointScope) {
  const { event_token, checkpointToken, raceToken } = scope;
  const { t } = useTranslation();
  const { checkpoints } = useEventCheckpoints(event_token);
  const { races } = useEventRaces(event_token);
  const page = usePassingsPage(scope);
  const { figures, hasFailed, refresh: refreshFigures } = useCheckpointFigures(scope);

  const { refresh: refreshPage } = page;
  // Both requests start at once. The promise rejects as soon as one of them fails, while the other
  // still runs on.
  const refreshAllPassings = useCallback(
    () => Promise.all([refreshPage(), refreshFigures()]),
    [refreshPage, refreshFigures],
  );
  const scheduleRefetch = useRefetchOnPassingEvents({
    ...TIMING,
    raceToken,
    checkpointToken,
    onRefetch: refreshAllPassings,
  });
  // Without a race, each state of the event schedules a refetch. With one, only states that match
  // that race do.
  useDashboardStates(event_token, (state) => {
    if (!raceToken || matchesRaceScope(state, event_token, raceToken)) scheduleRefetch();
  });

  // Until the races have loaded, or if the token is unknown, a race with only its token stands in.
  // It has no timing format, so the layout falls back to the plain lap column, and the report
  // title has no race name.
  const race = races.find(({ race_token }) => race_token === raceToken) ?? { race_token: raceToken };
  const name = checkpoints.find(({ checkpoint_token }) => checkpoint_token === checkpointToken)?.name ?? '';
  return {
    page,
    refreshAllPassings,
    layout: raceToken
      ? layoutInRace(checkpointToken, name, race)
      : layoutInAllRaces(checkpointToken, page.rows, t('Checkpoint passings report')),
    isLoadingFigures: figures === null && !hasFailed,
    summary: useMemo(() => copyPassingsSummary(figures?.event_summary ?? {}), [figures]),
    checkpointGroups: useMemo(
      () => refreshCheckpointGroupsFromEvent(figures?.checkpoint_groups, checkpoints),
      [figures, checkpoints],
    ),
  };
}

/** The counts are null until the first response arrives, and again after a reset. */
function useCheckpointFigures({ event_token, checkpointToken, raceToken }: CheckpointScope) {
  const resetCount = useResetCount(event_token, raceToken);
  const [stored, store] = useTabState<{ resetCount: number; answer: unknown } | null>(
    'checkpoint figures',
    null,
  );
  // The reset count is also the scope of the query, so the request and the stored answer depend on
  // the same number.
  const read = useScopedNoCacheQuery({
    query: GetCheckpointDashboardDataDocument,
    variables: { event_token, checkpoint_token: checkpointToken, race_token: raceToken ?? null },
    scope: resetCount,
    // An answer without data is stored as an empty object, not as null, because null means that
    // nothing has arrived yet and would keep the view loading.
    onRead: () => (data) => store({ resetCount, answer: data.getCheckpointDashboardData ?? {} }),
  });
  // An answer stored under reset count 2 is ignored once the count is 3; the figures are then null
  // until an answer for 3 is stored.
  const answer = stored?.resetCount === resetCount ? stored.answer : null;
  // Memoized so that the same answer gives the same object. The summary and the checkpoint groups
  // are memoized on it and would otherwise be rebuilt at each render.
  const figures = useMemo(
    () => (answer === null ? null : (normalizePage<CheckpointFigures>(answer) ?? {})),
    [answer],
  );
  return { ...read, figures };
}
