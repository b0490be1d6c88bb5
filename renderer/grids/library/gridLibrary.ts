import { alpha, type Theme } from '@mui/material/styles';
import {
  CellStyleModule,
  ClientSideRowModelApiModule,
  ClientSideRowModelModule,
  ColumnApiModule,
  CustomEditorModule,
  LocaleModule,
  RenderApiModule,
  RowApiModule,
  RowSelectionModule,
  RowStyleModule,
  ScrollApiModule,
  TextEditorModule,
  themeQuartz,
  type Theme as GridTheme,
  type Module,
} from 'ag-grid-community';

export const gridModules: Module[] = [
  CellStyleModule,
  ClientSideRowModelApiModule,
  ClientSideRowModelModule,
  ColumnApiModule,
  CustomEditorModule,
  LocaleModule,
  RenderApiModule,
  RowApiModule,
  RowSelectionModule,
  RowStyleModule,
  ScrollApiModule,
  TextEditorModule,
];

export const ROW_HEIGHT = 34;

const themes = new WeakMap<Theme, GridTheme>();

/** All grids share one theme, because each theme adds its own style sheets to the page. */
export function gridTheme(theme: Theme): GridTheme {
  const shared = themes.get(theme) ?? createGridTheme(theme);
  themes.set(theme, shared);
  return shared;
}

/** Hovered and selected rows only get a light tint, so that the colours of their cells stay recognisable. */
function createGridTheme({ palette, typography }: Theme): GridTheme {
  const { accent, accentShadow, containerBackground } = palette.custom;
  return themeQuartz.withParams({
    browserColorScheme: palette.mode,
    backgroundColor: palette.background.default,
    foregroundColor: palette.text.primary,
    accentColor: accent,
    borderColor: 'rgba(255, 255, 255, 0.09)',
    columnBorder: { color: containerBackground },
    headerBackgroundColor: 'transparent',
    headerTextColor: palette.text.primary,
    headerFontWeight: 600,
    headerFontSize: 11,
    headerHeight: 36,
    rowHeight: ROW_HEIGHT,
    autoHeightMinBodyHeight: ROW_HEIGHT,
    rowHoverColor: alpha(accent, 0.16),
    selectedRowBackgroundColor: alpha(accentShadow, 0.5),
    rangeSelectionBorderColor: accent,
    focusShadow: { spread: 1, color: accent },
    fontFamily: typography.fontFamily,
    fontSize: 13,
    cellHorizontalPadding: 10,
    wrapperBorder: false,
    wrapperBorderRadius: 0,
  });
}
