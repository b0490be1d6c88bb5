import { esES, ptBR, type Localization } from '@mui/material/locale';

const components = esES.components;
const spanish: Localization = {
  components: {
    ...components,
    // Corrects the Spanish text for the button that opens a list. The library uses "Abierto", which means that
    // something is open.
    MuiAutocomplete: {
      defaultProps: { ...components?.MuiAutocomplete?.defaultProps, openText: 'Abrir' },
    },
  },
};

/** The texts of the library's components, by language. */
export const libraryTexts: Record<string, Localization> = { es: spanish, pt: ptBR };
