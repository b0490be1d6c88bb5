import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { ColumnFactoryOptions } from '../../grids/columns/columnModel';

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
