import AddIcon from '@mui/icons-material/Add';
import { Box, Button } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { GridToolbar } from '../../grids/frame/GridToolbar';

interface AddPassingToolbarProps {
  onAddRow: () => void;
  leftContent?: ReactNode;
}

export function AddPassingToolbar({ onAddRow, leftContent = null }: AddPassingToolbarProps) {
  const { t } = useTranslation();
  return (
    <GridToolbar>
      {leftContent}
      <Box sx={{ flex: 1 }} />
      <Button variant="text" startIcon={<AddIcon />} onClick={onAddRow}>
        {t('Add passing')}
      </Button>
    </GridToolbar>
  );
}
