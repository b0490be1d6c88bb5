import CssBaseline from '@mui/material/CssBaseline';
import type { Localization } from '@mui/material/locale';
import { createTheme, ThemeProvider } from '@mui/material/styles';
import { useEffect, useMemo, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { afterFirstScreen } from '../afterFirstScreen';
import { darkTheme } from './darkTheme';

export function ColorModeProvider({ children }: { children: ReactNode }) {
  const { i18n } = useTranslation();
  const localization = useLibraryTexts()[(i18n.language ?? '').slice(0, 2)];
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

/** Loaded after the first screen, which does not need these texts. */
function useLibraryTexts(): Record<string, Localization> {
  const [texts, setTexts] = useState<Record<string, Localization>>({});
  useEffect(
    () =>
      afterFirstScreen(
        () => void import('./libraryTexts').then(({ libraryTexts }) => setTexts(libraryTexts)),
      ),
    [],
  );
  return texts;
}
