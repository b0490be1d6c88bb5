import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import type { ReactNode } from 'react';
import type { GenderMapping, Race } from '../../domain/generated/records';
import type { ReaderAddresses } from '../../domain/stores/readerAddresses';

export interface GridCell<Row> {
  row: Row;
  /** The result of the column's `valueGetter`. If the column has no `valueGetter`, the value of the row's `field`. */
  value: unknown;
  field: string;
  /** Returns all rows of the grid, for cells that compare their row with other rows. */
  allRows: () => readonly Row[];
}

export interface GridEditCell<Row> extends GridCell<Row> {
  /** The character that the user typed to start the edit. */
  typedKey?: string;
  /** Changes the value in the editor. It is saved when the edit ends. */
  setValue: (value: unknown) => void;
  /** Ends the edit and saves the value. */
  finish: () => void;
}

/**
 * A column that shows one field of its rows. The compiler reports an error if the rows of the grid do not have this
 * field.
 */
export type FieldColumn<Row, Field extends keyof Row> = ColumnSettings<Row> & { field: Field };

/** A column whose value is not simply a field of the row, for example because it combines several fields. */
export type ComputedColumn<Row> = ColumnSettings<Row> & { valueGetter: unknown };

export type GridColumn<Row> =
  FieldColumn<Row, keyof Row> | ComputedColumn<Row> | (ColumnSettings<Row> & { type: 'actions' });

/** A row of any type, for the code of the grid itself. Screens use `GridColumn` with the type of their rows. */
export type GridRow = Readonly<Record<string, unknown>>;
export type AnyColumn = ColumnSettings<GridRow>;

export interface ColumnSettings<Row> {
  /**
   * Identifies the column in sorting, filters, layouts and exports. Each column of a grid needs a different `field`.
   */
  field: string;
  headerName?: string;
  /**
   * Determines which filter operators the column offers. Columns of type "actions" contain buttons and are never
   * exported.
   */
  type?: 'string' | 'number' | 'actions';
  width?: number;
  /** The column's share of the remaining grid width. If set, `width` is ignored. */
  flex?: number;
  minWidth?: number;
  maxWidth?: number;
  align?: 'left' | 'center' | 'right';
  headerAlign?: 'left' | 'center' | 'right';
  /** Whether the user can hide the column. True by default, like `groupable`, `sortable` and `filterable`. */
  hideable?: boolean;
  groupable?: boolean;
  sortable?: boolean;
  filterable?: boolean;
  /** Whether the column shows a text that is stored in the backend. The backend can only filter by such columns. */
  isStoredText?: boolean;
  isCustomField?: boolean;
  resizable?: boolean;
  disableExport?: boolean;
  /** The column's name in exports and menus. Needed if the header is not clear without its icon. */
  exportName?: string;
  /**
   * Whether the text was typed by people, possibly in a public form. Exports protect such text, so that spreadsheets do
   * not run it as a formula.
   */
  isTypedText?: boolean;
  /**
   * Returns the value for sorting, searching, filtering, grouping and exports. By default, this is the value of the
   * row's `field`.
   */
  valueGetter?: (value: unknown, row: Row) => unknown;
  /** Compares two rows for ascending order. Needed if the column's value is text that should be sorted as a number. */
  sortComparator?: (a: Row, b: Row) => number;
  groupingValueGetter?: (value: unknown, row: Row) => unknown;
  /** Returns the text for exports. The cell also shows this text if the column has no `renderCell`. */
  valueFormatter?: (value: unknown, row: Row) => string;
  renderHeader?: () => ReactNode;
  /** Renders the cell. This function must be fast, because it runs for every visible cell while the user scrolls. */
  renderCell?: (cell: GridCell<Row>) => ReactNode;
  /** Renders a panel next to the hovered cell, for details that do not fit into a `data-tooltip`. */
  renderTooltip?: (row: Row) => ReactNode;
  editable?: boolean | ((row: Row) => boolean);
  /** Renders the cell while the user edits it. By default, this is a text field. */
  renderEditCell?: (cell: GridEditCell<Row>) => ReactNode;
}

/**
 * Describes the column of one checkpoint. Its `field` is also the key of the checkpoint in the row's `checkpointStats`.
 */
export interface CheckpointDefinition {
  field: string;
  label?: string;
  isStart?: boolean;
  isFinish?: boolean;
}

/** Describes the column of one sector. Its `field` is also the key of the sector in the row's `sectorTimes`. */
export interface SectorDefinition {
  field: string;
  label?: string;
  shortLabel?: string;
  tooltip?: string;
}

/** The options for creating columns. Each column uses only some of these options. */
export interface ColumnFactoryOptions {
  t: TFunction;
  theme: Theme;
  genderMapping?: GenderMapping | null;
  /** The precision of race times. */
  timekeeping?: string | null;
  showParticipantStatus?: boolean;
  /** Whether the day of a passing appears only in the tooltip, to save space. */
  hidesDay?: boolean;
  showReferenceChipTrace?: boolean;
  participantChip?: string | null;
  /** The addresses of readers whose name is not unique. */
  readerAddresses?: ReaderAddresses;
  races?: readonly Pick<Race, 'race_token' | 'name' | 'timing_format'>[];
  targetLaps?: number | null;
  sectorDefinitions?: readonly SectorDefinition[];
  /** The best time in each sector, in milliseconds. The key is the `field` of the sector's column. */
  bestSectorTimes?: Readonly<Record<string, number>>;
  lapNumbers?: readonly number[];
  showClosesLap?: boolean;
  officialTimeLabel?: string;
  checkpointDefinitions?: readonly CheckpointDefinition[];
  customFields?: readonly (string | null)[] | null;
}
