import { Box } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { exportGridToCsv } from '../../grids/export/exportGridToCsv';
import { exportGridToPdf } from '../../grids/export/exportGridToPdf';
import { ExportMenu } from '../../grids/export/ExportMenu';
import { useGrid } from '../../grids/GridContext';
import { GridQuickFilter } from '../../grids/GridQuickFilter';
import { GridToolbar } from '../../grids/GridToolbar';

interface RaceControlToolbarProps {
  /** Of the exported files, without its ending. */
  fileName?: string;
  reportTitle?: string;
  enableExport?: boolean;
  /** The operator's controls. */
  leftContent?: ReactNode;
  quickFilterDebounceMs?: number;
  backgroundRefreshIndicator?: ReactNode;
}

/** What the operator works with during a race, the exports, and the search. */
export function RaceControlToolbar({ enableExport = true, leftContent, ...props }: RaceControlToolbarProps) {
  return (
    <GridToolbar>
      {leftContent}
      {enableExport && <RaceControlExportMenu {...props} />}
      {props.backgroundRefreshIndicator}
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={props.quickFilterDebounceMs} sx={{ width: 150 }} />
    </GridToolbar>
  );
}

function RaceControlExportMenu({ fileName, reportTitle }: RaceControlToolbarProps) {
  const { t } = useTranslation();
  const { apiRef } = useGrid();
  const name = fileName || 'race-control';
  const exportPdf = (mode: 'open' | 'print') =>
    void exportGridToPdf({ apiRef, title: reportTitle || t('Race control'), fileName: `${name}.pdf`, mode });

  return (
    <ExportMenu
      onExportCsv={() => exportGridToCsv({ apiRef, fileName: name })}
      onExportPdf={() => exportPdf('open')}
      onPrintPdf={() => exportPdf('print')}
    />
  );
}
