import { esES, ptBR, type Localization } from '@mui/material/locale';

const components = esES.components;
const spanish: Localization = {
  components: {
    ...components,
    // The library calls the button that opens a list "Open", as in "is open".
    MuiAutocomplete: {
      defaultProps: { ...components?.MuiAutocomplete?.defaultProps, openText: 'Abrir' },
    },
  },
};

/** The words of the library's own components, by language. */
export const libraryTexts: Record<string, Localization> = { es: spanish, pt: ptBR };
