import Box from '@mui/material/Box';
import { SnackbarProvider } from 'notistack';
import { ColorModeProvider } from './theme/ColorModeProvider';

/** Everything but live screens: the providers of the whole application around its one view. */
export function AppRoot() {
  return (
    <ColorModeProvider>
      <SnackbarProvider maxSnack={3} preventDuplicate disableWindowBlurListener>
        <Box sx={{ display: 'flex', flexDirection: 'column', width: 1, height: '100vh', overflow: 'auto' }} />
      </SnackbarProvider>
    </ColorModeProvider>
  );
}
