/*
 * Shows a hint with an arrow towards the navigation rail, shifted right by the width of the rail,
 * and gives way to the menu as soon as the drawer is open.
 */
import ArrowBack from '@mui/icons-material/ArrowBack';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { useUiState } from '../../tabs/uiState';
import { layout } from '../../ui/theme/layout';

export function NoOpenTab() {
  const { t } = useTranslation();
  const isMenuOpen = useUiState((ui) => ui.drawerOpen);
  // Both hooks stand above this return, because React needs the same hooks in the same order on
  // every render.
  if (isMenuOpen) return null;
  return (
    <Stack
      direction="row"
      spacing={1.5}
      sx={{ ml: `${layout.railWidth}px`, p: 3, alignItems: 'center', color: 'text.secondary' }}
    >
      <ArrowBack />
      <Typography>{t('Choose an area of your event to begin')}</Typography>
    </Stack>
  );
}
