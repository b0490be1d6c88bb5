/*
 * Converts the filter model of a grid into the column filter for the backend, with the event's own
 * gender values listed beside the translated words, female before male.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { mappedValues } from '../../domain/rules/genderMapping';
import { columnFilterInput } from '../rows/filterRows';
import type { GridFilterModel } from './gridHandle';

export function useColumnFilter(model: GridFilterModel) {
  const { t } = useTranslation();
  const mapping = useAppConfiguration().eventConfig?.gender_mapping;
  // A stable result matters because usePagedSearch memoises its request window on it.
  return useMemo(
    () =>
      columnFilterInput(
        model,
        [
          [...mappedValues(mapping?.value_for_female), t('Female')],
          [...mappedValues(mapping?.value_for_male), t('Male')],
        ],
        (code) => t(code),
      ),
    [model, mapping, t],
  );
}
