import { Box } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useGrid } from '../GridContext';
import { GridQuickFilter } from '../GridQuickFilter';
import { GridToolbar } from '../GridToolbar';
import { exportGridToCsv } from './exportGridToCsv';
import { exportGridToPdf } from './exportGridToPdf';
import { ExportMenu } from './ExportMenu';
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
  const { apiRef } = useGrid();
  const fileName = props.fileName || 'results';
  const title = props.reportTitle || t('Results');
  const formatters = () => resultsExportFormatters({ t, timekeeping, isTimeTrial });
  const exportPdf = (mode: 'open' | 'print') =>
    void exportGridToPdf({ apiRef, title, fileName: `${fileName}.pdf`, fieldFormatters: formatters(), mode });

  return (
    <GridToolbar>
      <ExportMenu
        onExportCsv={() => exportGridToCsv({ apiRef, fileName, fieldFormatters: formatters() })}
        onExportPdf={() => exportPdf('open')}
        onPrintPdf={() => exportPdf('print')}
      />
      {backgroundRefreshIndicator}
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={quickFilterDebounceMs} />
    </GridToolbar>
  );
}
