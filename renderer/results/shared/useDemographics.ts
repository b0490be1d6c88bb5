import { useTheme } from '@mui/material/styles';
import { useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { DemographicsFilter, DemographicsMode } from '../../domain/rules/participantStatistics';
import {
  demographicsCorrections,
  demographicsDistributionsFromSummary,
  effectiveDemographics,
  type DemographicsSummary,
  type StoredDemographics,
} from '../../grids/statistics/demographics';
import { uiOperations } from '../../tabs/uiState';
import { useTabValues } from '../../tabs/useTabValues';

/**
 * Removes the tab's stored filter if its value does not exist in the race.
 *
 * The counts are not shown until the event's gender mapping is loaded, because "M" means female in some languages.
 */
export function useDemographics(
  tabId: string,
  summary: DemographicsSummary | null | undefined,
  isRebuilding: boolean,
) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { eventConfig } = useAppConfiguration();
  const [stored, setTabValues] = useTabValues<StoredDemographics>(tabId);
  const genderMapping = eventConfig?.gender_mapping;
  const known = eventConfig ? summary : null;
  const distributions = useMemo(
    () => (known ? demographicsDistributionsFromSummary({ ...known, genderMapping, t, theme }) : null),
    [known, genderMapping, t, theme],
  );

  useEffect(() => {
    if (!distributions || isRebuilding) return;
    const values = { ...demographicsCorrections(stored, distributions) };
    if (Object.keys(values).length > 0) uiOperations.setActiveTabsData({ tabId, values });
  }, [tabId, stored, distributions, isRebuilding]);

  const { demographicsMode, demographicsFilter } = effectiveDemographics(stored, distributions);
  return {
    distributions,
    participantsCount: summary?.participantsCount,
    genderMapping,
    mode: demographicsMode,
    value: demographicsFilter,
    onModeChange: (mode: DemographicsMode) =>
      setTabValues({ participantDemographicsMode: mode, participantDemographicsFilter: null }),
    onChange: (filter: DemographicsFilter | null) =>
      setTabValues({
        participantDemographicsMode: filter?.mode ?? demographicsMode,
        participantDemographicsFilter: filter,
      }),
  };
}

export function demographicsVariables(filter: DemographicsFilter | null) {
  return { demographics_mode: filter?.mode ?? null, demographics_value: filter?.value ?? null };
}
