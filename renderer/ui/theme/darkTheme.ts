import { createTheme } from '@mui/material/styles';
import { componentStyles } from './componentStyles';
import { semanticColors } from './semanticColors';

type MeaningColors = typeof semanticColors;

declare module '@mui/material/styles' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface Palette extends MeaningColors {}
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface PaletteOptions extends Partial<MeaningColors> {}
}

export const darkTheme = createTheme({
  palette: {
    mode: 'dark',
    primary: { main: '#1970ff', contrastText: '#FFF' },
    secondary: { main: '#e61e78', contrastText: '#FFF' },
    background: { default: '#1e1e1e', paper: '#1970ff' },
    error: { main: '#f44336' },
    text: { primary: '#FFFFFF', secondary: '#A2A5A7', disabled: '#a6a6a6' },
    ...semanticColors,
  },
  typography: { fontFamily: 'Inter, sans-serif' },
  components: componentStyles,
});
