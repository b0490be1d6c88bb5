import CssBaseline from '@mui/material/CssBaseline';
import { ThemeProvider } from '@mui/material/styles';
import { createContext, type ReactNode } from 'react';
import { darkTheme } from './darkTheme';

/** The page is always dark: no screen switches the mode. */
export const ColorModeContext = createContext({ mode: 'dark', toggleColorMode: () => {} });

/** Gives the page its look. */
export function ColorModeProvider({ children }: { children: ReactNode }) {
  return (
    <ThemeProvider theme={darkTheme}>
      <CssBaseline />
      {children}
    </ThemeProvider>
  );
}
