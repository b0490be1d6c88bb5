/*
 * Holds the state and derived data behind the podium widget of one race. The stored choice of
 * scope and group is checked against the podiums that exist now, which yields the effective scope,
 * the sorted groups and the selected group. From these and the rules come the displayed rows, and
 * the PDF export reuses the same values, so the report matches the screen.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { Race } from '../../domain/generated/records';
import { PODIUM_SCOPES, type CompactPodiums, type PodiumGroup } from '../../domain/results/podiumPlaces';
import type { PodiumSettings } from '../../domain/results/podiumSettings';
import type { RankingScope } from '../../domain/results/rankingScopes';
import { measured } from '../../domain/stores/rendererPerformance';
import { useEventAgeGroups } from '../../domain/stores/useEventData';
import { openPdfReport } from '../../grids/export/openPdfReport';
import { useWidgetState } from '../../tabs/useWidgetState';
import { podiumReport, type PodiumExportAction } from './podiumReport';
import { groupsOfScope, sortByAgeGroup, isFilled, keyOf, podiumOf } from './podiumsModel';

export interface PodiumsProps {
  event_token: string;
  race: Race;
  compactPodiums: CompactPodiums | null | undefined;
  settings: PodiumSettings;
}

/**
 * An empty `activeGroup` normally matches no group key, so the first group of the scope is
 * selected.
 */
const DEFAULT_STATE = { scope: 'OVERALL', activeGroup: '', collapsed: false };

/** The scope, such as "AGE_GROUP", and the group within that scope. */
export const usePodiumChoice = (race: Race) => useWidgetState(race.race_token ?? '', DEFAULT_STATE);

export function usePodiums({ event_token, race, compactPodiums, settings }: PodiumsProps) {
  const { t } = useTranslation();
  const timekeeping = useAppConfiguration().eventConfig?.timekeeping;
  const { ageGroups } = useEventAgeGroups(event_token);
  const [choice, setChoice] = usePodiumChoice(race);

  // Filtering the fixed list, and not the available scopes, keeps the order the same whatever
  // order the data has.
  const scopes = PODIUM_SCOPES.filter((scope) => compactPodiums?.availableScopes?.includes(scope));
  // The stored scope may be unavailable for the current data. Then the first available scope is
  // used, and `OVERALL` if there is none. The stored choice itself is not changed.
  const scope = scopes.find((available) => available === choice.scope) ?? scopes[0] ?? 'OVERALL';
  // Only age groups are sorted here; other scopes keep the order in which they arrive.
  const groups = useMemo(() => {
    const listed = groupsOfScope(compactPodiums, scope);
    return scope === 'AGE_GROUP' ? sortByAgeGroup(listed, ageGroups) : listed;
  }, [compactPodiums, scope, ageGroups]);
  // Falls back to the first group if the remembered one no longer exists, and is undefined if the
  // scope has no groups.
  const selected = groups.find((group) => keyOf(group) === choice.activeGroup) ?? groups[0];

  // The setting alone is not enough: without winners to exclude, the note about exclusion would be
  // misleading.
  const excludesWinners = settings.exclude_winners && compactPodiums?.hasWinnersToExclude === true;
  // A stable object matters because the rows below depend on it. Built inline, it would be new in
  // each render and the podium would be computed again every time.
  const rules = useMemo(() => ({ race, scope, settings, timekeeping }), [race, scope, settings, timekeeping]);
  const rows = useMemo(
    () =>
      measured(
        {
          group: 'podiumWidget',
          key: compactPodiums ? 'buildSelectedPodiumRows.compact' : 'buildSelectedPodiumRows',
          inputSize: compactPodiums?.sourceCount ?? 0,
          outputSize: (places) => places.length,
        },
        () => podiumOf(selected, rules),
      ),
    [compactPodiums, selected, rules],
  );

  // Passes the full `groups` list, not the one returned below, which is empty for the overall
  // scope.
  function exportPodiumPdf(action: PodiumExportAction): void {
    const report = podiumReport(action, { ...rules, groups, selected, excludesWinners }, t);
    void openPdfReport(() => report, report);
  }

  // The overall scope offers no groups to choose from, so its list and key are returned empty.
  // `isPending` is true when a scope is listed as available but its podiums are not there yet.
  return {
    scopes,
    scope,
    groups: scope === 'OVERALL' ? [] : groups,
    groupKey: scope === 'OVERALL' ? '' : keyOf(selected),
    rows,
    excludesWinners,
    isPending: scopes.includes(scope) && !compactPodiums?.scopes?.[scope],
    /** The first participant who is ranked by their group's own segment instead of the race's segment. */
    overridden: rows.find((row) => row.ranking_race_order_override_applied),
    isCollapsed: choice.collapsed,
    isFilled: (group: PodiumGroup) => isFilled(group, rules),
    // Clears the group, because a key from the old scope would have no meaning in the new one.
    chooseScope: (chosen: RankingScope) => setChoice({ scope: chosen, activeGroup: '' }),
    // Stores the effective scope along with the group. The remembered scope may be a different,
    // unavailable one, to which the group would not belong.
    chooseGroup: (activeGroup: string) => setChoice({ scope, activeGroup }),
    toggle: () => setChoice({ collapsed: !choice.collapsed }),
    exportPodiumPdf,
  };
}

export type Podiums = ReturnType<typeof usePodiums>;
