import { esES, ptBR, type Localization } from '@mui/material/locale';

const components = esES.components;
const spanish: Localization = {
  components: {
    ...components,
    // The library's Spanish text for "Open" is "Abierto", which describes a state instead of an action.
    MuiAutocomplete: {
      defaultProps: { ...components?.MuiAutocomplete?.defaultProps, openText: 'Abrir' },
    },
  },
};

export const libraryTexts: Record<string, Localization> = { es: spanish, pt: ptBR };
