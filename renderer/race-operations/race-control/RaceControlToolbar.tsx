import { Box } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { GridExportMenu } from '../../grids/export/GridExportMenu';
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
  const { t } = useTranslation();
  return (
    <GridToolbar>
      {leftContent}
      {enableExport && (
        <GridExportMenu
          fileName={props.fileName || 'race-control'}
          title={props.reportTitle || t('Race control')}
        />
      )}
      {props.backgroundRefreshIndicator}
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={props.quickFilterDebounceMs} sx={{ width: 150 }} />
    </GridToolbar>
  );
}
