import type { Theme } from '@mui/material/styles';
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
  type Module,
  type Theme as GridLook,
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

const looks = new WeakMap<Theme, GridLook>();

/** The library's look in the page's colours. All grids share one, or each would bring style sheets of its own. */
export function gridLook(theme: Theme): GridLook {
  const look = looks.get(theme) ?? createLook(theme);
  looks.set(theme, look);
  return look;
}

function createLook({ palette, typography }: Theme): GridLook {
  return themeQuartz.withParams({
    browserColorScheme: palette.mode,
    backgroundColor: palette.background.default,
    foregroundColor: palette.text.primary,
    accentColor: palette.primary.main,
    borderColor: 'rgba(255, 255, 255, 0.09)',
    headerBackgroundColor: '#2a2a2c',
    headerTextColor: '#d5d7d9',
    headerFontWeight: 600,
    headerFontSize: 12.5,
    headerHeight: 36,
    rowHeight: ROW_HEIGHT,
    rowHoverColor: 'rgba(255, 255, 255, 0.05)',
    selectedRowBackgroundColor: 'rgba(25, 112, 255, 0.24)',
    fontFamily: typography.fontFamily,
    fontSize: 13,
    cellHorizontalPadding: 10,
    wrapperBorder: false,
    wrapperBorderRadius: 0,
    columnBorder: false,
  });
}
