import { Box } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { GridExportMenu } from '../../grids/export/GridExportMenu';
import { GridQuickFilter } from '../../grids/frame/GridQuickFilter';
import { GridToolbar } from '../../grids/frame/GridToolbar';
import { participantsFileName } from './participantsGridModel';

interface ParticipantsGridToolbarProps {
  event_token: string;
  raceName: string;
  filterSummary: readonly string[];
}

export function ParticipantsGridToolbar({
  event_token,
  raceName,
  filterSummary,
}: ParticipantsGridToolbarProps) {
  const { t } = useTranslation();
  const title = raceName ? `${raceName} - ${t('Participants')}` : t('All Participants');
  const fileName = () => participantsFileName(event_token, new Date());

  return (
    <GridToolbar>
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={600} />
      <GridExportMenu fileName={fileName} title={title} filterSummary={filterSummary} />
    </GridToolbar>
  );
}
