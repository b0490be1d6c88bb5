import { Box } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { exportGridToCsv } from '../../grids/export/exportGridToCsv';
import { exportGridToPdf } from '../../grids/export/exportGridToPdf';
import { ExportMenu } from '../../grids/export/ExportMenu';
import { useGrid } from '../../grids/GridContext';
import { GridQuickFilter } from '../../grids/GridQuickFilter';
import { GridToolbar } from '../../grids/GridToolbar';
import { participantsFileName } from './participantsGridModel';

interface ParticipantsGridToolbarProps {
  event_token: string;
  raceName: string;
  filterSummary: readonly string[];
}

/** Search and exports of the participants grid; the exports hold the page that is shown. */
export function ParticipantsGridToolbar({
  event_token,
  raceName,
  filterSummary,
}: ParticipantsGridToolbarProps) {
  const { t } = useTranslation();
  const { apiRef } = useGrid();
  const title = raceName ? `${raceName} - ${t('Participants')}` : t('All Participants');
  const fileName = () => participantsFileName(event_token, new Date());
  const exportPdf = (mode: 'open' | 'print') =>
    void exportGridToPdf({ apiRef, title, fileName: `${fileName()}.pdf`, filterSummary, mode });

  return (
    <GridToolbar>
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={600} />
      <ExportMenu
        onExportCsv={() => exportGridToCsv({ apiRef, fileName: fileName() })}
        onExportPdf={() => exportPdf('open')}
        onPrintPdf={() => exportPdf('print')}
      />
    </GridToolbar>
  );
}
