import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { createRef, useEffect, useRef, useState } from 'react';
import { describe, expect, it, vi } from 'vitest';
import { renderInPage } from '../testing/renderInPage';
import type { GridColumn } from './columns/columnModel';
import { DataGrid } from './DataGrid';
import { type DataGridProps } from './dataGridProps';
import { GridExportMenu } from './export/GridExportMenu';
import type { GridHandle } from './state/gridHandle';

interface Runner {
  id: string;
  name: string;
  status: string;
  penalty?: number;
}

const columns: GridColumn<Runner>[] = [
  { field: 'name', headerName: 'Name', renderCell: ({ row }) => <b>{`${row.name} ${row.status}`}</b> },
  { field: 'status', headerName: 'Status' },
];
const runners: Runner[] = [
  { id: '1', name: 'Zoë', status: 'IN_RACE' },
  { id: '2', name: 'Ana', status: 'IN_RACE' },
  { id: '3', name: 'Leo', status: 'DNF' },
];

function show(props: Partial<DataGridProps<Runner>> = {}) {
  const grid = createRef<GridHandle>();
  const element = (more: Partial<DataGridProps<Runner>> = {}) => (
    <DataGrid
      label="Runners"
      autoHeight
      apiRef={grid}
      columns={columns}
      rows={runners}
      getRowId={(row) => row.id}
      {...props}
      {...more}
    />
  );
  const { rerender } = renderInPage(element());
  return { grid, change: (more: Partial<DataGridProps<Runner>>) => rerender(element(more)) };
}

const names = () =>
  [...document.querySelectorAll<HTMLElement>('.ag-row')]
    .sort((a, b) => Number(a.getAttribute('row-index')) - Number(b.getAttribute('row-index')))
    .map((row) => row.querySelector('[col-id=name]')?.textContent ?? row.textContent);

const rowOf = (id: string) => document.querySelector<HTMLElement>(`.ag-row[row-id="${id}"]`)!;
const shownNames = (expected: string[]) => waitFor(() => expect(names()).toEqual(expected));
const all = ['Zoë IN_RACE', 'Ana IN_RACE', 'Leo DNF'];

describe('data grid', () => {
  it('redraws all cells of a row when its record changes', async () => {
    const { change } = show();
    await shownNames(all);
    change({ rows: runners.map((row) => (row.id === '2' ? { ...row, status: 'FINISH' } : row)) });
    await shownNames(['Zoë IN_RACE', 'Ana FINISH', 'Leo DNF']);
    change({ rows: runners.slice(1) });
    await shownNames(all.slice(1));
  });

  it('stays sorted by the clicked column during a search', async () => {
    const { grid } = show({ noResultsLabel: 'Nobody found' });
    await shownNames(all);
    fireEvent.click(screen.getByText('Name'));
    await shownNames(['Ana IN_RACE', 'Leo DNF', 'Zoë IN_RACE']);
    act(() => grid.current!.setFilterModel({ items: [], quickFilterValues: ['zoe'] }));
    await shownNames(['Zoë IN_RACE']);
    act(() => grid.current!.setFilterModel({ items: [], quickFilterValues: ['nobody'] }));
    expect(await screen.findByText('Nobody found')).toBeTruthy();
  });

  it('filters by a comma-separated list of values', async () => {
    show();
    await shownNames(all);
    fireEvent.click(screen.getByLabelText('Status Menu'));
    fireEvent.click(screen.getByText('Filter'));
    fireEvent.mouseDown(screen.getByLabelText('Operator'));
    fireEvent.click(screen.getByText('is any of'));
    const field = screen.getByLabelText<HTMLInputElement>('Value');
    for (const value of ['DNF', 'DNF,', 'DNF, dns']) {
      fireEvent.change(field, { target: { value } });
      expect(field.value).toBe(value);
    }
    await shownNames(['Leo DNF']);
  });

  it('leaves searching and paging to the backend if the backend pages the list', async () => {
    const onFilterModelChange = vi.fn();
    const onPaginationModelChange = vi.fn();
    const server = { paginationMode: 'server' as const, rowCount: 250, pageSizeOptions: [100, 250] };
    const { grid, change } = show({ ...server, onFilterModelChange, onPaginationModelChange });
    await shownNames(all);
    act(() => grid.current!.setFilterModel({ items: [], quickFilterValues: ['zoe'] }));
    expect(onFilterModelChange).toHaveBeenCalledWith({ items: [], quickFilterValues: ['zoe'] });
    expect(names()).toEqual(all);
    fireEvent.click(screen.getByLabelText('Go to next page'));
    expect(onPaginationModelChange).toHaveBeenCalledWith({ page: 1, pageSize: 100 });

    // Another user deletes the rows that were on this page.
    change({ rowCount: 90 });
    expect(onPaginationModelChange).toHaveBeenLastCalledWith({ page: 0, pageSize: 100 });
  });

  it('exports the rows of all pages in the order of the grid', async () => {
    const list: Runner[] = Array.from({ length: 2500 }, (_, index) => ({
      id: String(index),
      name: `Runner ${(index * 7) % 2500}`,
      status: index % 2 ? 'IN_RACE' : 'DNF',
    }));
    const files: Blob[] = [];
    vi.spyOn(URL, 'createObjectURL').mockImplementation((file) => `blob:${files.push(file as Blob)}`);
    const { grid } = show({
      rows: list.slice(0, 100),
      paginationMode: 'server',
      pageSizeOptions: [100],
      rowCount: list.length,
      readPart: async ({ offset, limit }) => ({
        rows: list.slice(offset, offset + limit),
        total: list.length,
      }),
      initialState: { sorting: { sortModel: [{ field: 'name', sort: 'desc' }] } },
      toolbar: <GridExportMenu title="Runners" />,
    });
    act(() => grid.current!.groupBy(['status']));
    fireEvent.click(await screen.findByText('Export'));
    fireEvent.click(screen.getByText('Download as CSV'));
    await waitFor(() => expect(files).toHaveLength(1));

    const group = (status: string, last: number) =>
      Array.from({ length: 1250 }, (_, index) => `Runner ${last - 2 * index};${status}`);
    const expected = ['Name;Status', ...group('DNF', 2498), ...group('IN_RACE', 2499)];
    expect((await files[0]!.text()).replace('\uFEFF', '').split('\r\n')).toEqual(expected);
  });

  it('still exports the rows of a collapsed group', async () => {
    const { grid } = show();
    await shownNames(all);
    act(() => grid.current!.groupBy(['status']));
    await waitFor(() => expect(names()).toHaveLength(5));
    fireEvent.click(screen.getByText('IN_RACE', { selector: 'strong' }));
    await waitFor(() => expect(names()).toHaveLength(3));
    expect(grid.current!.filteredRows().map((row) => row.id)).toEqual(['3', '1', '2']);
    fireEvent.keyDown(screen.getByText('IN_RACE', { selector: 'strong' }), { key: 'Enter' });
    await waitFor(() => expect(names()).toHaveLength(5));
  });

  it('opens a context menu for all selected rows', async () => {
    const remove = vi.fn();
    function Screen() {
      const [selectedIds, setSelectedIds] = useState<readonly string[]>(['on another page']);
      return (
        <>
          <p>{`chosen: ${selectedIds.join()}`}</p>
          <DataGrid
            label="Runners"
            autoHeight
            columns={columns}
            rows={runners}
            getRowId={(row) => row.id}
            selectedIds={selectedIds}
            onSelectionChange={setSelectedIds}
            rowMenu={({ selection }) => [
              { label: `Delete ${selection.length}`, onClick: () => remove(selection) },
            ]}
          />
        </>
      );
    }
    renderInPage(<Screen />);
    await shownNames(all);
    fireEvent.click(rowOf('1'), { ctrlKey: true });
    expect(screen.getByText('chosen: on another page,1')).toBeTruthy();
    fireEvent.contextMenu(rowOf('1'), { clientX: 5, clientY: 5 });
    fireEvent.click(screen.getByText('Delete 1'));
    expect(remove).toHaveBeenCalledWith(['1']);
    expect(screen.getByText('chosen: 1')).toBeTruthy();

    fireEvent.contextMenu(rowOf('3'), { clientX: 5, clientY: 5 });
    expect(screen.getByText('chosen: 3')).toBeTruthy();
    fireEvent.pointerDown(document.body, { button: 0 });
    expect(screen.getByText('chosen:')).toBeTruthy();
  });

  it('supports quotes and HTML characters in names', async () => {
    const name = `"St. John's" <A&C>`;
    const onRowClick = vi.fn();
    const { grid } = show({
      rows: [{ id: name, name, status: name }],
      columns: [...columns, { field: name, headerName: 'Own field', valueGetter: () => '' }],
      onRowClick,
    });
    await shownNames([`${name} ${name}`]);
    fireEvent.click(document.querySelector('.ag-row [col-id=status]')!);
    expect(onRowClick).toHaveBeenCalledWith(expect.objectContaining({ id: name }));
    fireEvent.contextMenu(screen.getByText('Own field'));
    expect(screen.getByText('Filter')).toBeTruthy();

    act(() => grid.current!.groupBy(['status']));
    await waitFor(() => expect(names()).toHaveLength(2));
    fireEvent.keyDown(screen.getByText(name, { selector: 'strong' }), { key: 'Enter' });
    await waitFor(() => expect(names()).toHaveLength(1));
  });

  it('keeps the column order when columns are added or removed', async () => {
    const onStateChange = vi.fn();
    const initialState = {
      columns: { columnVisibilityModel: { status: false }, orderedFields: ['status', 'name'] },
    };
    const { grid, change } = show({ initialState, onStateChange });
    await shownNames(all);
    const fields = () => grid.current!.visibleColumns().map((column) => column.field);
    expect(fields()).toEqual(['name']);
    act(() => grid.current!.setColumnVisible('status', true));
    await waitFor(() =>
      expect(onStateChange.mock.lastCall?.[0].columns.columnVisibilityModel).toEqual({
        status: true,
        name: true,
      }),
    );
    const three: typeof columns = [columns[0]!, { field: 'penalty', headerName: 'Penalty' }, columns[1]!];
    change({ columns: three });
    expect(fields()).toEqual(['status', 'name', 'penalty']);

    // Columns disappear from the grid when a search finds no row with a value for them.
    act(() => grid.current!.setColumnVisible('penalty', false));
    change({ columns: [columns[0]!] });
    expect(fields()).toEqual(['name']);
    change({ columns: three });
    expect(fields()).toEqual(['status', 'name']);
  });

  it('lets a screen hide a column as soon as the grid opens', async () => {
    function Screen() {
      const grid = useRef<GridHandle>(null);
      useEffect(() => grid.current!.setColumnVisible('status', false), []);
      return (
        <DataGrid label="Runners" apiRef={grid} columns={columns} rows={runners} getRowId={({ id }) => id} />
      );
    }
    renderInPage(<Screen />);
    await screen.findByText('Name');
    expect(screen.queryByText('Status')).toBeNull();
  });

  it('renders React components with their own state in cells', async () => {
    function Counter() {
      const [count, setCount] = useState(0);
      return <button onClick={() => setCount(count + 1)}>{`pressed ${count}`}</button>;
    }
    const onSelectionChange = vi.fn();
    show({
      columns: [{ type: 'actions', field: 'menu', renderCell: () => <Counter /> }],
      rows: runners.slice(0, 1),
      onSelectionChange,
    });
    fireEvent.click(await screen.findByText('pressed 0'));
    expect(await screen.findByText('pressed 1')).toBeTruthy();
    expect(onSelectionChange).not.toHaveBeenCalled();
  });

  it('shows an edited value only after the row has changed', async () => {
    const onRowEdit = vi.fn();
    show({ columns: [{ field: 'status', editable: (row) => row.id === '1' }], onRowEdit });
    const cellOf = (id: string) => rowOf(id).querySelector('[col-id=status]')!;
    await waitFor(() => expect(cellOf('1').textContent).toBe('IN_RACE'));
    fireEvent.keyDown(cellOf('2'), { key: 'F2' });
    expect(document.querySelector('.ag-row input')).toBeNull();
    fireEvent.keyDown(cellOf('1'), { key: 'F2' });
    const field = await waitFor(
      () => rowOf('1').querySelector('input') ?? Promise.reject(new Error('not in edit')),
    );
    fireEvent.input(field, { target: { value: 'DNS' } });
    fireEvent.keyDown(field, { key: 'Enter' });
    await waitFor(() => expect(onRowEdit).toHaveBeenCalledWith(runners[0], { status: 'DNS' }));
    expect(cellOf('1').textContent).toBe('IN_RACE');
  });

  it('saves an unfinished edit when the user clicks outside the cell', async () => {
    const onRowEdit = vi.fn();
    const type = async (value: string) => {
      fireEvent.keyDown(rowOf('1').querySelector('[col-id=status]')!, { key: 'F2' });
      const field = await waitFor(
        () => rowOf('1').querySelector('input') ?? Promise.reject(new Error('not in edit')),
      );
      fireEvent.input(field, { target: { value } });
      return field;
    };
    show({ columns: [{ field: 'status', editable: true }], onRowEdit });
    await waitFor(() => expect(rowOf('1')).toBeTruthy());
    fireEvent.focusOut(await type('DNS'), { relatedTarget: document.body });
    expect(onRowEdit).toHaveBeenLastCalledWith(runners[0], { status: 'DNS' });

    await type('DNF');
    cleanup();
    expect(onRowEdit).toHaveBeenLastCalledWith(runners[0], { status: 'DNF' });
  });
});
