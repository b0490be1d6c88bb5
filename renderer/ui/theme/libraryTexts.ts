import { esES, ptBR, type Localization } from '@mui/material/locale';

/** The words of the library's own components, by language. */
export const libraryTexts: Record<string, Localization> = { es: esES, pt: ptBR };
