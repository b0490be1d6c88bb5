import type {
  ICellEditorComp,
  ICellEditorParams,
  ICellRendererComp,
  ICellRendererParams,
  IHeaderComp,
  IHeaderParams,
} from 'ag-grid-community';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import { columnValue } from '../rows/columnValue';
import type { GroupHeader } from '../rows/groupRows';
import { cellTooltips } from './cellTooltips';
import { columnOf, type LibraryContext } from './columnContext';
import { GridHeader } from './GridHeader';
import { GroupHeaderView } from './GroupHeaderView';
import { drawPlainContent } from './plainContent';

/** A part of the library's grid, such as a cell or a header, whose content we render ourselves. */
abstract class Part<Params extends { context: LibraryContext }> {
  protected readonly element = document.createElement('div');
  protected params!: Params;

  init(params: Params) {
    this.params = params;
    this.element.className = 'tvk-part';
    this.draw();
  }

  refresh(params: Params): boolean {
    this.params = params;
    this.draw();
    return true;
  }

  getGui() {
    return this.element;
  }

  destroy() {
    this.params.context.parts.remove(this.element);
  }

  protected abstract draw(): void;
}

type CellParams = ICellRendererParams<GridRow, unknown, LibraryContext>;

const drawnByReact = new WeakSet<AnyColumn>();

export class CellPart extends Part<CellParams> implements ICellRendererComp {
  protected draw() {
    const { data, colDef, context } = this.params;
    if (!data) return;
    const column = columnOf(colDef!);
    const { renderTooltip } = column;
    if (renderTooltip) cellTooltips.set(this.element, () => renderTooltip(data));
    const value = columnValue(column, data);
    const content = column.renderCell!({ row: data, value, field: column.field, allRows: context.allRows });
    if (!drawnByReact.has(column) && drawPlainContent(content, this.element)) return;
    drawnByReact.add(column);
    if (!context.parts.has(this.element)) this.element.replaceChildren();
    context.parts.show(this.element, content);
  }
}

export class HeaderPart extends Part<IHeaderParams<GridRow, LibraryContext>> implements IHeaderComp {
  protected draw() {
    const { column, eGridHeader, context } = this.params;
    context.parts.show(
      this.element,
      <GridHeader column={columnOf(column.getColDef())} headerElement={eGridHeader} />,
    );
  }
}

export class GroupHeaderPart
  extends Part<ICellRendererParams<GroupHeader, unknown, LibraryContext>>
  implements ICellRendererComp
{
  protected draw() {
    const { data, context } = this.params;
    if (data) context.parts.show(this.element, <GroupHeaderView header={data} />);
  }
}

export class EditPart
  extends Part<ICellEditorParams<GridRow, unknown, LibraryContext>>
  implements ICellEditorComp
{
  private value: unknown;

  override init(params: ICellEditorParams<GridRow, unknown, LibraryContext>) {
    this.value = columnValue(columnOf(params.colDef), params.data);
    super.init(params);
  }

  getValue() {
    return this.value;
  }

  protected draw() {
    const { data, colDef, context, eventKey, api, rowIndex, stopEditing } = this.params;
    const column = columnOf(colDef);
    const cell = {
      row: data,
      value: this.value,
      field: column.field,
      allRows: context.allRows,
      typedKey: eventKey?.length === 1 ? eventKey : undefined,
      setValue: (value: unknown) => {
        this.value = value;
        this.draw();
      },
      finish: () => {
        stopEditing();
        // The menu of the editor keeps the focus until it has closed.
        setTimeout(() => api.isDestroyed() || api.setFocusedCell(rowIndex, column.field));
      },
    };
    context.parts.show(this.element, column.renderEditCell!(cell));
  }
}
