import { esES, ptBR, type Localization } from '@mui/material/locale';

const components = esES.components;
const spanish: Localization = {
  components: {
    ...components,
    // The library uses the adjective "Abierto" for the button that opens a list.
    MuiAutocomplete: {
      defaultProps: { ...components?.MuiAutocomplete?.defaultProps, openText: 'Abrir' },
    },
  },
};

/** The texts of the library's components, by language. */
export const libraryTexts: Record<string, Localization> = { es: spanish, pt: ptBR };
