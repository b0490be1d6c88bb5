import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { ColumnFactoryOptions } from '../../grids/columns/columnModel';

/** Returns the options for creating grid columns, such as the language, the theme and the event's custom fields. */
export function useColumnOptions(): ColumnFactoryOptions {
  const { t } = useTranslation();
  const theme = useTheme();
  const { eventConfig } = useAppConfiguration();
  const { gender_mapping: genderMapping, timekeeping, custom_fields: customFields } = eventConfig ?? {};
  return useMemo(
    () => ({ t, theme, genderMapping, timekeeping, customFields }),
    [t, theme, genderMapping, timekeeping, customFields],
  );
}
