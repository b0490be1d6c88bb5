import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import type { ReactNode } from 'react';
import type { GenderMapping, Race } from '../../domain/generated/records';
import type { ReaderAddresses } from '../../domain/stores/readerAddresses';

export interface GridCell<Row> {
  row: Row;
  /** The result of `valueGetter`. Without a `valueGetter`, the row's value in `field`. */
  value: unknown;
  field: string;
  /** All rows of the grid, for cells that compare a row with the others. */
  allRows: () => readonly Row[];
}

export interface GridEditCell<Row> extends GridCell<Row> {
  /** The character with which the user started the edit. */
  typedKey?: string;
  /** Sets the value that is stored when the edit ends. */
  setValue: (value: unknown) => void;
  /** Ends the edit and stores the value. */
  finish: () => void;
}

/** A column that shows one field of its rows. The compiler rejects it in a grid whose rows lack that field. */
export type FieldColumn<Row, Field extends keyof Row> = ColumnSettings<Row> & { field: Field };

/** A column that computes its value from several fields, or that has none. */
export type ComputedColumn<Row> = ColumnSettings<Row> & { valueGetter: unknown };

export type GridColumn<Row> =
  FieldColumn<Row, keyof Row> | ComputedColumn<Row> | (ColumnSettings<Row> & { type: 'actions' });

/** The grid itself handles rows and columns of any type. Screens use `GridColumn` with the type of their rows. */
export type GridRow = Readonly<Record<string, unknown>>;
export type AnyColumn = ColumnSettings<GridRow>;

export interface ColumnSettings<Row> {
  /** Identifies the column in sorting, filters, layouts and exports. Must be unique within a grid. */
  field: string;
  headerName?: string;
  /** Determines the filter operators. Columns of type "actions" contain controls and are never exported. */
  type?: 'string' | 'number' | 'actions';
  width?: number;
  /** The column's share of the free width, used instead of `width`. */
  flex?: number;
  minWidth?: number;
  maxWidth?: number;
  align?: 'left' | 'center' | 'right';
  headerAlign?: 'left' | 'center' | 'right';
  /** Whether the user can hide the column. This and the next three flags are true by default. */
  hideable?: boolean;
  groupable?: boolean;
  sortable?: boolean;
  filterable?: boolean;
  /** Whether the backend stores this text. If it does, the backend can filter all pages by it. */
  isStoredText?: boolean;
  isCustomField?: boolean;
  resizable?: boolean;
  disableExport?: boolean;
  /** The name for files and menus. Needed if the header makes no sense without its icon. */
  exportName?: string;
  /**
   * Whether people type this text, possibly in a public form. Exports then stop spreadsheets from running it as a
   * formula.
   */
  isTypedText?: boolean;
  /** The value for sorting, searching, filtering, grouping and exports. By default the row's value in `field`. */
  valueGetter?: (value: unknown, row: Row) => unknown;
  /** Compares two rows in ascending order. Needed if the column's text represents a number. */
  sortComparator?: (a: Row, b: Row) => number;
  groupingValueGetter?: (value: unknown, row: Row) => unknown;
  /** The text for exports, and for the cell when there is no `renderCell`. */
  valueFormatter?: (value: unknown, row: Row) => string;
  renderHeader?: () => ReactNode;
  /** Draws the cell. It runs for every visible cell while scrolling, so it must be fast. */
  renderCell?: (cell: GridCell<Row>) => ReactNode;
  /** A panel next to the hovered cell, for details that do not fit into a `data-tooltip`. */
  renderTooltip?: (row: Row) => ReactNode;
  editable?: boolean | ((row: Row) => boolean);
  /** Draws the cell during an edit. By default a text field. */
  renderEditCell?: (cell: GridEditCell<Row>) => ReactNode;
}

/** Describes the column of one checkpoint. `field` is also its key in the row's `checkpointStats`. */
export interface CheckpointDefinition {
  field: string;
  label?: string;
  isStart?: boolean;
  isFinish?: boolean;
}

/** Describes the column of one sector. `field` is also its key in the row's `sectorTimes`. */
export interface SectorDefinition {
  field: string;
  label?: string;
  shortLabel?: string;
  tooltip?: string;
}

/** The options of all column factories. Each factory reads only some of them. */
export interface ColumnFactoryOptions {
  t: TFunction;
  theme: Theme;
  genderMapping?: GenderMapping | null;
  /** The precision of race times. */
  timekeeping?: string | null;
  showParticipantStatus?: boolean;
  /** Shows the day of a passing only in the tooltip, to save space. */
  hidesDay?: boolean;
  showReferenceChipTrace?: boolean;
  participantChip?: string | null;
  /** The addresses of readers that share their name with another reader. */
  readerAddresses?: ReaderAddresses;
  races?: readonly Pick<Race, 'race_token' | 'name' | 'timing_format'>[];
  targetLaps?: number | null;
  sectorDefinitions?: readonly SectorDefinition[];
  /** In milliseconds, by the `field` of the sector's column. */
  bestSectorTimes?: Readonly<Record<string, number>>;
  lapNumbers?: readonly number[];
  showClosesLap?: boolean;
  officialTimeLabel?: string;
  checkpointDefinitions?: readonly CheckpointDefinition[];
  customFields?: readonly (string | null)[] | null;
}
