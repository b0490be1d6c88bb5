import ArrowDownwardIcon from '@mui/icons-material/ArrowDownwardRounded';
import ArrowUpwardIcon from '@mui/icons-material/ArrowUpwardRounded';
import MoreVertIcon from '@mui/icons-material/MoreVertRounded';
import type { IHeaderParams } from 'ag-grid-community';
import { useLayoutEffect, type MouseEvent } from 'react';
import { useGrid } from '../GridContext';
import { columnOf } from './columnContext';

const ariaSort = { asc: 'ascending', desc: 'descending' } as const;

/** A column's head: a click sorts, the dots open the column's menu. */
export function GridHeader({ column: libraryColumn, eGridHeader }: IHeaderParams) {
  const grid = useGrid();
  const column = columnOf(libraryColumn.getColDef());
  const { field, headerName = '' } = column;
  const sort = grid.sortModel.find((item) => item.field === field)?.sort;
  const sortable = column.sortable ?? true;

  useLayoutEffect(() => {
    eGridHeader.setAttribute('aria-sort', sort ? ariaSort[sort] : 'none');
  }, [eGridHeader, sort]);

  const openMenu = (event: MouseEvent<HTMLElement>) => {
    event.stopPropagation();
    const { left, bottom } = event.currentTarget.getBoundingClientRect();
    grid.openColumnMenu?.(field, { left, top: bottom });
  };
  const SortIcon = sort === 'desc' ? ArrowDownwardIcon : ArrowUpwardIcon;

  return (
    <div
      className={`tvk-header tvk-header-${column.headerAlign ?? column.align ?? 'left'}`}
      data-sortable={sortable}
      onClick={(event) => sortable && grid.sortBy(field, nextSort(sort), event.shiftKey)}
    >
      <span className="tvk-header-text" title={headerName}>
        {column.renderHeader ? column.renderHeader() : headerName}
      </span>
      {sort && <SortIcon className="tvk-header-icon" />}
      {grid.openColumnMenu && (
        <button
          type="button"
          tabIndex={-1}
          className="tvk-header-menu"
          aria-label={`${headerName} ${grid.texts.columnMenuLabel}`.trim()}
          onClick={openMenu}
        >
          <MoreVertIcon className="tvk-header-icon" />
        </button>
      )}
    </div>
  );
}

export function nextSort(sort: 'asc' | 'desc' | undefined): 'asc' | 'desc' | null {
  if (!sort) return 'asc';
  return sort === 'asc' ? 'desc' : null;
}
