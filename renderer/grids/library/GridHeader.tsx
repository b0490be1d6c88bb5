import { useLayoutEffect, type MouseEvent } from 'react';
import { AscendingIcon, DescendingIcon, FilterIcon, MenuIcon } from '../columns/cellIcons';
import { headerTextClass } from '../columns/cellParts';
import type { AnyColumn } from '../columns/columnModel';
import { useGrid } from '../state/GridContext';

const ariaSort = { asc: 'ascending', desc: 'descending' } as const;

interface GridHeaderProps {
  column: AnyColumn;
  /** The library's element, which has the ARIA role. */
  headerElement: HTMLElement;
}

export function GridHeader({ column, headerElement }: GridHeaderProps) {
  const grid = useGrid();
  const { field, headerName = '' } = column;
  const sort = grid.sortModel.find((item) => item.field === field)?.sort;
  const filtered = grid.filterModel.items.some((item) => item.field === field);
  const sortable = column.sortable ?? true;

  useLayoutEffect(() => {
    headerElement.setAttribute('aria-sort', sort ? ariaSort[sort] : 'none');
  }, [headerElement, sort]);

  const openMenu = (event: MouseEvent<HTMLElement>) => {
    event.stopPropagation();
    const { left, bottom } = event.currentTarget.getBoundingClientRect();
    grid.openColumnMenu?.(field, { left, top: bottom });
  };
  const SortIcon = sort === 'desc' ? DescendingIcon : AscendingIcon;

  return (
    <div
      className={`tvk-header tvk-header-${column.headerAlign ?? column.align ?? 'left'}`}
      data-sortable={sortable}
      onClick={(event) => sortable && grid.sortBy(field, nextSort(sort), event.shiftKey)}
    >
      <span className={column.renderHeader ? 'tvk-ellipsis' : headerTextClass(headerName)} title={headerName}>
        {column.renderHeader ? column.renderHeader() : headerName}
      </span>
      {filtered && <FilterIcon />}
      {sort && <SortIcon />}
      {grid.openColumnMenu && (
        <button
          type="button"
          tabIndex={-1}
          className="tvk-header-menu"
          aria-label={`${headerName} ${grid.texts.columnMenuLabel}`.trim()}
          onClick={openMenu}
        >
          <MenuIcon />
        </button>
      )}
    </div>
  );
}

export function nextSort(sort: 'asc' | 'desc' | undefined): 'asc' | 'desc' | null {
  if (!sort) return 'asc';
  return sort === 'asc' ? 'desc' : null;
}
