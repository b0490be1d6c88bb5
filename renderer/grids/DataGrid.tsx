import { useTheme } from '@mui/material/styles';
import type { CSSProperties } from 'react';
import type { DataGridProps } from './dataGridProps';
import './grid.css';
import { GridColumnMenu } from './frame/GridColumnMenu';
import { GridContext } from './state/GridContext';
import { GridOverlay } from './frame/GridOverlay';
import { GridTooltip } from './frame/GridTooltip';
import { LibraryParts } from './library/LibraryParts';
import { CascadingContextMenu } from './panels/CascadingContextMenu';
import { GridRefreshFooter } from './panels/GridRefreshFooter';
import { useDataGrid } from './useDataGrid';

/** The data grid that all screens use. Screens never use the grid library directly. */
export function DataGrid<Row extends object>(props: DataGridProps<Row>) {
  const { parts, rootRef, rootEvents, libraryRef, libraryParts, rowMenu, columnMenu } = useDataGrid(props);
  const { footer = <GridRefreshFooter />, toolbar, height = '100%', minWidth } = props;
  const { palette } = useTheme();
  const style = {
    height: props.autoHeight ? 'auto' : height,
    '--tvk-line': palette.divider,
    '--tvk-background': palette.background.default,
    '--tvk-pale': palette.text.secondary,
  } as CSSProperties;

  return (
    <GridContext value={parts}>
      <div ref={rootRef} {...rootEvents} className="tvk-grid" style={style}>
        {toolbar}
        <div
          className="tvk-grid-body"
          data-auto-height={props.autoHeight}
          data-row-menu={props.rowMenu !== undefined}
          role="region"
          aria-label={props.label}
        >
          <div className="tvk-grid-scroller">
            <div ref={libraryRef} className="tvk-library" style={{ minWidth }} />
          </div>
          <LibraryParts store={libraryParts} />
          <GridOverlay {...props} />
        </div>
        {footer}
      </div>
      <GridTooltip rootRef={rootRef} />
      <CascadingContextMenu {...rowMenu} />
      {columnMenu.target && <GridColumnMenu {...columnMenu.target} onClose={columnMenu.close} />}
    </GridContext>
  );
}
