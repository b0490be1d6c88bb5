import CssBaseline from '@mui/material/CssBaseline';
import { esES, ptBR, type Localization } from '@mui/material/locale';
import { createTheme, ThemeProvider } from '@mui/material/styles';
import { createContext, useMemo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { darkTheme } from './darkTheme';

/** The page is always dark: no screen switches the mode. */
export const ColorModeContext = createContext({ mode: 'dark', toggleColorMode: () => {} });

const localizations: Record<string, Localization> = { es: esES, pt: ptBR };

/** Gives the page its look, and the library's components their words in the page's language. */
export function ColorModeProvider({ children }: { children: ReactNode }) {
  const { i18n } = useTranslation();
  const localization = localizations[(i18n.language ?? '').slice(0, 2)];
  const theme = useMemo(
    () => (localization ? createTheme(darkTheme, localization) : darkTheme),
    [localization],
  );
  return (
    <ThemeProvider theme={theme}>
      <CssBaseline />
      {children}
    </ThemeProvider>
  );
}
