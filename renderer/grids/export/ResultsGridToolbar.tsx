import { Box } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { GridQuickFilter } from '../GridQuickFilter';
import { GridToolbar } from '../GridToolbar';
import { GridExportMenu } from './GridExportMenu';
import { resultsExportFormatters } from './resultsExportFormatters';

interface ResultsGridToolbarProps {
  fileName?: string;
  reportTitle?: string;
  isTimeTrial?: boolean;
  timekeeping?: string | null;
  quickFilterDebounceMs?: number;
  backgroundRefreshIndicator?: ReactNode;
}

/** The toolbar of a race's results: times, ranks and laps are exported as the columns show them. */
export function ResultsGridToolbar(props: ResultsGridToolbarProps) {
  const { timekeeping, isTimeTrial, quickFilterDebounceMs, backgroundRefreshIndicator } = props;
  const { t } = useTranslation();
  const fileName = props.fileName || 'results';
  const title = props.reportTitle || t('Results');
  const formatters = resultsExportFormatters({ t, timekeeping, isTimeTrial });

  return (
    <GridToolbar>
      <GridExportMenu fileName={fileName} title={title} fieldFormatters={formatters} />
      {backgroundRefreshIndicator}
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={quickFilterDebounceMs} />
    </GridToolbar>
  );
}
